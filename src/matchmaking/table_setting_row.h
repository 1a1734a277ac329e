#pragma once

#include "table_setting_cell.h"
#include "ui/widgets/localized_text.h"

namespace client {

/// Shows all values of a setting side by side.
class TableSettingRow : public Component {
 public:
  Event<int> Chosen;  // passes the index of the value

  void Show(const TableSetting& setting);

 private:
  Child<LocalizedText> _title{"title"};
  Child<Node> _cells{"cells"};
};

}  // namespace client
