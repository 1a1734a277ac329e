#pragma once

#include "client.h"
#include "debug_log.h"
#include "engine/ui/controls.h"
#include "engine/ui/list.h"

namespace client {

class DebugConsoleService;

/// One line of the log. A tap copies it.
class DebugLogLine : public Component {
 public:
  DebugLogLine();

  void Show(const DebugLog::Line& line);

 private:
  std::string _text;
  Child<Text> _label{"text"};
  Child<Button> _copy{"copy"};
};

/// A tool that does its work when it is tapped.
class DebugToolButton : public Component {
 public:
  DebugToolButton();

  void Show(const struct DebugTool& tool);

 private:
  const DebugTool* _tool = nullptr;
  Child<Text> _icon{"icon"};
  Child<Text> _label{"label"};
  Child<Button> _button{"button"};
};

/// The window of the developers: the log, what goes on, and tools. A handle at the edge of the screen opens it.
class DebugConsole : public Component {
 public:
  DebugConsole();

  /// Opens the window, or leaves only the handle.
  void SetOpen(bool isOpen);

  void OnUpdate() override;

 private:
  void ShowTools();
  void ShowLog();

  Inject<DebugConsoleService> _service;
  Child<Button> _handle{"handle"};
  Child<Button> _close{"close"};
  Child<Node> _window{"window"};
  Child<List> _log{"log"};
  Child<List> _tools{"tools"};
  std::size_t _lastLine = 0;
};

}  // namespace client
