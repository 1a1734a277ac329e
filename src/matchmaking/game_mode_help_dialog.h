#pragma once

#include "ui/framework/dialog_base.h"

namespace client {

/// Explains the game modes of Quarn.
class GameModeHelpDialog : public DialogBase {};

}  // namespace client
