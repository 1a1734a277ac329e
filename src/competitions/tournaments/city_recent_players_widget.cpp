#include "city_recent_players_widget.h"

#include "tournaments_service.h"

namespace client {

Task<> CityRecentPlayersWidget::Initialize(std::string cityId) {
  _cityId = cityId;
  _loader->SetActive(true);
  _players->SetActive(false);
  auto result = co_await _tournaments->GetCityRecentPlayers(cityId, static_cast<int>(_avatars.size()), Lifetime());
  if (!result.Success) {
    LogWarning("Failed to get city recent players for city: {0}", cityId);
    co_return;
  }
  if (cityId != _cityId) {
    co_return;  // the player has opened another city in the meantime
  }
  _loader->SetActive(false);
  _players->SetActive(!result.Item.Players.empty());
  Show(result.Item.Players);
}

/// Centres the avatars: the last player is in the middle, the others are in pairs around them.
void CityRecentPlayersWidget::Show(const std::vector<data::TournamentCityRecentPlayer>& players) {
  std::size_t middle = _avatars.size() / 2;
  std::size_t pairs = players.empty() ? 0 : std::min((players.size() - 1) / 2, middle);
  auto next = players.begin();
  auto show = [&](std::size_t index, bool isShown) {
    _avatars[index]->SetActive(isShown);
    if (isShown) {
      _avatars[index]->SetOwner(next->PlayerId);
      _avatars[index]->SetAvatar(next->AvatarUrl, "");
      ++next;
    }
  };
  for (std::size_t i = 0; i < middle; ++i) {
    show(i, i >= middle - pairs);
    show(_avatars.size() - 1 - i, i >= middle - pairs);
  }
  if (!players.empty()) {
    next = std::prev(players.end());
    show(middle, true);
  }
}

}  // namespace client
