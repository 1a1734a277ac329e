/*
 * Runs the tool given to Show when the button is clicked, and logs what it throws.
 */
#include "debug_tool_button.h"

#include "debug_panel_methods.h"

namespace client {

DebugToolButton::DebugToolButton() {
  _button->Clicked.Add(this, [this] {
    try {
      _tool->run(*GetScope());
    } catch (...) {
      LogException(std::current_exception());
    }
  });
}

void DebugToolButton::Show(const DebugTool& tool) {
  // Keeps only a pointer, so the tool must outlive its use here.
  _tool = &tool;
  _icon->SetText(IconOf(tool.icon));
  _label->SetText(tool.label);
}

}  // namespace client
