#include "debug_console.h"

#include "debug_console_service.h"
#include "debug_panel_methods.h"
#include "engine/device/system.h"

namespace client {

DebugLogLine::DebugLogLine() {
  _copy->Clicked.Add(this, [this] { device::SetClipboard(_text); });
}

void DebugLogLine::Show(const DebugLog::Line& line) {
  using draw::Rgb;
  constexpr Colour Colours[] = {Rgb(0xA9BCD8), Rgb(0xFFC84A), Rgb(0xFF9DA0), Rgb(0xFF6F73)};
  _text = line.text;
  _label->SetText(line.text);
  _label->SetColour(Colours[static_cast<std::size_t>(line.level)]);
}

DebugToolButton::DebugToolButton() {
  _button->Clicked.Add(this, [this] {
    try {
      _tool->run(*Home());
    } catch (...) {
      LogFailure(std::current_exception());
    }
  });
}

void DebugToolButton::Show(const DebugTool& tool) {
  _tool = &tool;
  _icon->SetText(IconOf(tool.icon));
  _label->SetText(tool.label);
}

DebugConsole::DebugConsole() {
  _handle->Clicked.Add(this, [this] { SetOpen(true); });
  _close->Clicked.Add(this, [this] { SetOpen(false); });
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
    if (!tool.changesAccount || _service->HasAllTools()) {
      tools.push_back(&tool);
    }
  }
  std::size_t count = tools.size();
  _tools->ShowRows(count, [this, tools = std::move(tools)](std::size_t index) -> Component& {
    auto& button = _tools->Take<DebugToolButton>();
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
  if (!_service->Log().After(_lastLine).empty()) {
    std::vector<DebugLog::Line> lines = _service->Log().After(0);
    _lastLine = lines.back().number;
    _log->Show<DebugLogLine>(std::move(lines));
  }
}

}  // namespace client
