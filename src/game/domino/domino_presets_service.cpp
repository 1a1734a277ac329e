/*
 * Loads both sets of presets from JSON files in the given folder once, at construction; they stay
 * constant afterwards.
 */
#include "domino_presets_service.h"

#include "util/asset.h"

namespace client {

DominoPresetsService::DominoPresetsService(const std::filesystem::path& folder)
    : TilesMovementPresets(ReadAsset<client::TilesMovementPresets>(folder / "TilesMovementPresets.json")),
      RevealedTileSumColorPresets(
          ReadAsset<client::RevealedTileSumColorPresets>(folder / "RevealedTileSumColorPresets.json")) {}

}  // namespace client
