/*
 * Shows a text together with the key of the popup that confirms a copy. SetText stores both and
 * enables the button.
 */
#include "text_container_with_copy.h"

#include "engine/device/system.h"
#include "runtime/iui_controller.h"
#include "util/operation_result.h"

namespace client {

void TextContainerWithCopy::SetText(const std::string& text, const std::string& resultKey) {
  SetActive(true);
  _text->SetText(text);
  _resultKey = resultKey;
  _copyButton->SetInteractable(true);
}

void TextContainerWithCopy::ClearText() {
  // Without a text there is nothing to copy. The component itself stays active.
  _copyButton->SetInteractable(false);
  _text->SetText("");
  _resultKey.clear();
}

void TextContainerWithCopy::CopyText() {
  device::SetClipboard(_text->GetText());
  _uiController->EnqueueResultPopup({.Success = true, .Key = _resultKey});
}

}  // namespace client
