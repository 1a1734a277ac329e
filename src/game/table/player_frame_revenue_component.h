#pragma once

#include "engine/scene/animator.h"
#include "engine/scene/particles.h"
#include "ui/states/states.h"
#include "ui/widgets/currency_widgets.h"
#include "util/cancellation_scope.h"

namespace client {

class IUIController;

/// Briefly shows how much a player won or lost, once the last cards have landed on the table.
class PlayerFrameRevenueComponent : public Component {
 public:
  /// Raised when the amount is visible and any coins have reached the player.
  Event<> RevenueShown;

  /// Pass empty values while the player is still in the game.
  void SetRevenue(std::optional<int> revenue, std::optional<int> place);

 private:
  Task<> Show(int revenue, bool hasWon, CancellationToken token);
  bool AreCardsInFlight() const;

  Inject<IUIController> _uiController;
  Child<Animator> _animator{"animator"};
  Child<Node> _container{"container"};
  Child<Particles> _coins{"coins"};
  Child<States> _gameOverPlayerState{"gameOverPlayerState"};
  Child<CurrencyContainer> _currency{"currency"};
  std::optional<int> _revenue;
  std::optional<int> _place;
  CancellationScope _showCancellation;
  Motion _hideDelay;
};

}  // namespace client
