/*
 * Switches between the handle and the window, and fills the window with tools and log lines. Tools
 * are listed anew at each opening, so changed rights take effect then. The log is polled on every
 * update while the window is open.
 */
#include "debug_console.h"

#include "debug_console_service.h"
#include "debug_log.h"
#include "debug_log_line.h"
#include "debug_panel_methods.h"
#include "debug_tool_button.h"

namespace client {

DebugConsole::DebugConsole() {
  _handle->Clicked.Add(this, [this] { SetOpen(true); });
  _closeButton->Clicked.Add(this, [this] { SetOpen(false); });
}

void DebugConsole::SetOpen(bool isOpen) {
  _window->SetActive(isOpen);
  _handle->SetActive(!isOpen);
  if (isOpen) {
    ShowTools();
  }
}

void DebugConsole::ShowTools() {
  std::vector<const DebugTool*> tools;
  for (const DebugTool& tool : DebugPanelMethods()) {
    bool isAvailable = !tool.isRestricted || _service->HasAllTools();
    if (isAvailable) {
      tools.push_back(&tool);
    }
  }
  // Taken before the call, because the lambda moves the vector away and arguments have no fixed
  // order of evaluation.
  std::size_t count = tools.size();
  _tools->ShowRows(count, [this, tools = std::move(tools)](std::size_t index) -> Component& {
    auto& button = _tools->TakeRow<DebugToolButton>();
    button.Show(*tools[index]);
    return button;
  });
}

void DebugConsole::OnUpdate() {
  if (_window->IsActive()) {
    ShowLog();
  }
}

void DebugConsole::ShowLog() {
  bool hasNewLines = !_service->Log().GetLinesAfter(_lastLineNumber).empty();
  if (hasNewLines) {
    // Shows the whole log again, not just the new lines, so that lines dropped from the log also
    // leave the list.
    std::vector<DebugLog::Line> lines = _service->Log().GetAllLines();
    _lastLineNumber = lines.back().number;
    _log->Show<DebugLogLine>(std::move(lines));
  }
}

}  // namespace client
