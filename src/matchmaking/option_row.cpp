/*
 * Shows the values of one option as cells and raises Chosen with the index of the tapped cell.
 * Cells are created as needed and reused, and surplus ones are hidden.
 */
#include "option_row.h"

namespace client {

void OptionRow::Show(const TableOption& option) {
  _title->SetText(option.TitleKey);
  const std::vector<Node*>& cells = _cells->Children();
  for (std::size_t i = cells.size(); i < option.Values.size(); ++i) {
    // The index is captured by value, because each cell must report its own position.
    Make<OptionCell>(*_cells).Clicked.Add(this, [this, i] { Chosen.Raise(static_cast<int>(i)); });
  }
  for (std::size_t i = 0; i < cells.size(); ++i) {
    int value = static_cast<int>(i);
    bool isThere = i < option.Values.size();
    cells[i]->SetActive(isThere);
    if (isThere) {
      auto* cell = cells[i]->Find<OptionCell>();
      cell->Show(option, value);
      cell->SetChosen(value == option.Chosen);
    }
  }
}

}  // namespace client
