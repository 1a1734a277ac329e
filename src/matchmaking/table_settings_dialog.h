#pragma once

#include "ui/framework/dialog_base.h"

namespace client {

/// Everything that can be chosen for a table.
class TableSettingsDialog : public DialogBase {};

}  // namespace client
