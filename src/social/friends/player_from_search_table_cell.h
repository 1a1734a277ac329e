#pragma once

#include <map>

#include "data/player.h"
#include "player_table_cell.h"
#include "search_field_container.h"

namespace client {

class AppRuntimeConfig;

/// Somebody who has been found. A friend is talked to at a tap; of others one sees the profile.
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
