#pragma once

#include <filesystem>

#include "engine/core/scope.h"
#include "tiles_movement_presets.h"

namespace client {

/// How tiles move, and what colours the pips have that were left in a hand.
class DominoPresetsService : public Service {
 public:
  explicit DominoPresetsService(const std::filesystem::path& folder);

  const client::TilesMovementPresets TilesMovementPresets;
  const client::RevealedTileSumColorPresets RevealedTileSumColorPresets;
};

}  // namespace client
