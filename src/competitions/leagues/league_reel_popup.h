#pragma once

#include "competitions/reel_popup.h"
#include "data/leagues.h"
#include "players/badge/league_component.h"

namespace client {

class LeagueReelPopupModel;

/// Shows the league points that the player has just received for a game or an offer, and how their place in the league
/// has changed. If the points promote the player to a higher league, also shows the new league.
class LeagueReelPopup : public ReelPopup {
 public:
  void Initialize(const data::NewLeagueScoreMessage& message);

  void OnDestroy() override;

 private:
  Task<> AnimateReel() override;
  std::string FormatPlace(std::int64_t place) const override;
  Task<> ShowBreakthrough();
  void SetRolling(bool isRolling);

  Inject<LeagueReelPopupModel> _model;
  Child<Node> _leagueContainer{"league"};
  Child<Text> _points{"points"};
  Child<Animator> _pointsAnimator{"pointsAnimator"};
  Child<LeagueComponent> _oldLeague{"oldLeague"};
  Child<LeagueComponent> _newLeague{"newLeague"};
  data::NewLeagueScoreMessage _message;
  bool _isRolling = false;
};

}  // namespace client
