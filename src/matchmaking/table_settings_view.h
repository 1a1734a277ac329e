#pragma once

#include "table_setting_row.h"

namespace client {

class LocalizationService;
class TableSettings;

/// Base class of the alternative designs for viewing and changing the table settings.
class TableSettingsView : public Component {
 public:
  void OnCreate() override;

 protected:
  virtual void Show(const std::vector<TableSetting>& settings) = 0;

  /// Creates a row in which the player can choose a value for the setting.
  TableSettingRow& MakeRow(Node& parent, std::size_t settingIndex);

  /// Shows the chosen value of each setting in a cell, and hides unused cells.
  static void ShowChosenValues(const std::vector<TableSettingCell*>& cells, const std::vector<TableSetting>& settings);

  Inject<TableSettings> _settings;
  Inject<LocalizationService> _localization;

 private:
  void Refresh();
};

}  // namespace client
