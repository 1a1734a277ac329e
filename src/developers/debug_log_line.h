#pragma once

#include "debug_log.h"
#include "engine/ui/controls.h"
#include "engine/ui/list.h"

namespace client {

/// One line of the log. A tap copies it.
class DebugLogLine : public Component {
 public:
  DebugLogLine();

  void Show(const DebugLog::Line& line);

 private:
  std::string _text;
  Child<Text> _label{"text"};
  Child<Button> _copyButton{"copy"};
};

}  // namespace client
