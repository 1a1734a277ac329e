#include "player_from_search_table_cell.h"

#include "runtime/app_runtime_config.h"

namespace client {

void PlayerFromSearchTableCell::SetData(const data::PlayerPublic& player, bool isFriend) {
  _tournamentTrophyIcon->SetActive(isFriend && _config->Environment().Game != Game::Domino);
  _leagueIcon->SetActive(isFriend);
  _addFriendIcon->SetActive(!isFriend);
  PlayerTableCell::SetData(player, isFriend);
}

}  // namespace client
