#pragma once

#include "client.h"
#include "engine/ui/ui.h"

namespace client {

/// Minutes and seconds that run down.
class Countdown : public Text {
 public:
  Task<> Run(int seconds);
};

}  // namespace client
