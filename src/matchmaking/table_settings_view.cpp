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

TableSettingRow& TableSettingsView::MakeRow(Node& parent, std::size_t setting) {
  auto& row = Component::Make<TableSettingRow>(parent);
  row.Chosen.Add(this, [this, setting](int value) { _settings->Choose(setting, value); });
  return row;
}

void TableSettingsView::ShowChosen(const std::vector<TableSettingCell*>& cells,
                                   const std::vector<TableSetting>& settings) {
  for (std::size_t i = 0; i < cells.size(); ++i) {
    bool isThere = i < settings.size() && settings[i].IsThere();
    cells[i]->SetActive(isThere);
    if (isThere) {
      cells[i]->Show(settings[i], settings[i].Chosen);
    }
  }
}

}  // namespace client
