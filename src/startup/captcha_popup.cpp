#include "captcha_popup.h"

#include "engine/core/file.h"
#include "runtime/app_runtime_config.h"

namespace client {

/// REST lets no site key through that could be anything else in the page.
void CaptchaPopup::Initialize(const CaptchaPopupArguments& arguments) {
  constexpr std::string_view Place = "{SITE_KEY_REPLACEMENT}";
  std::string page = ReadFile("assets/pages/captcha.html").value_or("");
  if (std::size_t place = page.find(Place); place != std::string::npos) {
    page.replace(place, Place.size(), arguments.SiteKey);
  }
  if (OpenWeb(_config->Profile().CaptchaHosts)) {
    _web->Page()->LoadHtml(page);
  }
}

void CaptchaPopup::OnPage(const WebView::PageEvent& event) {
  using enum WebView::PageEvent::Kind;
  constexpr std::string_view Passed = "quarn://captcha-passed";
  if (event.kind == Called && event.url.starts_with(Passed)) {
    AnswerWith(event.url, "captchaToken=");
  } else if (event.kind == Called && event.url.starts_with("quarn://close")) {
    Close();
  } else if (event.kind == Closed || (event.kind == Finished && event.status != 200)) {
    Close();
  }
}

/// Whoever has made the call may keep a popup open until it ends, and cover the screen. So this one waits for no other,
/// and lies over that.
Task<std::string> Captcha::Solve(std::string siteKey) {
  auto* popup = _uiController->EnqueuePopup<CaptchaPopup>(CaptchaPopupArguments{std::move(siteKey)},
                                                          {.queue = PopupsQueueType::Captcha});
  try {
    co_return popup ? co_await popup->Answer() : "";
  } catch (const OperationCancelled&) {
    co_return "";
  }
}

}  // namespace client
