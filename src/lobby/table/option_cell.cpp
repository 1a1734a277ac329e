#include "option_cell.h"

namespace client {

void OptionCell::Show(const TableOption& option) {
  _chosen = option.Chosen;
  _count = static_cast<int>(option.Values.size());
  const TableOption::Value& value = option.Values.at(option.Chosen);
  _sign->SetText(value.Sign);
  _name->SetText(value.NameKey);
}

}  // namespace client
