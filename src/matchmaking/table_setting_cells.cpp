#include "table_setting_cells.h"

#include "engine/scene/stage.h"
#include "services/texts/localization_service.h"
#include "table_settings.h"

namespace client {

namespace {

const TableSetting::Value& GetChosenValue(const TableSetting& setting) {
  return setting.Values.at(setting.ChosenIndex);
}

/// Returns the indices of all settings whose value has changed, except the one that the player has clicked.
std::vector<std::size_t> FindOtherChanges(const std::vector<TableSetting>& previousSettings,
                                          const std::vector<TableSetting>& settings, std::size_t clickedIndex) {
  std::vector<std::size_t> changedIndices;
  for (std::size_t i = 0; i < std::min(previousSettings.size(), settings.size()); ++i) {
    bool areBothAvailable = previousSettings[i].IsAvailable() && settings[i].IsAvailable();
    if (i != clickedIndex && areBothAvailable && GetChosenValue(previousSettings[i]) != GetChosenValue(settings[i])) {
      changedIndices.push_back(i);
    }
  }
  return changedIndices;
}

}  // namespace

TableSettingCells::TableSettingCells() {
  // Keep the hint on a single line, so that it doesn't cover the text of the button below.
  _hint->GetNode().SetSize(Width, AxisPlacement::FitContent);
  for (std::size_t i = 0; i < _cells.size(); ++i) {
    _cells[i]->Clicked.Add(this, [this, i] { SelectNextValue(i); });
  }
}

void TableSettingCells::SelectNextValue(std::size_t settingIndex) {
  const std::vector<TableSetting> previousSettings = _shownSettings;
  const TableSetting& clickedSetting = previousSettings.at(settingIndex);
  int nextValueIndex = (clickedSetting.ChosenIndex + 1) % static_cast<int>(clickedSetting.Values.size());
  _settings->Choose(settingIndex, nextValueIndex);
  _hintCancellation.CancelPending();
  _hint->Hide();
  std::vector<std::size_t> changedSettings = FindOtherChanges(previousSettings, _settings->All(), settingIndex);
  if (!changedSettings.empty()) {
    Start(ShowChangesHint(changedSettings));
  }
}

Task<> TableSettingCells::ShowChangesHint(std::vector<std::size_t> changedSettings) {
  constexpr double HintSeconds = 3;
  CancellationToken token = _hintCancellation.Token();
  std::vector<TableSetting::Value> values;
  for (std::size_t setting : changedSettings) {
    values.push_back(GetChosenValue(_shownSettings[setting]));
  }
  _hint->SetValue("ui.table.hint.also_changed", {ToText(values, *_localization)});
  PointHintAt(_cells[changedSettings.front()]->GetNode());
  _hint->Show();
  co_await Delay(HintSeconds, token);
  _hint->Hide();
}

/// Places the hint so that its tip points to the cell, but keeps the hint within the panel.
void TableSettingCells::PointHintAt(const Node& cell) {
  GetStage().LayOut();  // the hint's width depends on its new text
  Node& bubble = _hint->GetNode();
  float panelWidth = GetNode().Size(Width);
  float cellCentre = cell.ToParent()(cell.Area().Centre()).x;
  float offsetFromMiddle = cellCentre - panelWidth / 2;
  float maxOffset = std::max((panelWidth - bubble.Size(Width)) / 2, 0.0f);
  bubble.Set(Property::X, std::clamp(offsetFromMiddle, -maxOffset, maxOffset));
  bubble.FindInTree("tip")->Set(Property::X, offsetFromMiddle - bubble.Get(Property::X));
}

void TableSettingCells::Show(const std::vector<TableSetting>& settings) {
  _shownSettings = settings;
  ShowChosenValues(_cells, settings);
}

}  // namespace client
