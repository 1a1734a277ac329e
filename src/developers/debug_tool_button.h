#pragma once

#include "client.h"
#include "engine/ui/controls.h"

namespace client {

/// A button that runs a DebugTool.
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

}  // namespace client
