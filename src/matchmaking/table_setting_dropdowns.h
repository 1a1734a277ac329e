#pragma once

#include "table_settings_view.h"
#include "ui/widgets/dropdown_picker.h"

namespace client {

class AppRuntimeConfig;
class IUIController;

/// Shows each setting as a dropdown, or as a row if it has few values.
class TableSettingDropdowns : public TableSettingsView {
 public:
  TableSettingDropdowns();

 private:
  using ViewUpdater = std::function<void(const TableSetting&)>;  // shows a setting in its view

  void Show(const std::vector<TableSetting>& settings) override;
  void MakeViews(const std::vector<TableSetting>& settings);
  ViewUpdater MakeRowAndUpdater(std::size_t settingIndex);
  ViewUpdater MakeDropdownAndUpdater(std::size_t settingIndex);
  void Fill(DropdownPicker& picker, const TableSetting& setting) const;

  Inject<AppRuntimeConfig> _config;
  Inject<IUIController> _uiController;
  Child<Node> _rows{"rows"};
  Child<Node> _pickers{"pickers"};
  Child<Button> _helpButton{"help"};  // explains the game modes of Quarn
  Child<Node> _rulesLink{"rules"};    // replaces the help button in Domino
  std::vector<ViewUpdater> _viewUpdaters;
};

}  // namespace client
