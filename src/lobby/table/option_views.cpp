/*
 * Shows the options of a table in several layouts that share one cycle. Where a control allows a
 * choice, it calls ChooseOption and leaves its own display alone; the base class passes the
 * options to the layout's Show when the settings raise Changed. A language update does the same,
 * because the names are localized. Controls know their option only by its position, so the order
 * of the options must be the same in Show and in ChooseOption.
 */
#include "option_views.h"

#include "runtime/app_runtime_config.h"
#include "runtime/iui_controller.h"
#include "services/texts/localization_service.h"
#include "table_settings.h"

namespace client {

class GameModeHelpDialog;
class TableSettingsDialog;

namespace {

// Pairs cells and options by position. With four cells and three options the last cell is hidden;
// options beyond the last cell are not shown.
void ShowChosen(const std::vector<OptionCell*>& cells, const std::vector<TableOption>& options) {
  for (std::size_t i = 0; i < cells.size(); ++i) {
    cells[i]->SetActive(i < options.size());
    if (i < options.size()) {
      cells[i]->Show(options[i], options[i].Chosen);
    }
  }
}

}  // namespace

// Runs the first Refresh here and not in a constructor, because Show is pure virtual and the
// derived part does not exist yet while the base is constructed.
void OptionsView::OnCreate() {
  _settings->Changed.Add(this, &OptionsView::Refresh);
  _localization->Updated.Add(this, &OptionsView::Refresh);
  Refresh();
}

void OptionsView::Refresh() { Show(_settings->Options()); }

OptionRow& OptionsView::MakeRow(Node& parent, std::size_t option) {
  auto& row = Component::Make<OptionRow>(parent);
  row.Chosen.Add(this, [this, option](int value) { _settings->ChooseOption(option, value); });
  return row;
}

OptionCells::OptionCells() {
  for (std::size_t i = 0; i < _cells.size(); ++i) {
    _cells[i]->Clicked.Add(this, [this, i] { GoOn(i); });
  }
}

// Wraps around after the last value: with three values, 1 goes to 2 and 2 goes to 0. The option
// must have at least one value, since the remainder is taken by their number.
void OptionCells::GoOn(std::size_t option) {
  const TableOption& shown = _shown.at(option);
  _settings->ChooseOption(option, (shown.Chosen + 1) % static_cast<int>(shown.Values.size()));
}

void OptionCells::Show(const std::vector<TableOption>& options) {
  // Keeps a copy for GoOn, which needs the chosen value and the number of values when a cell is
  // tapped later.
  _shown = options;
  ShowChosen(_cells, options);
}

OptionDropdowns::OptionDropdowns() {
  _help->SetActive(_config->Environment().Game == Game::Quarn);
  _help->Clicked.Add(this, [this] { _uiController->PushScreen<GameModeHelpDialog>(); });
}

// Builds the controls anew only if the number of options has changed; otherwise the existing ones
// just get the new values.
void OptionDropdowns::Show(const std::vector<TableOption>& options) {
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
  // The functions in _views hold references to the controls destroyed above, so they must go as
  // well.
  _views.clear();
  for (std::size_t i = 0; i < options.size(); ++i) {
    if (options[i].IsSwitch) {
      OptionRow& row = MakeRow(*_rows, i);
      _views.emplace_back([&row](const TableOption& option) { row.Show(option); });
    } else {
      auto& picker = Component::Make<DropdownPicker>(*_pickers);
      picker.OptionChanged.Add(
          this, [this, i](const DropdownPickerOption& option) { _settings->ChooseOption(i, option.Index); });
      // Adds one function per option in both branches, so that _views[i] belongs to options[i]
      // although the controls have two different parents.
      _views.emplace_back([this, &picker](const TableOption& option) { Fill(picker, option); });
    }
  }
}

void OptionDropdowns::Fill(DropdownPicker& picker, const TableOption& option) const {
  std::vector<std::string> texts;
  for (const TableOption::Value& value : option.Values) {
    texts.push_back(ToText(value, *_localization));
  }
  picker.SetOptions(texts, option.Chosen);
}

OptionSummary::OptionSummary() {
  _open->Clicked.Add(this, [this] { _uiController->PushScreen<TableSettingsDialog>(); });
}

void OptionSummary::Show(const std::vector<TableOption>& options) { ShowChosen(_cells, options); }

void OptionRows::Show(const std::vector<TableOption>& options) {
  const std::vector<Node*>& rows = GetNode().Children();
  // The list of children is taken by reference and grows with each new row, which ends the loop.
  // Its size before the call is the position of the option that the row is for.
  while (rows.size() < options.size()) {
    MakeRow(*this, rows.size());
  }
  for (std::size_t i = 0; i < rows.size(); ++i) {
    // Spare rows are hidden and kept for later: with five rows and three options, the last two are
    // hidden.
    rows[i]->SetActive(i < options.size());
    if (i < options.size()) {
      rows[i]->Find<OptionRow>()->Show(options[i]);
    }
  }
}

}  // namespace client
