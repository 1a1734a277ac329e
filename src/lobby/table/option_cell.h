#pragma once

#include "engine/ui/controls.h"
#include "table_options.h"
#include "ui/widgets/localized_text.h"

namespace client {

/// One thing to choose for a table. A tap goes on to the next value.
class OptionCell : public Button {
 public:
  void Show(const TableOption& option);

  /// The value after the chosen one, or the first after the last.
  int Next() const { return (_chosen + 1) % std::max(_count, 1); }

 private:
  Child<Text> _sign{"label"};
  Child<LocalizedText> _name{"name"};
  int _chosen = 0;
  int _count = 0;
};

}  // namespace client
