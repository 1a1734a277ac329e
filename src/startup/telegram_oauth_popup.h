#pragma once

#include "services/sign_in/auth_provider.h"
#include "ui/widgets/localized_text.h"
#include "web_popup.h"

namespace client {

class ComponentLifecycleService;
class DeepLinksService;
class RestService;

struct TelegramOauthWebviewData {
  std::string DeeplinkOrigin;  // who asks
  std::string BotId;
  std::string ReturnUrl;  // where the page goes with its answer
};

/// Shows the page on which Telegram asks who the player is. It answers with what proves that, or with an empty text if
/// the player has refused. Telegram's own application answers with a link, as any page in the browser could: then the
/// player is asked whether that is the right account.
class TelegramOauthPopup : public WebPopup {
 public:
  TelegramOauthPopup();

  void Initialize(const TelegramOauthWebviewData& data);

 private:
  void OnPage(const WebView::PageEvent& event) override;
  void OpenLoginPage();
  void OnLink(const std::string& link);
  void GoBack();
  Task<> ReloadSoon();

  Inject<DeepLinksService> _deepLinks;
  Inject<ComponentLifecycleService> _lifecycle;
  TelegramOauthWebviewData _data;
  Child<Node> _question{"question"};
  Child<LocalizedText> _account{"account"};
  std::string _savedUrl;  // of the last page that was there
  std::string _link;      // about which the player is asked
};

class TelegramAuthProvider : public AuthProvider {
 public:
  std::string Name() const override { return "telegram_oauth"; }
  bool IsAvailable() const override { return true; }

 protected:
  Task<std::string> GetToken() override;
  bool IsBoundIn(const data::PlayerProviderBindings& bindings) const override;

 private:
  Inject<IUIController> _uiController;
  Inject<RestService> _rest;
  Inject<AppRuntimeConfig> _config;
};

}  // namespace client
