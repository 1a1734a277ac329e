#pragma once

#include <filesystem>

#include "client.h"
#include "data/presets.h"
#include "engine/core/scope.h"
#include "net/rest/log_priorities.h"

namespace client {

/// Defines how to display items for which the server sends only an id, such as leagues and player statuses. Read from
/// the `presets` folder of the assets.
class PresetsService : public Service, public ILogPriorities {
 public:
  explicit PresetsService(const std::filesystem::path& folder);

  const data::LeaguesPresets LeaguePresets;
  const data::ResultsPresets ResultsPresets;
  const data::LogPriorityPresets LogPriorityPresets;
  const data::TournamentPresets TournamentPresets;
  const data::StatusPresets StatusPresets;
  const data::ColorPresets ColorPresets;

  std::optional<data::LogPriority> TryGetErrorPriority(std::string_view key) const override {
    return LogPriorityPresets.TryGetErrorPriority(key);
  }
};

/// Presets that differ between the games, such as table colours. Read from the game's subfolder of `presets`.
class GameSpecificPresetsService : public Service {
 public:
  GameSpecificPresetsService(const std::filesystem::path& folder, const std::string& route);

  const data::GamePresets GamePresets;
};

}  // namespace client
