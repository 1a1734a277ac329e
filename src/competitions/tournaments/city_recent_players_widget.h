/*
 * Declares a widget that loads and shows a city's recent players, and cancels its pending request
 * when it is disabled or initialized again.
 */
#pragma once

#include "data/tournaments.h"
#include "players/badge/avatar_component.h"
#include "util/cancellation_scope.h"

namespace client {

class TournamentsService;

/// Shows the avatars of players who have recently played in a city.
class CityRecentPlayersWidget : public Component {
 public:
  // Takes the id by value, because the coroutine still needs it after the caller's string may be
  // gone.
  Task<> Initialize(std::string cityId);
  void OnDisable() override { _request.CancelPending(); }

 private:
  void Show(const std::vector<data::TournamentCityRecentPlayer>& players);
  static void ShowPlayer(AvatarComponent& avatar, const data::TournamentCityRecentPlayer& player);

  Inject<TournamentsService> _tournaments;
  Child<Node> _players{"players"};
  Children<AvatarComponent> _avatars{"avatars"};
  Child<Node> _loader{"loader"};
  CancellationScope _request;
};

}  // namespace client
