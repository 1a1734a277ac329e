#pragma once

#include "options_view.h"
#include "ui/widgets/floating_hint.h"

namespace client {

/// A cell for each option. A tap goes on to its next value. What else has to change with it is said in a bubble.
class OptionCells : public OptionsView {
 public:
  OptionCells();

 private:
  void Show(const std::vector<TableOption>& options) override;
  void GoOn(std::size_t option);  // to its next value
  Task<> Tell(std::vector<TableOption::Value> changed);

  Children<OptionCell> _cells{"cells"};
  Child<FloatingHint> _hint{"hint"};
  std::vector<TableOption> _shown;
  CancellationSource _told;  // until something else is chosen
};

}  // namespace client
