#pragma once

#include "ui/framework/dialog_base.h"

namespace client {

/// Everything that can be chosen for a table.
class TableSettingsDialog : public DialogBase {};

/// Tells how the kinds of the card game are played.
class GameModeHelpDialog : public DialogBase {};

}  // namespace client
