/*
 * Pairs each setting with the row at the same index, so an unavailable setting hides its row
 * without shifting later ones. Missing rows are added, and surplus rows are hidden.
 */
#include "table_setting_rows.h"

namespace client {

void TableSettingRows::Show(const std::vector<TableSetting>& settings) {
  const std::vector<Node*>& rows = GetNode().Children();  // grows when rows are added below
  for (std::size_t i = rows.size(); i < settings.size(); ++i) {
    MakeRow(/*parent=*/*this, i);
  }
  for (std::size_t i = 0; i < rows.size(); ++i) {
    bool isAvailable = i < settings.size() && settings[i].IsAvailable();
    rows[i]->SetActive(isAvailable);
    if (isAvailable) {
      rows[i]->Find<TableSettingRow>()->Show(settings[i]);
    }
  }
}

}  // namespace client
