#pragma once

#include "client.h"
#include "engine/ui/controls.h"
#include "table_options.h"

namespace client {

/// Shows a value that a table can have, with its sign above its name.
class OptionCell : public Button {
 public:
  void Show(const TableOption& option, int value) { Show(option.Values.at(value)); }
  void Show(const TableOption::Value& value);

  /// Marks it among others.
  void SetChosen(bool isChosen) { ShowState("On", isChosen); }

 private:
  Inject<LocalizationService> _localization;
  Child<Text> _sign{"label"};
  Child<Text> _name{"name"};
};

}  // namespace client
