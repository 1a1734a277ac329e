#include "table_setting_rows.h"

namespace client {

void TableSettingRows::Show(const std::vector<TableSetting>& settings) {
  const std::vector<Node*>& rows = GetNode().Children();
  while (rows.size() < settings.size()) {
    MakeRow(*this, rows.size());
  }
  for (std::size_t i = 0; i < rows.size(); ++i) {
    bool isThere = i < settings.size() && settings[i].IsThere();
    rows[i]->SetActive(isThere);
    if (isThere) {
      rows[i]->Find<TableSettingRow>()->Show(settings[i]);
    }
  }
}

}  // namespace client
