#pragma once

#include "client.h"
#include "engine/ui/controls.h"
#include "engine/ui/list.h"

namespace client {

class DebugConsoleService;

/// The developer console: the log, the state of the client, and tools. A handle at the edge of the screen opens it.
class DebugConsole : public Component {
 public:
  DebugConsole();

  /// Opens the console, or closes it and leaves only a handle at the edge of the screen.
  void SetOpen(bool isOpen);

  void OnUpdate() override;

 private:
  void ShowTools();
  void ShowLog();

  Inject<DebugConsoleService> _service;
  Child<Button> _handle{"handle"};
  Child<Button> _closeButton{"close"};
  Child<Node> _window{"window"};
  Child<List> _log{"log"};
  Child<List> _tools{"tools"};
  std::size_t _lastLineNumber = 0;
};

}  // namespace client
