#pragma once

#include "ui/framework/dialog_base.h"

namespace client {

/// Tells how the kinds of the card game are played.
class GameModeHelpDialog : public DialogBase {};

}  // namespace client
