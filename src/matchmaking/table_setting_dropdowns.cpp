/*
 * Builds one view per setting and keeps, in the same order, a function that refreshes it. Show
 * rebuilds the views only when the number of settings changes, and otherwise just runs these
 * functions. A pick in a dropdown goes to the shared settings, by the setting's index.
 */
#include "table_setting_dropdowns.h"

#include "runtime/app_runtime_config.h"
#include "runtime/iui_controller.h"
#include "services/texts/localization_service.h"
#include "table_settings.h"

namespace client {

class GameModeHelpDialog;

TableSettingDropdowns::TableSettingDropdowns() {
  _helpButton->SetActive(_config->Environment().Game == Game::Quarn);
  _helpButton->Clicked.Add(this, [this] { _uiController->PushScreen<GameModeHelpDialog>(); });
  _rulesLink->SetActive(!_helpButton->IsActive());
}

void TableSettingDropdowns::Show(const std::vector<TableSetting>& settings) {
  if (settings.size() != _viewUpdaters.size()) {
    MakeViews(settings);
  }
  for (std::size_t i = 0; i < settings.size(); ++i) {
    _viewUpdaters[i](settings[i]);
  }
}

void TableSettingDropdowns::MakeViews(const std::vector<TableSetting>& settings) {
  _rows->DestroyChildren();
  _pickers->DestroyChildren();
  // The updaters hold references to the views destroyed above, so they must go together with them.
  _viewUpdaters.clear();
  for (std::size_t i = 0; i < settings.size(); ++i) {
    // IsSegmented counts only at this point: a setting keeps its kind of view until the number of
    // settings changes.
    _viewUpdaters.push_back(settings[i].IsSegmented ? MakeRowAndUpdater(i) : MakeDropdownAndUpdater(i));
  }
}

TableSettingDropdowns::ViewUpdater TableSettingDropdowns::MakeRowAndUpdater(std::size_t settingIndex) {
  TableSettingRow& row = MakeRow(*_rows, settingIndex);
  return [&row](const TableSetting& setting) {
    row.SetActive(setting.IsAvailable());
    row.Show(setting);
  };
}

TableSettingDropdowns::ViewUpdater TableSettingDropdowns::MakeDropdownAndUpdater(std::size_t settingIndex) {
  auto& picker = Component::Make<DropdownPicker>(*_pickers);
  picker.OptionChanged.Add(this, [this, settingIndex](const DropdownPickerOption& option) {
    _settings->Choose(settingIndex, option.Index);
  });
  return [this, &picker](const TableSetting& setting) { Fill(picker, setting); };
}

void TableSettingDropdowns::Fill(DropdownPicker& picker, const TableSetting& setting) const {
  picker.SetActive(setting.IsAvailable());
  std::vector<std::string> texts;
  // Keeps the order of Values, because the index of the picked option is passed to Choose as the
  // value index.
  for (const TableSetting::Value& value : setting.Values) {
    texts.push_back(ToText(value, *_localization));
  }
  picker.SetOptions(texts, setting.ChosenIndex);
}

}  // namespace client
