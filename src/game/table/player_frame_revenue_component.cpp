#include "player_frame_revenue_component.h"

#include "game_table.h"
#include "runtime/iui_controller.h"

namespace client {

void PlayerFrameRevenueComponent::SetRevenue(std::optional<int> revenue, std::optional<int> place) {
  // The server sets both when a game ends, and clears both afterwards. Any other change is not a new result.
  bool haveBothChanged = revenue != _revenue && place != _place;
  if (!haveBothChanged) {
    return;
  }
  _revenue = revenue;
  _place = place;
  _showCancellation.CancelPending();
  if (revenue && place) {
    bool hasWon = *place == 1;
    Start(Show(*revenue, hasWon, _showCancellation.Token()));
  }
}

Task<> PlayerFrameRevenueComponent::Show(int revenue, bool hasWon, CancellationToken token) {
  constexpr float DisplaySeconds = 2;
  _hideDelay.Kill();
  _container->SetActive(false);
  do {
    co_await NextFrame();  // the last card starts to fly only after all views have received the update
  } while (AreCardsInFlight());
  if (token.IsCancelled()) {
    co_return;
  }
  const char* stateName = hasWon ? "Winner" : "Loser";
  _container->SetActive(true);
  _gameOverPlayerState->ApplyItems(stateName);
  _currency->SetCurrency({data::Currency::Chips, revenue});
  _animator->Fire(stateName);
  if (hasWon && revenue > 0) {  // in a draw, even the player in first place wins nothing
    _coins->Play();
  }
  _hideDelay = Play().Wait(DisplaySeconds).Then([this] { _container->SetActive(false); });
  constexpr double CoinFlightSeconds = 0.6;
  co_await Delay(CoinFlightSeconds);
  RevenueShown.Raise();
}

bool PlayerFrameRevenueComponent::AreCardsInFlight() const {
  const GameTable* table = _uiController->GetScreen<GameTable>();
  return table && table->AreCardsInFlight();
}

}  // namespace client
