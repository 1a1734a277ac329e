#pragma once

#include <map>

#include "data/player.h"
#include "player_table_cell.h"
#include "search_field_container.h"

namespace client {

class AppRuntimeConfig;

/// A player in the search results. A tap opens the chat with a friend, or the profile of anyone else.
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
