#pragma once

#include <variant>

#include "engine/ui/list.h"
#include "league_breakthrough_tile.h"
#include "league_move_scroll_element.h"
#include "league_player_tile.h"
#include "leagues_service.h"
#include "leagues_slider.h"
#include "ui/framework/lobby_tab.h"

namespace client {

class AnalService;

/// The party of the player, from the first place to the last, and what waits in the other leagues.
class LeagueTab : public LobbyTab, public Turned {
 public:
  LeagueTab();

  void OnEnable() override;

  // What lies over the places, or above them, moves them, too.
  bool Turn(float steps) override { return _leaderboard->Turn(steps); }
  bool OnDragBegin(const Pointer& pointer) override {
    _leaderboard->Stop();
    return _leaderboard->OnDragBegin(pointer);
  }
  void OnDrag(const Pointer& pointer) override { _leaderboard->OnDrag(pointer); }
  void OnDragEnd(const Pointer& pointer) override { _leaderboard->OnDragEnd(pointer); }

 private:
  using Item = std::variant<LeaderBoardPlayer, LeagueZone, data::SubgroupClientConfig>;

  void UpdateScrollData();
  Task<> RefreshSoon();
  void OnLeagueSelected(const data::LeagueClientConfig* league);
  static bool HasLeaderboard(const LeaguesService::Party& party);
  void ShowParty(bool goesToSelf);
  void ShowItems(std::vector<Item> items);
  void ShowBreakthrough();

  Inject<AnalService> _analService;
  Inject<LeaguesService> _leagues;
  Inject<PlayerProfileService> _profile;
  Child<LeaguesSlider> _slider{"slider"};
  Child<List> _leaderboard{"leaderboard"};
  Child<LeagueBreakthroughTile> _breakthrough{"breakthrough"};
  Child<LeagueBreakthroughTile> _breakthroughFloat{"breakthroughFloat"};  // while the other one is out of sight
  Child<Button> _goUp{"goUp"};
  Child<Node> _loader{"loader"};
  Child<Node> _noLeaderboard{"noLeaderboard"};
  Setting<float> _scrollPositionForGoUpButton{"scrollPositionForGoUpButton"};
  Setting<float> _scrollPositionForBreakthroughTile{"scrollPositionForBreakthroughTile"};
  LeaguesService::Party _usedParty;  // which the list shows
  bool _isBreakthroughShown = true;
  float _scrolledToSelf = 0;  // where the list stays unless somebody scrolls it
};

}  // namespace client
