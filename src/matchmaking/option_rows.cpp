/*
 * Shows each available option in a row of its own, adding rows when needed and hiding the rest.
 */
#include "option_rows.h"

namespace client {

void OptionRows::Show(const std::vector<TableOption>& options) {
  const std::vector<Node*>& rows = GetNode().Children();
  while (rows.size() < options.size()) {
    // The new row's index is the current number of rows.
    MakeRow(*this, rows.size());
  }
  for (std::size_t i = 0; i < rows.size(); ++i) {
    bool isThere = i < options.size() && options[i].IsThere();
    rows[i]->SetActive(isThere);
    if (isThere) {
      rows[i]->Find<OptionRow>()->Show(options[i]);
    }
  }
}

}  // namespace client
