#pragma once

#include "table_settings_view.h"

namespace client {

class IUIController;

/// The chosen values, on a button that opens a dialog for them.
class TableSettingSummary : public TableSettingsView {
 public:
  TableSettingSummary();

 private:
  void Show(const std::vector<TableSetting>& settings) override;

  Inject<IUIController> _uiController;
  Child<Button> _open{"open"};
  Children<TableSettingCell> _cells{"cells"};
};

}  // namespace client
