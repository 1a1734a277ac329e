#pragma once

#include "table_setting_row.h"

namespace client {

class LocalizationService;
class TableSettings;

/// Shows what the player has chosen for a table, and lets the player choose anew. There are several designs.
class TableSettingsView : public Component {
 public:
  void OnCreate() override;

 protected:
  virtual void Show(const std::vector<TableSetting>& settings) = 0;

  /// A row whose values can be chosen.
  TableSettingRow& MakeRow(Node& parent, std::size_t setting);

  /// The settings in these cells. Those that are left over are hidden.
  static void ShowChosen(const std::vector<TableSettingCell*>& cells, const std::vector<TableSetting>& settings);

  Inject<TableSettings> _settings;
  Inject<LocalizationService> _localization;

 private:
  void Refresh();
};

}  // namespace client
