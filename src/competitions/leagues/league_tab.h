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

/// The lobby tab for leagues. Shows the leaderboard of the player's own league, and the rewards in the other leagues.
class LeagueTab : public LobbyTab, public WheelHandler {
 public:
  LeagueTab();

  void OnEnable() override;

  // These let the player scroll the leaderboard by dragging, or with the mouse wheel, anywhere on the tab.
  bool OnWheel(float steps) override { return _leaderboard->OnWheel(steps); }
  bool OnDragBegin(const Pointer& pointer) override {
    _leaderboard->Stop();  // the list has not received the press, which would have stopped it
    return _leaderboard->OnDragBegin(pointer);
  }
  void OnDrag(const Pointer& pointer) override { _leaderboard->OnDrag(pointer); }
  void OnDragEnd(const Pointer& pointer) override { _leaderboard->OnDragEnd(pointer); }

 private:
  using Item = std::variant<LeaderboardRow, LeagueZone, data::SubgroupClientConfig>;

  void UpdateScrollData();
  Task<> RefreshAfterRandomDelay();
  void OnLeagueSelected(const data::LeagueClientConfig* league);
  static bool HasLeaderboard(const LeaguesService::Party& party);
  void ShowParty(bool scrollToSelf);
  void ShowItems(std::vector<Item> items);
  template <class Row, class Data>
  Row& ShowRow(const Data& data);
  void UpdateFloatingElements();

  Inject<AnalService> _analytics;
  Inject<LeaguesService> _leagues;
  Inject<PlayerProfileService> _profile;
  Child<LeaguesSlider> _slider{"slider"};
  Child<List> _leaderboard{"leaderboard"};
  Child<LeagueBreakthroughTile> _breakthrough{"breakthrough"};
  Child<LeagueBreakthroughTile> _floatingBreakthrough{"breakthroughFloat"};  // visible when `_breakthrough` is not
  Child<Button> _scrollToTopButton{"goUp"};
  Child<Node> _loader{"loader"};
  Child<Node> _noLeaderboard{"noLeaderboard"};
  Setting<float> _scrollPositionForGoUpButton{"scrollPositionForGoUpButton"};
  Setting<float> _scrollPositionForBreakthroughTile{"scrollPositionForBreakthroughTile"};
  LeaguesService::Party _shownParty;
  bool _isOwnLeagueShown = true;
  float _selfScrollPosition = 0;  // where ShowParty has scrolled to
};

}  // namespace client
