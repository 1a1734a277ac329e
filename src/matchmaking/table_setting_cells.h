#pragma once

#include "table_settings_view.h"
#include "ui/widgets/floating_hint.h"

namespace client {

/// A cell for each setting. A tap goes on to its next value. What else has to change with it is said in a bubble,
/// which points to the first of it.
class TableSettingCells : public TableSettingsView {
 public:
  TableSettingCells();

 private:
  void Show(const std::vector<TableSetting>& settings) override;
  void GoOn(std::size_t setting);  // to its next value
  Task<> Tell(std::vector<std::size_t> changed);
  void PointTo(const Node& cell);

  Children<TableSettingCell> _cells{"cells"};
  Child<FloatingHint> _hint{"hint"};
  std::vector<TableSetting> _shown;
  CancellationSource _told;  // until something else is chosen
};

}  // namespace client
