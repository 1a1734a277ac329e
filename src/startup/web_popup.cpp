#include "web_popup.h"

#include "net/rest/url.h"
#include "runtime/app_runtime_config.h"
#include "services/sign_in/deep_links_service.h"

namespace client {

namespace {

bool IsTokenCharacter(unsigned char letter) {
  return std::isalnum(letter) || letter == '_' || letter == '-' || letter == '=';
}

}  // namespace

WebPopup::WebPopup() {
  _webView->PageEventReceived.Add(this, [this](const WebView::PageEvent& event) {
    if (event.kind == WebView::PageEvent::Kind::Started) {
      LogInfo("Page start loading with url {0}", RedactUrl(event.url));
    } else if (event.kind == WebView::PageEvent::Kind::Finished) {
      LogInfo("Page finished loading with status code {0} and url {1}", event.status, RedactUrl(event.url));
    }
    OnPageEvent(event);
  });
}

bool WebPopup::OpenWebView(std::vector<std::string> hosts) {
  try {
    _webView->Open({.allowedHosts = std::move(hosts),
                    .appScheme = DeepLinksService::Scheme,
                    .certificate = _config->TrustedCertificate()});
    return true;
  } catch (const std::exception& exception) {
    LogError(exception.what());
    Close();
    return false;
  }
}

void WebPopup::CompleteFromUrl(std::string_view url, std::string_view tokenPrefix) {
  std::size_t prefixPosition = url.rfind(tokenPrefix);
  if (prefixPosition != std::string_view::npos) {
    std::string_view token = url.substr(prefixPosition + tokenPrefix.size());
    if (std::ranges::all_of(token, IsTokenCharacter)) {
      _result.Set(std::string(token));
    }
  }
  Close();
}

void WebPopup::Close() {
  _webView->Close();
  PopupBase::Close();
}

}  // namespace client
