#pragma once

#include <map>

#include "data/player.h"
#include "player_table_cell.h"
#include "search_field_container.h"

namespace client {

class AppRuntimeConfig;

/// A player in the search results. Tapping a friend opens the chat with them. Tapping anyone else opens their profile.
class PlayerFromSearchTableCell : public PlayerTableCell {
 public:
  void SetData(const data::PlayerPublic& player, bool isFriend) override;

 private:
  Inject<AppRuntimeConfig> _config;
  Child<Node> _tournamentTrophyIcon{"trophy"};
  Child<Node> _leagueIcon{"league"};
  Child<Node> _addFriendIcon{"addFriend"};
};

}  // namespace client
