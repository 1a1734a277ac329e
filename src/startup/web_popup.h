#pragma once

#include "engine/ui/web_view.h"
#include "ui/framework/popup_base.h"

namespace client {

class AppRuntimeConfig;

/// A popup with a web page that returns an answer.
class WebPopup : public PopupBase {
 public:
  /// Throws OperationCancelled if the popup closes without an answer.
  Task<std::string> WaitForResult() const { return _result.Wait(); }

  void Close() override;

 protected:
  WebPopup();

  /// Returns false and closes the popup if this device can't show web pages.
  bool OpenWebView(std::vector<std::string> hosts);

  virtual void OnPageEvent(const WebView::PageEvent& event) = 0;

  /// If `url` ends with `parameter` and an answer, completes with that answer. Closes the popup in any case.
  void CompleteFromUrl(std::string_view url, std::string_view parameter);

  Child<WebView> _webView{"web"};
  Inject<AppRuntimeConfig> _config;

 private:
  CompletionSource<std::string> _result{this};
};

}  // namespace client
