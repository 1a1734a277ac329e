/*
 * Shows switch options as rows of cells and the others as dropdown pickers. Make builds the
 * controls and stores one update function per option, which Show then calls with the current
 * values. Choices go to the settings by option index, so the order of the views must match that of
 * the options.
 */
#include "option_dropdowns.h"

#include "runtime/app_runtime_config.h"
#include "runtime/iui_controller.h"
#include "services/texts/localization_service.h"
#include "table_settings.h"

namespace client {

class GameModeHelpDialog;

OptionDropdowns::OptionDropdowns() {
  _help->SetActive(_config->Environment().Game == Game::Quarn);
  _help->Clicked.Add(this, [this] { _uiController->PushScreen<GameModeHelpDialog>(); });
  _rules->SetActive(!_help->IsActive());
}

void OptionDropdowns::Show(const std::vector<TableOption>& options) {
  // Controls are rebuilt only when the number of options changes. While it stays the same, each
  // index must keep its kind, because IsSwitch is read only in Make.
  if (options.size() != _views.size()) {
    Make(options);
  }
  for (std::size_t i = 0; i < options.size(); ++i) {
    _views[i](options[i]);
  }
}

void OptionDropdowns::Make(const std::vector<TableOption>& options) {
  _rows->DestroyChildren();
  _pickers->DestroyChildren();
  // The stored functions refer to the rows and pickers just destroyed, so they must go too.
  _views.clear();
  for (std::size_t i = 0; i < options.size(); ++i) {
    if (options[i].IsSwitch) {
      OptionRow& row = MakeRow(*_rows, i);
      _views.emplace_back([&row](const TableOption& option) {
        row.SetActive(option.IsThere());
        row.Show(option);
      });
    } else {
      auto& picker = Component::Make<DropdownPicker>(*_pickers);
      picker.OptionChanged.Add(
          this, [this, i](const DropdownPickerOption& option) { _settings->ChooseOption(i, option.Index); });
      _views.emplace_back([this, &picker](const TableOption& option) { Fill(picker, option); });
    }
  }
}

void OptionDropdowns::Fill(DropdownPicker& picker, const TableOption& option) const {
  picker.SetActive(option.IsThere());
  std::vector<std::string> texts;
  for (const TableOption::Value& value : option.Values) {
    texts.push_back(ToText(value, *_localization));
  }
  // Refills the whole list, so a new language or changed values also reach an existing picker.
  picker.SetOptions(texts, option.Chosen);
}

}  // namespace client
