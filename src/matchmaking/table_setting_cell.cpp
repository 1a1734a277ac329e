/*
 * Writes a value's symbol unchanged, but gets its name from GetName, which uses the localization
 * service.
 */
#include "table_setting_cell.h"

#include "services/texts/localization_service.h"

namespace client {

void TableSettingCell::Show(const TableSetting::Value& value) {
  _symbol->SetText(value.Symbol);
  _name->SetText(GetName(value, *_localization));
}

}  // namespace client
