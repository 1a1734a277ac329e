#pragma once

#include "table_settings_view.h"
#include "ui/widgets/dropdown_picker.h"

namespace client {

class AppRuntimeConfig;
class IUIController;

/// A dropdown for each setting, or a row if it has few values.
class TableSettingDropdowns : public TableSettingsView {
 public:
  TableSettingDropdowns();

 private:
  void Show(const std::vector<TableSetting>& settings) override;
  void MakeViews(const std::vector<TableSetting>& settings);
  void Fill(DropdownPicker& picker, const TableSetting& setting) const;

  Inject<AppRuntimeConfig> _config;
  Inject<IUIController> _uiController;
  Child<Node> _rows{"rows"};
  Child<Node> _pickers{"pickers"};
  Child<Button> _helpButton{"help"};  // explains the game modes of Quarn
  Child<Node> _rulesLink{"rules"};    // replaces `_help` in Domino
  std::vector<std::function<void(const TableSetting&)>> _viewUpdaters;
};

}  // namespace client
