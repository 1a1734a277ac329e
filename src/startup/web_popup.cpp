#include "web_popup.h"

#include "net/rest/url.h"
#include "runtime/app_runtime_config.h"
#include "services/sign_in/deep_links_service.h"

namespace client {

namespace {

bool IsPlain(unsigned char letter) { return std::isalnum(letter) || letter == '_' || letter == '-' || letter == '='; }

}  // namespace

WebPopup::WebPopup() {
  _web->Happened.Add(this, [this](const WebView::PageEvent& event) {
    if (event.kind == WebView::PageEvent::Kind::Started) {
      LogInfo("Page start loading with url {0}", ForLog(event.url));
    } else if (event.kind == WebView::PageEvent::Kind::Finished) {
      LogInfo("Page finished loading with status code {0} and url {1}", event.status, ForLog(event.url));
    }
    OnPage(event);
  });
}

bool WebPopup::OpenWeb(std::vector<std::string> hosts) {
  try {
    _web->Open(
        {.hosts = std::move(hosts), .scheme = DeepLinksService::Scheme, .certificate = _config->TrustedCertificate()});
    return true;
  } catch (const std::exception& failure) {
    LogError(failure.what());
    Close();
    return false;
  }
}

void WebPopup::AnswerWith(std::string_view address, std::string_view name) {
  std::size_t place = address.rfind(name);
  if (place != std::string_view::npos) {
    std::string_view answer = address.substr(place + name.size());
    if (std::ranges::all_of(answer, IsPlain)) {
      _answer.Set(std::string(answer));
    }
  }
  Close();
}

void WebPopup::Close() {
  _web->Close();
  PopupBase::Close();
}

}  // namespace client
