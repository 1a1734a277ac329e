#pragma once

#include "ui/framework/popup_base.h"

namespace client {

/// The lobby popup that explains why the player was removed from their table.
class GameReadinessKickPopup : public PopupBase {};

}  // namespace client
