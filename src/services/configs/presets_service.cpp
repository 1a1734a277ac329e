/*
 * Reads the preset files while the services are being constructed. The results are const members,
 * so they stay the same for the life of the service, and a changed file takes effect only in a new
 * instance.
 */
#include "presets_service.h"

#include "util/asset.h"

namespace client {

PresetsService::PresetsService(const std::filesystem::path& folder)
    : LeaguePresets(ReadAsset<data::LeaguesPresets>(folder / "LeaguesPresets.json")),
      ResultsPresets(ReadAsset<data::ResultsPresets>(folder / "ResultsPresets.json")),
      LogPriorityPresets(ReadAsset<data::LogPriorityPresets>(folder / "LogPriorityPresets.json")),
      TournamentPresets(ReadAsset<data::TournamentPresets>(folder / "TournamentPresets.json")),
      StatusPresets(ReadAsset<data::StatusPresets>(folder / "StatusPresets.json")),
      ColorPresets(ReadAsset<data::ColorPresets>(folder / "ColorPresets.json")) {}

// `route` is the name of the subfolder, so the file read is `folder`/`route`/TableColours.json.
GameSpecificPresetsService::GameSpecificPresetsService(const std::filesystem::path& folder, const std::string& route)
    : GamePresets(ReadAsset<data::GamePresets>(folder / route / "TableColours.json")) {}

}  // namespace client
