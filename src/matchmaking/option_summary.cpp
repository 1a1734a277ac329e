/*
 * Shows the chosen values in cells and opens the settings dialog when its button is clicked.
 */
#include "option_summary.h"

#include "runtime/iui_controller.h"

namespace client {

class TableSettingsDialog;

OptionSummary::OptionSummary() {
  _open->Clicked.Add(this, [this] { _uiController->PushScreen<TableSettingsDialog>(); });
}

void OptionSummary::Show(const std::vector<TableOption>& options) { ShowChosen(_cells, options); }

}  // namespace client
