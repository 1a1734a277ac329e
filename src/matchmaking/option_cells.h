#pragma once

#include "options_view.h"

namespace client {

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

}  // namespace client
