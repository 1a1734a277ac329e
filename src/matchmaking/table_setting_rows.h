#pragma once

#include "table_settings_view.h"

namespace client {

/// A row for each setting.
class TableSettingRows : public TableSettingsView {
 private:
  void Show(const std::vector<TableSetting>& settings) override;
};

}  // namespace client
