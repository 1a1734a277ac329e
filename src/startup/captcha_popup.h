#pragma once

#include "net/rest/captcha.h"
#include "web_popup.h"

namespace client {

struct CaptchaPopupArguments {
  std::string SiteKey;  // by which the captcha knows our server
};

/// Asks whether the player is human, and answers with the proof.
class CaptchaPopup : public WebPopup {
 public:
  void Initialize(const CaptchaPopupArguments& arguments);

 private:
  void OnPage(const WebView::PageEvent& event) override;
};

/// Shows the popup whenever a server wants to know.
class Captcha : public Service, public ICaptcha {
 public:
  Task<std::string> Solve(std::string siteKey) override;

 private:
  Inject<IUIController> _uiController;
};

}  // namespace client
