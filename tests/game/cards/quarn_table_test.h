#pragma once

#include "quarn_room.h"
#include "ui/view_test.h"

namespace client {

/// A room with its table on the stage.
class QuarnTableTest : public ViewTest, public QuarnRoom {
 protected:
  explicit QuarnTableTest(int seats) : QuarnRoom(*scope, seats, 36) { Run(0.1); }

  std::string errors;
  LogListener log{[this](LogLevel level, std::string_view line) {
    if (level >= LogLevel::Warning) {
      errors += std::string(line) + "\n";
    }
  }};
};

}  // namespace client
