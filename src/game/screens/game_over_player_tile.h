#pragma once

#include "data/game_over.h"
#include "players/badge/player_info_component.h"
#include "ui/states/states.h"
#include "ui/widgets/currency_widgets.h"

namespace client {

/// A player's tile in the results of a game, with their place and winnings.
class GameOverPlayerTile : public Component {
 public:
  void SetValue(const data::PlayerResultData& result, bool isSelf);
  Task<> ShowTileAfterDelay(double seconds);

 private:
  Child<Animator> _animator{"animator"};
  Child<Text> _place{"place"};
  Child<PlayerInfoComponent> _playerInfo{"playerInfo"};
  Child<States> _medalColours{"gameOverPlayerState"};
  Child<States> _backgroundColours{"uiGradient"};
  Child<States> _amountColour{"colors"};
  Child<CurrencyContainer> _currency{"currency"};
};

}  // namespace client
