#pragma once

#include "ui/framework/popup_base.h"

namespace client {

/// Explains in the lobby why the player was removed from their table.
class GameReadinessKickPopup : public PopupBase {};

}  // namespace client
