#pragma once

#include "net/rest/captcha.h"
#include "web_popup.h"

namespace client {

struct CaptchaPopupArguments {
  std::string SiteKey;  // identifies our server to the captcha provider
};

/// Checks that the player is human. Returns the token that proves it.
class CaptchaPopup : public WebPopup {
 public:
  void Initialize(const CaptchaPopupArguments& arguments);

 private:
  void OnPageEvent(const WebView::PageEvent& event) override;
};

/// Shows the popup when a server requires a captcha.
class Captcha : public Service, public ICaptcha {
 public:
  Task<std::string> Solve(std::string siteKey) override;

 private:
  Inject<IUIController> _uiController;
};

}  // namespace client
