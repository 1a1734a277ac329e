#pragma once

#include "ui/framework/popup_base.h"

namespace client {

/// Tells a player in the lobby why he sits at his table no longer.
class GameReadinessKickPopup : public PopupBase {};

}  // namespace client
