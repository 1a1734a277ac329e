/*
 * Shows one value of an option; at() throws if the value is not a valid index.
 */
#include "option_cell.h"

#include "services/texts/localization_service.h"

namespace client {

void OptionCell::Show(const TableOption& option, int value) {
  const TableOption::Value& shown = option.Values.at(value);
  _sign->SetText(shown.Sign);
  _name->SetText(GetName(shown, *_localization));
}

}  // namespace client
