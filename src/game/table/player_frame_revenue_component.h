#pragma once

#include "engine/scene/animator.h"
#include "engine/scene/particles.h"
#include "ui/states/states.h"
#include "ui/widgets/currency_widgets.h"

namespace client {

class IUIController;

/// Tells for a moment what a game has brought to a player, when its last cards lie on the table.
class PlayerFrameRevenueComponent : public Component {
 public:
  /// Its coins have come to the player.
  Event<> Landed;

  /// None while the player is still in the game.
  void SetRevenue(std::optional<int> revenue, std::optional<int> place);

 private:
  Task<> Show(int revenue, bool hasWon, CancellationToken cancelled);

  Inject<IUIController> _uiController;
  Child<Animator> _animator{"animator"};
  Child<Node> _container{"container"};
  Child<Particles> _coins{"coins"};
  Child<States> _gameOverPlayerState{"gameOverPlayerState"};
  Child<CurrencyContainer> _currency{"currency"};
  std::optional<int> _revenue;
  std::optional<int> _place;
  CancellationSource _waiting;
  Motion _hiding;
};

}  // namespace client
