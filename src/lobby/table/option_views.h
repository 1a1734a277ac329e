#pragma once

#include "option_row.h"
#include "ui/widgets/dropdown_picker.h"

namespace client {

class AppRuntimeConfig;
class IUIController;
class LocalizationService;
class TableSettings;

/// Shows what the player has chosen for a table, and lets the player choose anew. There are several designs.
class OptionsView : public Component {
 public:
  void OnCreate() override;

 protected:
  virtual void Show(const std::vector<TableOption>& options) = 0;

  /// A row whose values can be chosen.
  OptionRow& MakeRow(Node& parent, std::size_t option);

  Inject<TableSettings> _settings;
  Inject<LocalizationService> _localization;

 private:
  void Refresh();
};

/// A cell for each option. A tap goes on to its next value.
class OptionCells : public OptionsView {
 public:
  OptionCells();

 private:
  void Show(const std::vector<TableOption>& options) override;
  void GoOn(std::size_t option);  // to its next value

  Children<OptionCell> _cells{"cells"};
  std::vector<TableOption> _shown;
};

/// Lists that open. What has only a few values shows all of them.
class OptionDropdowns : public OptionsView {
 public:
  OptionDropdowns();

 private:
  void Show(const std::vector<TableOption>& options) override;
  void Make(const std::vector<TableOption>& options);
  void Fill(DropdownPicker& picker, const TableOption& option) const;

  Inject<AppRuntimeConfig> _config;
  Inject<IUIController> _uiController;
  Child<Node> _rows{"rows"};
  Child<Node> _pickers{"pickers"};
  Child<Button> _help{"help"};
  std::vector<std::function<void(const TableOption&)>> _views;
};

/// The chosen values, on a button that opens a dialog for them.
class OptionSummary : public OptionsView {
 public:
  OptionSummary();

 private:
  void Show(const std::vector<TableOption>& options) override;

  Inject<IUIController> _uiController;
  Child<Button> _open{"open"};
  Children<OptionCell> _cells{"cells"};
};

/// A row for each option.
class OptionRows : public OptionsView {
 private:
  void Show(const std::vector<TableOption>& options) override;
};

}  // namespace client
