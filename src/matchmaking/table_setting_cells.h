#pragma once

#include "table_settings_view.h"
#include "ui/widgets/floating_hint.h"
#include "util/cancellation_scope.h"

namespace client {

/// Shows each setting in a cell. A tap selects its next value. If this also changes other settings, a hint lists the
/// changes.
class TableSettingCells : public TableSettingsView {
 public:
  TableSettingCells();

 private:
  void Show(const std::vector<TableSetting>& settings) override;
  void SelectNextValue(std::size_t settingIndex);
  Task<> ShowChangesHint(std::vector<std::size_t> changedSettings);
  void PointHintAt(const Node& cell);

  Children<TableSettingCell> _cells{"cells"};
  Child<FloatingHint> _hint{"hint"};
  std::vector<TableSetting> _shownSettings;
  CancellationScope _hintCancellation;  // cancelled when the player changes another setting
};

}  // namespace client
