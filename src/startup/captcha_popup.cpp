#include "captcha_popup.h"

#include "engine/core/file.h"
#include "runtime/app_runtime_config.h"

namespace client {

/// Loads the captcha page with the site key. The key needs no escaping, because RestService has already validated it.
void CaptchaPopup::Initialize(const CaptchaPopupArguments& arguments) {
  constexpr std::string_view Placeholder = "{SITE_KEY_REPLACEMENT}";
  std::string page = ReadFile("assets/pages/captcha.html").value_or("");
  if (std::size_t position = page.find(Placeholder); position != std::string::npos) {
    page.replace(position, Placeholder.size(), arguments.SiteKey);
  }
  if (OpenWebView(_config->Profile().CaptchaHosts)) {
    _webView->Page()->LoadHtml(page);
  }
}

void CaptchaPopup::OnPageEvent(const WebView::PageEvent& event) {
  using enum WebView::PageEvent::Kind;
  bool hasPassed = event.kind == OpenedAppLink && event.url.starts_with("quarn://captcha-passed");
  bool isCloseRequested = event.kind == OpenedAppLink && event.url.starts_with("quarn://close");
  bool hasFailedToLoad = event.kind == Finished && event.status != 200;
  if (hasPassed) {
    CompleteFromUrl(event.url, "captchaToken=");
  } else if (event.kind == Closed || isCloseRequested || hasFailedToLoad) {
    Close();
  }
}

/// Shows the captcha in its own popup queue. In the general queue, it could be stuck behind a popup that stays open
/// until the request succeeds.
Task<std::string> Captcha::Solve(std::string siteKey) {
  auto* popup = _uiController->EnqueuePopup<CaptchaPopup>(CaptchaPopupArguments{std::move(siteKey)},
                                                          {.queue = PopupsQueueType::Captcha});
  try {
    co_return popup ? co_await popup->WaitForResult() : "";
  } catch (const OperationCancelled&) {
    co_return "";
  }
}

}  // namespace client
