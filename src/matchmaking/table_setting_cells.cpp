#include "table_setting_cells.h"

#include "services/texts/localization_service.h"
#include "table_settings.h"

namespace client {

namespace {

const TableSetting::Value& ChosenIn(const TableSetting& setting) { return setting.Values.at(setting.Chosen); }

}  // namespace

TableSettingCells::TableSettingCells() {
  for (std::size_t i = 0; i < _cells.size(); ++i) {
    _cells[i]->Clicked.Add(this, [this, i] { GoOn(i); });
  }
}

void TableSettingCells::GoOn(std::size_t setting) {
  const std::vector<TableSetting> before = _shown;
  const TableSetting& chosen = before.at(setting);
  _settings->Choose(setting, (chosen.Chosen + 1) % static_cast<int>(chosen.Values.size()));
  std::vector<TableSetting::Value> others;
  for (std::size_t i = 0; i < std::min(before.size(), _shown.size()); ++i) {
    if (i != setting && before[i].IsThere() && _shown[i].IsThere() && ChosenIn(before[i]) != ChosenIn(_shown[i])) {
      others.push_back(ChosenIn(_shown[i]));
    }
  }
  _told.Cancel();
  _told = {};
  _hint->Hide();
  if (!others.empty()) {
    Start(Tell(std::move(others)));
  }
}

Task<> TableSettingCells::Tell(std::vector<TableSetting::Value> changed) {
  constexpr double Seconds = 3;
  CancellationToken token = _told;
  _hint->SetValue("ui.table.hint.also_changed", {ToText(changed, *_localization)});
  _hint->Show();
  co_await Delay(Seconds, token);
  _hint->Hide();
}

void TableSettingCells::Show(const std::vector<TableSetting>& settings) {
  _shown = settings;
  ShowChosen(_cells, settings);
}

}  // namespace client
