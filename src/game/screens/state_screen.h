#pragma once

#include "ui/framework/screen_base.h"

namespace client {

/// What stands in the middle of a table while nobody plays there.
class StateScreen : public ScreenBase {
 public:
  HandleBackButtonResult HandleBackButton() override { return HandleBackButtonResult::PassThrough; }
};

}  // namespace client
