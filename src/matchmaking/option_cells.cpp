/*
 * Shows one cell per option and moves an option to its next value when its cell is tapped. It
 * compares the options before and after the choice, and names any others that changed along with
 * it in a hint for three seconds.
 */
#include "option_cells.h"

#include "services/texts/localization_service.h"
#include "table_settings.h"

namespace client {

namespace {

const TableOption::Value& ChosenIn(const TableOption& option) { return option.Values.at(option.Chosen); }

}  // namespace

OptionCells::OptionCells() {
  for (std::size_t i = 0; i < _cells.size(); ++i) {
    _cells[i]->Clicked.Add(this, [this, i] { GoOn(i); });
  }
}

void OptionCells::GoOn(std::size_t option) {
  // This must be a copy, because ChooseOption raises Changed, which can replace _shown through
  // Show before the comparison below.
  const std::vector<TableOption> before = _shown;
  const TableOption& chosen = before.at(option);
  // Wraps around: with 3 values, index 2 is followed by (2 + 1) % 3 = 0.
  _settings->ChooseOption(option, (chosen.Chosen + 1) % static_cast<int>(chosen.Values.size()));
  std::vector<TableOption::Value> others;
  for (std::size_t i = 0; i < std::min(before.size(), _shown.size()); ++i) {
    if (i != option && before[i].IsThere() && _shown[i].IsThere() && ChosenIn(before[i]) != ChosenIn(_shown[i])) {
      others.push_back(ChosenIn(_shown[i]));
    }
  }
  _told.Cancel();
  // A new source is needed, since the next hint would otherwise start with a cancelled token.
  _told = {};
  _hint->Hide();
  if (!others.empty()) {
    Start(Tell(std::move(others)));
  }
}

Task<> OptionCells::Tell(std::vector<TableOption::Value> changed) {
  constexpr double seconds = 3;
  CancellationToken token = _told;
  _hint->SetValue("ui.table.hint.also_changed", {ToText(changed, *_localization)});
  _hint->Show();
  co_await Delay(seconds, token);
  _hint->Hide();
}

void OptionCells::Show(const std::vector<TableOption>& options) {
  _shown = options;
  ShowChosen(_cells, options);
}

}  // namespace client
