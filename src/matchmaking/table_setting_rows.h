#pragma once

#include "table_settings_view.h"

namespace client {

/// Shows each setting in a row of its own, with all its values.
class TableSettingRows : public TableSettingsView {
 private:
  void Show(const std::vector<TableSetting>& settings) override;
};

}  // namespace client
