#pragma once

#include "ui/framework/dialog_base.h"

namespace client {

/// Explains the game modes of the card game.
class GameModeHelpDialog : public DialogBase {};

}  // namespace client
