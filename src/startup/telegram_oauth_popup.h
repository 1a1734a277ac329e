#pragma once

#include "services/sign_in/auth_provider.h"
#include "ui/widgets/localized_text.h"
#include "web_popup.h"

namespace client {

class ComponentLifecycleService;
class DeepLinksService;
class RestService;

struct TelegramOauthWebviewData {
  std::string DeeplinkOrigin;  // the site that requests the sign-in
  std::string BotId;
  std::string ReturnUrl;  // the page redirects to this URL and appends the result
};

/// Shows Telegram's sign-in page and returns its result. If the player signs in with the Telegram app, the result
/// arrives as a link to this client. Any web page could open such a link, so the player has to confirm the account.
class TelegramOauthPopup : public WebPopup {
 public:
  TelegramOauthPopup();

  void Initialize(const TelegramOauthWebviewData& data);

 private:
  void OnPageEvent(const WebView::PageEvent& event) override;
  void OpenLoginPage();
  void OnLink(const std::string& link);
  void GoBack();
  Task<> ReloadAfterDelay();

  Inject<DeepLinksService> _deepLinks;
  Inject<ComponentLifecycleService> _lifecycle;
  TelegramOauthWebviewData _data;
  Child<Node> _confirmationPanel{"question"};
  Child<LocalizedText> _account{"account"};
  std::string _savedUrl;  // of the last page that has loaded
  std::string _link;      // to be confirmed by the player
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
