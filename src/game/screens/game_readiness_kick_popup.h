#pragma once

#include "ui/framework/popup_base.h"

namespace client {

/// Tells a player in the lobby that the others have begun without him.
class GameReadinessKickPopup : public PopupBase {};

}  // namespace client
