#pragma once

#include "engine/ui/web_view.h"
#include "ui/framework/popup_base.h"

namespace client {

class AppRuntimeConfig;

/// A web page that ends with an answer.
class WebPopup : public PopupBase {
 public:
  /// Is cancelled if the popup closes without one.
  Task<std::string> Answer() const { return _answer.Wait(); }

  void Close() override;

 protected:
  WebPopup();

  /// Closes the popup where there can be no pages. Tells whether there can.
  bool OpenWeb(std::vector<std::string> hosts);

  virtual void OnPage(const WebView::PageEvent& event) = 0;

  /// Takes the answer from the end of an address, if it is there, and closes.
  void AnswerWith(std::string_view address, std::string_view name);

  Child<WebView> _web{"web"};
  Inject<AppRuntimeConfig> _config;

 private:
  CompletionSource<std::string> _answer{this};
};

}  // namespace client
