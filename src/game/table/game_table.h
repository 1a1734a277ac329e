#pragma once

#include "engine/scene/graphics.h"
#include "ui/framework/screen_base.h"

namespace client {

class GameSpecificPresetsService;

/// What lies behind all that belongs to a room: the table with its colours, the players around it, and the cards or
/// tiles.
class GameTable : public ScreenBase {
 public:
  /// Where a player sits, on the stage. None for this player himself, and for those who do not sit here.
  virtual std::optional<Point> GetPlayerPosition(std::int64_t playerId) const = 0;

  /// Takes the colours of a preset.
  void UpdateTableColor(const std::string& presetId);

  HandleBackButtonResult HandleBackButton() override { return HandleBackButtonResult::PassThrough; }

 protected:
  virtual void UpdateSpecificTableColor(const std::string& /*presetId*/) {}

 private:
  Inject<GameSpecificPresetsService> _presets;
  Child<Box> _background{"background"};
  Child<Box> _glow{"glow"};
  std::string _lastPreset;
};

}  // namespace client
