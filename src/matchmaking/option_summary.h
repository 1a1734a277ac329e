#pragma once

#include "options_view.h"

namespace client {

class IUIController;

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

}  // namespace client
