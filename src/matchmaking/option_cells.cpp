#include "option_cells.h"

#include "table_settings.h"

namespace client {

OptionCells::OptionCells() {
  for (std::size_t i = 0; i < _cells.size(); ++i) {
    _cells[i]->Clicked.Add(this, [this, i] { GoOn(i); });
  }
}

void OptionCells::GoOn(std::size_t option) {
  const TableOption& shown = _shown.at(option);
  _settings->ChooseOption(option, (shown.Chosen + 1) % static_cast<int>(shown.Values.size()));
}

void OptionCells::Show(const std::vector<TableOption>& options) {
  _shown = options;
  ShowChosen(_cells, options);
}

}  // namespace client
