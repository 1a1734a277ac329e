#pragma once

#include "net/rest/captcha.h"
#include "web_popup.h"

namespace client {

struct CaptchaPopupArguments {
  std::string SiteKey;  // identifies our server to the captcha provider
};

/// Shows a captcha to check that the player is human. The result is a token that proves this to the server.
class CaptchaPopup : public WebPopup {
 public:
  void Initialize(const CaptchaPopupArguments& arguments);

 private:
  void OnPageEvent(const WebView::PageEvent& event) override;
};

/// Shows the captcha popup when a server requires it.
class Captcha : public Service, public ICaptcha {
 public:
  Task<std::string> Solve(std::string siteKey) override;

 private:
  Inject<IUIController> _uiController;
};

}  // namespace client
