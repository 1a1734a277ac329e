#pragma once

#include "services/sign_in/auth_provider.h"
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
/// the player has refused.
class TelegramOauthPopup : public WebPopup {
 public:
  void Initialize(const TelegramOauthWebviewData& data);

 private:
  void OnPage(const WebView::PageEvent& event) override;
  void OpenLoginPage();
  Task<> ReloadSoon();

  Inject<DeepLinksService> _deepLinks;
  Inject<ComponentLifecycleService> _lifecycle;
  TelegramOauthWebviewData _data;
  std::string _savedUrl;  // of the last page that was there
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
