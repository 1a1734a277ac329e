#pragma once

#include "client.h"
#include "engine/ui/controls.h"

namespace client {

class IUIController;

/// A label with a button that copies its text to the clipboard.
class TextContainerWithCopy : public Component {
 public:
  TextContainerWithCopy() { _copyButton->Clicked.Add(this, &TextContainerWithCopy::CopyText); }

  /// `resultKey` identifies the toast that appears after the text has been copied.
  void SetText(const std::string& text, const std::string& resultKey);
  void ShowPlayerId(std::int64_t id) { SetText(std::to_string(id), "id_copied"); }
  void ClearText();
  void CopyText();

 private:
  Inject<IUIController> _uiController;
  Child<Text> _text{"text"};
  Child<Button> _copyButton{"copy"};
  std::string _resultKey;
};

}  // namespace client
