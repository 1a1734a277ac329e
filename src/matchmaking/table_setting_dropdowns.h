#pragma once

#include "table_settings_view.h"
#include "ui/widgets/dropdown_picker.h"

namespace client {

class AppRuntimeConfig;
class IUIController;

/// Lists that open. What has only a few values shows all of them.
class TableSettingDropdowns : public TableSettingsView {
 public:
  TableSettingDropdowns();

 private:
  void Show(const std::vector<TableSetting>& settings) override;
  void Make(const std::vector<TableSetting>& settings);
  void Fill(DropdownPicker& picker, const TableSetting& setting) const;

  Inject<AppRuntimeConfig> _config;
  Inject<IUIController> _uiController;
  Child<Node> _rows{"rows"};
  Child<Node> _pickers{"pickers"};
  Child<Button> _help{"help"};  // on the kinds of the card game
  Child<Node> _rules{"rules"};  // where there is no such help
  std::vector<std::function<void(const TableSetting&)>> _views;
};

}  // namespace client
