/*
 * Keeps a display of the table settings up to date. A change of the settings or of the texts calls
 * Refresh, which passes all settings to the Show method of the derived design.
 */
#include "table_settings_view.h"

#include "services/texts/localization_service.h"
#include "table_settings.h"

namespace client {

void TableSettingsView::OnCreate() {
  _settings->Changed.Add(this, &TableSettingsView::Refresh);
  _localization->Updated.Add(this, &TableSettingsView::Refresh);
  Refresh();
}

void TableSettingsView::Refresh() { Show(_settings->All()); }

TableSettingRow& TableSettingsView::MakeRow(Node& parent, std::size_t settingIndex) {
  auto& row = Component::Make<TableSettingRow>(parent);
  // The captured index ties the row to one setting, so the row reports only a value.
  row.Chosen.Add(this, [this, settingIndex](int value) { _settings->Choose(settingIndex, value); });
  return row;
}

void TableSettingsView::ShowChosenValues(const std::vector<TableSettingCell*>& cells,
                                         const std::vector<TableSetting>& settings) {
  for (std::size_t i = 0; i < cells.size(); ++i) {
    // The bounds check must come first: with 4 cells and 3 settings, cell 3 is hidden without
    // reading settings[3].
    bool isAvailable = i < settings.size() && settings[i].IsAvailable();
    cells[i]->SetActive(isAvailable);
    if (isAvailable) {
      cells[i]->Show(settings[i], settings[i].ChosenIndex);
    }
  }
}

}  // namespace client
