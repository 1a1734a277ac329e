#pragma once

#include "ui/framework/screen_base.h"

namespace client {

/// Where players choose their game.
class LobbyScreen : public ScreenBase {};

}  // namespace client
