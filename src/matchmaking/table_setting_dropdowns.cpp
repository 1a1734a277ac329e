#include "table_setting_dropdowns.h"

#include "runtime/app_runtime_config.h"
#include "runtime/iui_controller.h"
#include "services/texts/localization_service.h"
#include "table_settings.h"

namespace client {

class GameModeHelpDialog;

TableSettingDropdowns::TableSettingDropdowns() {
  _help->SetActive(_config->Environment().Game == Game::Quarn);
  _help->Clicked.Add(this, [this] { _uiController->PushScreen<GameModeHelpDialog>(); });
  _rules->SetActive(!_help->IsActive());
}

void TableSettingDropdowns::Show(const std::vector<TableSetting>& settings) {
  if (settings.size() != _views.size()) {
    Make(settings);
  }
  for (std::size_t i = 0; i < settings.size(); ++i) {
    _views[i](settings[i]);
  }
}

void TableSettingDropdowns::Make(const std::vector<TableSetting>& settings) {
  _rows->DestroyChildren();
  _pickers->DestroyChildren();
  _views.clear();
  for (std::size_t i = 0; i < settings.size(); ++i) {
    if (settings[i].IsSwitch) {
      TableSettingRow& row = MakeRow(*_rows, i);
      _views.emplace_back([&row](const TableSetting& setting) {
        row.SetActive(setting.IsThere());
        row.Show(setting);
      });
    } else {
      auto& picker = Component::Make<DropdownPicker>(*_pickers);
      picker.OptionChanged.Add(this,
                               [this, i](const DropdownPickerOption& option) { _settings->Choose(i, option.Index); });
      _views.emplace_back([this, &picker](const TableSetting& setting) { Fill(picker, setting); });
    }
  }
}

void TableSettingDropdowns::Fill(DropdownPicker& picker, const TableSetting& setting) const {
  picker.SetActive(setting.IsThere());
  std::vector<std::string> texts;
  for (const TableSetting::Value& value : setting.Values) {
    texts.push_back(ToText(value, *_localization));
  }
  picker.SetOptions(texts, setting.Chosen);
}

}  // namespace client
