#include "player_frame_revenue_component.h"

namespace client {

void PlayerFrameRevenueComponent::SetRevenue(std::optional<int> revenue, std::optional<int> place) {
  if (_revenue == revenue || _place == place) {
    return;
  }
  _revenue = revenue;
  _place = place;
  if (revenue && place) {
    core::Start(Show(*revenue, *place == 1));
  }
}

Task<> PlayerFrameRevenueComponent::Show(int revenue, bool hasWon) {
  constexpr double secondsToRead = 2;
  const char* look = hasWon ? "Winner" : "Common";
  _container->SetActive(true);
  _gameOverPlayerState->ApplyItems(look);
  _currency->SetCurrency({data::Currency::Chips, revenue}, true);
  _animator->Pull(look);
  co_await Delay(secondsToRead);
  _container->SetActive(false);
}

}  // namespace client
