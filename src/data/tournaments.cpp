/*
 * Converts city rules to QuarnSettings, and a completed series to the progress before it: 120
 * points with a delta of 20 give 100.
 */
#include "tournaments.h"

namespace data {

QuarnSettings CityGameSettings::ToQuarnSettings() const {
  QuarnSettings settings;
  settings.Seats = Seats;
  settings.DeckSize = DeckSize;
  settings.Mode = Mode;
  settings.ThrowInMode = ThrowInMode;
  return settings;
}

CityProgress TournamentSeriesCompletedData::ToCityProgress() const {
  return {.CityPoints = CityPoints - CityPointsDelta,
          .CityPointsTarget = CityPointsTarget,
          .SeriesStagesCount = MaxSeriesProgress};
}

}  // namespace data
