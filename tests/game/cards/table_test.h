#pragma once

#include "quarn_room.h"
#include "ui/ui_test.h"

namespace client {

/// A room with its table on the stage.
class TableTest : public UiTest, public QuarnRoom {
 protected:
  explicit TableTest(int seats) : QuarnRoom(*scope, seats, 36) { Run(0.1); }

  std::string errors;
  LogListener log{[this](LogLevel level, std::string_view line) {
    if (level >= LogLevel::Warning) {
      errors += std::string(line) + "\n";
    }
  }};
};

}  // namespace client
