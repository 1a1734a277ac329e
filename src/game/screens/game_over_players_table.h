#pragma once

#include "client.h"
#include "data/game_over.h"
#include "engine/ui/controls.h"

namespace client {

/// The results of all players, best first. They appear one after another.
class GameOverPlayersTable : public Component {
 public:
  void SetData(const std::vector<data::PlayerResultData>& results, std::int64_t selfPlayerId);

 private:
  Setting<float> _playerTileDelay{"playerTileDelay", 0.15f};
};

}  // namespace client
