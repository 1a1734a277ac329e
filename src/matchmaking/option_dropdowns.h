#pragma once

#include "options_view.h"
#include "ui/widgets/dropdown_picker.h"

namespace client {

class AppRuntimeConfig;
class IUIController;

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
  Child<Button> _help{"help"};  // on the kinds of the card game
  Child<Node> _rules{"rules"};  // where there is no such help
  std::vector<std::function<void(const TableOption&)>> _views;
};

}  // namespace client
