/*
 * Passes its cells and the settings to ShowChosenValues, while its button pushes the
 * TableSettingsDialog screen.
 */
#include "table_setting_summary.h"

#include "runtime/iui_controller.h"

namespace client {

class TableSettingsDialog;

TableSettingSummary::TableSettingSummary() {
  _openButton->Clicked.Add(this, [this] { _uiController->PushScreen<TableSettingsDialog>(); });
}

void TableSettingSummary::Show(const std::vector<TableSetting>& settings) { ShowChosenValues(_cells, settings); }

}  // namespace client
