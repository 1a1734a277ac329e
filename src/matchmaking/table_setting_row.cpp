/*
 * Reuses the cells of a row: adds some when a setting has more values than there are cells, and
 * hides the surplus. A tap on an added cell raises Chosen with its index.
 */
#include "table_setting_row.h"

namespace client {

void TableSettingRow::Show(const TableSetting& setting) {
  _title->SetText(setting.TitleKey);
  const std::vector<Node*>& cells = _cells->Children();  // grows when cells are added below
  for (std::size_t i = cells.size(); i < setting.Values.size(); ++i) {
    Make<TableSettingCell>(*_cells).Clicked.Add(this, [this, i] { Chosen.Raise(static_cast<int>(i)); });
  }
  for (std::size_t i = 0; i < cells.size(); ++i) {
    int valueIndex = static_cast<int>(i);
    // With five cells and three values, cells 3 and 4 are hidden.
    bool hasValue = i < setting.Values.size();
    cells[i]->SetActive(hasValue);
    if (hasValue) {
      auto* cell = cells[i]->Find<TableSettingCell>();
      cell->Show(setting, valueIndex);
      cell->SetChosen(valueIndex == setting.ChosenIndex);
    }
  }
}

}  // namespace client
