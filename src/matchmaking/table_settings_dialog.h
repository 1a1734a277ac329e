#pragma once

#include "ui/framework/dialog_base.h"

namespace client {

/// Shows all settings of a table.
class TableSettingsDialog : public DialogBase {};

}  // namespace client
