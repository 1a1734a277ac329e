/*
 * Redraws the options whenever the settings or the localization change, leaving the drawing to the
 * Show of the derived class. Rows send their choices to the settings, whose Changed event then
 * brings the new values back.
 */
#include "options_view.h"

#include "services/texts/localization_service.h"
#include "table_settings.h"

namespace client {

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

void OptionsView::ShowChosen(const std::vector<OptionCell*>& cells, const std::vector<TableOption>& options) {
  for (std::size_t i = 0; i < cells.size(); ++i) {
    // An unavailable option hides its cell but keeps its place, so cell and option indices stay
    // equal.
    bool isThere = i < options.size() && options[i].IsThere();
    cells[i]->SetActive(isThere);
    if (isThere) {
      cells[i]->Show(options[i], options[i].Chosen);
    }
  }
}

}  // namespace client
