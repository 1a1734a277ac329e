/*
 * Writes the statistics into the child widgets in the order of the rows, or dashes while there are
 * none to show.
 */
#include "profile_statistics_block.h"

#include <fmt/format.h>

#include "data/player_profile.h"
#include "services/texts/localization_service.h"

namespace client {

void ProfileStatisticsBlock::SetValue(const data::PlayerStats& stats) {
  const std::pair<std::string_view, std::string> rows[] = {
      {"ui.profile.text.statistics_total_games", std::to_string(stats.GamesTotal)},
      {"ui.profile.text.statistics_win_rate",
       _localization->LocalizeDecimalPoint(fmt::format("{:.2f} %", stats.WinRate() * 100))}};
  // The layout decides how many widgets there are. Surplus rows are dropped, and surplus widgets
  // keep their text.
  for (std::size_t i = 0; i < std::min(std::size(rows), _statisticWidgets.size()); ++i) {
    _statisticWidgets[i]->SetValue(rows[i].first, rows[i].second);
  }
}

void ProfileStatisticsBlock::ClearStatistics() {
  for (ProfileStatisticWidget* widget : _statisticWidgets) {
    widget->SetValue("-", "-");
  }
}

}  // namespace client
