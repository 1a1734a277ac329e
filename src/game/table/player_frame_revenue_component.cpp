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
  std::exchange(_waiting, {}).Cancel();
  if (revenue && place) {
    Start(Show(*revenue, *place == 1, _waiting));
  }
}

Task<> PlayerFrameRevenueComponent::Show(int revenue, bool hasWon, CancellationToken cancelled) {
  constexpr float SecondsToRead = 2;
  _hiding.Kill();
  _container->SetActive(false);
  const GameTable* table = nullptr;
  do {
    co_await NextFrame();
    table = _uiController->GetScreen<GameTable>();
  } while (table && table->AreCardsComing());
  if (cancelled.IsCancelled()) {
    co_return;
  }
  const char* look = hasWon ? "Winner" : "Common";
  _container->SetActive(true);
  _gameOverPlayerState->ApplyItems(look);
  _currency->SetCurrency({data::Currency::Chips, revenue}, true);
  _animator->Pull(look);
  if (hasWon && revenue > 0) {  // the first places of a draw bring nothing
    _coins->Play();
  }
  _hiding = Play().Wait(SecondsToRead).Then([this] { _container->SetActive(false); });
  constexpr double SecondsToLand = 0.6;
  co_await Delay(SecondsToLand);
  Landed.Raise();
}

}  // namespace client
