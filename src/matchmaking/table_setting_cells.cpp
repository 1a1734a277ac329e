#include "table_setting_cells.h"

#include "engine/scene/stage.h"
#include "services/texts/localization_service.h"
#include "table_settings.h"

namespace client {

namespace {

const TableSetting::Value& ChosenIn(const TableSetting& setting) { return setting.Values.at(setting.Chosen); }

}  // namespace

TableSettingCells::TableSettingCells() {
  _hint->GetNode().SetSize(Width, Span::Fit);  // a single line, which leaves the words of the button below in sight
  for (std::size_t i = 0; i < _cells.size(); ++i) {
    _cells[i]->Clicked.Add(this, [this, i] { GoOn(i); });
  }
}

void TableSettingCells::GoOn(std::size_t setting) {
  const std::vector<TableSetting> before = _shown;
  const TableSetting& chosen = before.at(setting);
  _settings->Choose(setting, (chosen.Chosen + 1) % static_cast<int>(chosen.Values.size()));
  std::vector<std::size_t> others;
  for (std::size_t i = 0; i < std::min(before.size(), _shown.size()); ++i) {
    if (i != setting && before[i].IsThere() && _shown[i].IsThere() && ChosenIn(before[i]) != ChosenIn(_shown[i])) {
      others.push_back(i);
    }
  }
  _told.Cancel();
  _told = {};
  _hint->Hide();
  if (!others.empty()) {
    Start(Tell(others));
  }
}

Task<> TableSettingCells::Tell(std::vector<std::size_t> changed) {
  constexpr double Seconds = 3;
  CancellationToken token = _told;
  std::vector<TableSetting::Value> values;
  for (std::size_t setting : changed) {
    values.push_back(ChosenIn(_shown[setting]));
  }
  _hint->SetValue("ui.table.hint.also_changed", {ToText(values, *_localization)});
  PointTo(_cells[changed.front()]->GetNode());
  _hint->Show();
  co_await Delay(Seconds, token);
  _hint->Hide();
}

/// The bubble stays between the edges, and its tip goes on to the cell.
void TableSettingCells::PointTo(const Node& cell) {
  GetStage().LayOut();
  Node& bubble = _hint->GetNode();
  float way = cell.ToParent()(cell.Area().Centre()).x - GetNode().Size(Width) / 2;
  float room = std::max((GetNode().Size(Width) - bubble.Size(Width)) / 2, 0.0f);
  bubble.Set(Property::X, std::clamp(way, -room, room));
  bubble.FindBelow("tip")->Set(Property::X, way - bubble.Get(Property::X));
}

void TableSettingCells::Show(const std::vector<TableSetting>& settings) {
  _shown = settings;
  ShowChosen(_cells, settings);
}

}  // namespace client
