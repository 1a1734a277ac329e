#pragma once

#include "client.h"
#include "engine/ui/controls.h"
#include "engine/ui/list.h"

namespace client {

class DebugConsoleService;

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
