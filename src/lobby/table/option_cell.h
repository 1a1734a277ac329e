#pragma once

#include "engine/ui/controls.h"
#include "table_options.h"
#include "ui/widgets/localized_text.h"

namespace client {

/// Shows a value that a table can have, with its sign above its name.
class OptionCell : public Button {
 public:
  void Show(const TableOption& option, int value);

  /// Marks it among others.
  void SetChosen(bool isChosen) { ShowState("On", isChosen); }

 private:
  Child<Text> _sign{"label"};
  Child<LocalizedText> _name{"name"};
};

}  // namespace client
