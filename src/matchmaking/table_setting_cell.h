#pragma once

#include "client.h"
#include "engine/ui/controls.h"
#include "table_setting.h"

namespace client {

/// Shows a value of a setting, with its symbol above its name.
class TableSettingCell : public Button {
 public:
  void Show(const TableSetting& setting, int valueIndex) { Show(setting.Values.at(valueIndex)); }
  void Show(const TableSetting::Value& value);

  void SetChosen(bool isChosen) { ShowState("On", isChosen); }

 private:
  Inject<LocalizationService> _localization;
  Child<Text> _symbol{"label"};
  Child<Text> _name{"name"};
};

}  // namespace client
