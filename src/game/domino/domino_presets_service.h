#pragma once

#include <filesystem>

#include "engine/core/scope.h"
#include "tiles_movement_presets.h"

namespace client {

/// Presets for tile movements, and for the colours of the pip sums shown at the end of a round.
class DominoPresetsService : public Service {
 public:
  explicit DominoPresetsService(const std::filesystem::path& folder);

  const client::TilesMovementPresets TilesMovementPresets;
  const client::RevealedTileSumColorPresets RevealedTileSumColorPresets;
};

}  // namespace client
