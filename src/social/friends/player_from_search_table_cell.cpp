/*
 * Chooses the icons of a search result: the league and, except in Domino, the trophy for friends,
 * and the add icon for others.
 */
#include "player_from_search_table_cell.h"

#include "runtime/app_runtime_config.h"

namespace client {

void PlayerFromSearchTableCell::SetData(const data::PlayerPublic& player, bool isFriend) {
  bool hasTrophies = _config->Environment().Game != Game::Domino;
  _tournamentTrophyIcon->SetActive(isFriend && hasTrophies);
  _leagueIcon->SetActive(isFriend);
  _addFriendIcon->SetActive(!isFriend);
  PlayerTableCell::SetData(player, isFriend);
}

}  // namespace client
