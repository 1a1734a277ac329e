#pragma once

#include "ui/framework/screen_base.h"

namespace client {

/// Base class of the screens shown in the middle of the table while nobody is playing.
class StateScreen : public ScreenBase {
 public:
  HandleBackButtonResult HandleBackButton() override { return HandleBackButtonResult::PassThrough; }
};

}  // namespace client
