/*
 * Loads the recent players of a city and arranges their avatars around the middle one. Initialize
 * shows a loader, retries the request until it succeeds and then passes the players to Show. The
 * number of avatars in the layout decides both how many players are requested and where the middle
 * is.
 */
#include "city_recent_players_widget.h"

#include "tournaments_service.h"
#include "util/task_helper.h"

namespace client {

Task<> CityRecentPlayersWidget::Initialize(std::string cityId) {
  _loader->SetActive(true);
  _players->SetActive(false);
  // Ends the request of an earlier call, so that a late answer for another city can't replace this
  // one.
  _request.CancelPending();
  auto result = co_await RetryUntilSuccess(
      *this, [=, this] { return _tournaments->GetCityRecentPlayers(cityId, static_cast<int>(_avatars.size())); },
      _request.Token(),
      [cityId](const auto&) { LogWarning("Failed to get city recent players for city: {0}", cityId); });
  _loader->SetActive(false);
  _players->SetActive(!result.Item.Players.empty());
  Show(result.Item.Players);
}

/// Shows the players symmetrically: in pairs from the outside in, and the last one in the middle. If their number is
/// even, leaves one out.
void CityRecentPlayersWidget::Show(const std::vector<data::TournamentCityRecentPlayer>& players) {
  // For an empty list, size() - 1 below would wrap around to a huge number. Initialize has already
  // hidden the avatars' parent.
  if (players.empty()) {
    return;
  }
  std::size_t middle = _avatars.size() / 2;
  // With 7 avatars and 4 players, the middle is 3 and each side gets one player: avatars 2 and 4
  // show players 0 and 1, avatar 3 shows player 3, and player 2 is left out.
  std::size_t playersPerSide = std::min((players.size() - 1) / 2, middle);
  std::size_t leftmost = middle - playersPerSide;
  std::size_t rightmost = middle + playersPerSide;
  for (std::size_t i = 0; i < _avatars.size(); ++i) {
    bool isUsed = i >= leftmost && i <= rightmost;
    _avatars[i]->SetActive(isUsed);
  }
  for (std::size_t i = 0; i < playersPerSide; ++i) {
    ShowPlayer(*_avatars[leftmost + i], players[2 * i]);
    ShowPlayer(*_avatars[rightmost - i], players[2 * i + 1]);
  }
  const data::TournamentCityRecentPlayer& centralPlayer = players.back();
  ShowPlayer(*_avatars[middle], centralPlayer);
}

void CityRecentPlayersWidget::ShowPlayer(AvatarComponent& avatar, const data::TournamentCityRecentPlayer& player) {
  avatar.SetOwner(player.PlayerId);
  avatar.SetAvatar(player.AvatarUrl, "");
}

}  // namespace client
