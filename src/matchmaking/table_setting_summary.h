#pragma once

#include "table_settings_view.h"

namespace client {

class IUIController;

/// A button that shows the chosen values and opens the TableSettingsDialog.
class TableSettingSummary : public TableSettingsView {
 public:
  TableSettingSummary();

 private:
  void Show(const std::vector<TableSetting>& settings) override;

  Inject<IUIController> _uiController;
  Child<Button> _openButton{"open"};
  Children<TableSettingCell> _cells{"cells"};
};

}  // namespace client
