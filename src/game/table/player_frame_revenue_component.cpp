#include "player_frame_revenue_component.h"

#include "game_table.h"
#include "runtime/iui_controller.h"

namespace client {

void PlayerFrameRevenueComponent::SetRevenue(std::optional<int> revenue, std::optional<int> place) {
  if (_revenue == revenue || _place == place) {
    return;
  }
  _revenue = revenue;
  _place = place;
  std::exchange(_showCancellation, {}).Cancel();
  if (revenue && place) {
    Start(Show(*revenue, *place == 1, _showCancellation));
  }
}

Task<> PlayerFrameRevenueComponent::Show(int revenue, bool hasWon, CancellationToken token) {
  constexpr float DisplaySeconds = 2;
  _hideDelay.Kill();
  _container->SetActive(false);
  const GameTable* table = nullptr;
  do {
    co_await NextFrame();
    table = _uiController->GetScreen<GameTable>();
  } while (table && table->AreCardsInFlight());
  if (token.IsCancelled()) {
    co_return;
  }
  const char* stateName = hasWon ? "Winner" : "Common";
  _container->SetActive(true);
  _gameOverPlayerState->ApplyItems(stateName);
  _currency->SetCurrency({data::Currency::Chips, revenue}, true);
  _animator->Fire(stateName);
  if (hasWon && revenue > 0) {  // in a draw, first place wins nothing
    _coins->Play();
  }
  _hideDelay = Play().Wait(DisplaySeconds).Then([this] { _container->SetActive(false); });
  constexpr double SecondsToLand = 0.6;
  co_await Delay(SecondsToLand);
  CoinsLanded.Raise();
}

}  // namespace client
