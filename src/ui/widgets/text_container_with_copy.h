#pragma once

#include "client.h"
#include "engine/ui/controls.h"

namespace client {

class IUIController;

/// A text beside a button that copies it.
class TextContainerWithCopy : public Component {
 public:
  TextContainerWithCopy() { _copyButton->Clicked.Add(this, &TextContainerWithCopy::CopyText); }

  /// A toast for `resultKey` says that it was copied.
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
