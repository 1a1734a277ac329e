#include "option_cell.h"

namespace client {

void OptionCell::Show(const TableOption& option, int value) {
  const TableOption::Value& shown = option.Values.at(value);
  _sign->SetText(shown.Sign);
  _name->SetText(shown.NameKey);
}

}  // namespace client
