/*
 * Fills a cell with the sign of a value and its localized name.
 */
#include "option_cell.h"

#include "services/texts/localization_service.h"

namespace client {

void OptionCell::Show(const TableOption::Value& value) {
  _sign->SetText(value.Sign);
  _name->SetText(GetName(value, *_localization));
}

}  // namespace client
