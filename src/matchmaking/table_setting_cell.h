#pragma once

#include "client.h"
#include "engine/ui/controls.h"
#include "table_setting.h"

namespace client {

/// Shows a value that a table can have, with its sign above its name.
class TableSettingCell : public Button {
 public:
  void Show(const TableSetting& setting, int value) { Show(setting.Values.at(value)); }
  void Show(const TableSetting::Value& value);

  /// Marks it among others.
  void SetChosen(bool isChosen) { ShowState("On", isChosen); }

 private:
  Inject<LocalizationService> _localization;
  Child<Text> _sign{"label"};
  Child<Text> _name{"name"};
};

}  // namespace client
