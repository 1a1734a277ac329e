#pragma once

#include "engine/ui/web_view.h"
#include "ui/framework/popup_base.h"

namespace client {

class AppRuntimeConfig;

/// A popup that shows a web page and waits for its result.
class WebPopup : public PopupBase {
 public:
  /// Throws OperationCancelled if the popup closes without a result.
  Task<std::string> WaitForResult() const { return _result.Wait(); }

  void Close() override;

 protected:
  WebPopup();

  /// Returns false and closes the popup if this device can't show web pages.
  bool OpenWebView(std::vector<std::string> hosts);

  virtual void OnPageEvent(const WebView::PageEvent& event) = 0;

  /// Closes the popup. If `url` contains `tokenPrefix`, such as "token=", WaitForResult returns the token after it.
  void CompleteFromUrl(std::string_view url, std::string_view tokenPrefix);

  Child<WebView> _webView{"web"};
  Inject<AppRuntimeConfig> _config;

 private:
  CompletionSource<std::string> _result{this};
};

}  // namespace client
