/*
 * Turns the domino game that the table is presenting into text and a list of possible moves. Both
 * methods read the presented update, so the words match what the player sees, and that update must
 * exist before either is called. Each move carries a function that sends it through the game
 * actions when called.
 */
#include "plain_game.h"

#include <fmt/format.h>

#include "game/room/domino_game_actions.h"

namespace client {

std::string PlainDominoGame::Describe() const {
  const RoomUpdate<data::DominoGame>& update = _presentedRoom->RoomUpdateData();
  std::string text;
  for (const auto* player : update->GetSpecificPlayers()) {
    // A player without game data is listed with 0 tiles.
    text += fmt::format("{}: {}\n", player->Name, player->GameData ? player->GameData->HandSize : 0);
  }
  if (update->GameData) {
    for (const data::DominoTeamSchema& team : update->GameData->Teams) {
      text += fmt::format("{}  ", team.Score);
    }
    text += "\n";
    for (const data::DominoTableTileSchema& tile : update->GameData->Table) {
      text += tile.Tile.ToText() + "  ";
    }
  }
  return text;
}

namespace {

// True if any two ends match: 2-5 fits 5-6 through the 5. It doesn't check whether that end is
// still free on the table.
bool Fits(const data::DominoTileSchema& tile, const data::DominoTileSchema& other) {
  return tile.FirstEnd == other.FirstEnd || tile.FirstEnd == other.SecondEnd || tile.SecondEnd == other.FirstEnd ||
         tile.SecondEnd == other.SecondEnd;
}

}  // namespace

std::vector<PlainGame::Move> PlainDominoGame::FindMoves() const {
  using enum data::DominoRoomPlayerGameplayState;
  const RoomUpdate<data::DominoGame>& update = _presentedRoom->RoomUpdateData();
  const data::DominoRoomPlayerGameData* player = update->GetPlayerGameDataById(_room->SelfPlayerId().value_or(0));
  std::vector<Move> moves;
  // Spectators and players without a visible hand get no moves.
  if (!player || !player->Hand || !update->GameData) {
    return moves;
  }
  const data::DominoRoomGameData& table = *update->GameData;
  for (const data::DominoTileSchema& tile : *player->Hand) {
    if (player->State == Leader && tile.CanBeLeadTile.value_or(false)) {
      moves.push_back({tile.ToText(), [this, tile] { return _actions->Lead(tile); }});
    }
    // The state is part of the loop condition, so only an attacker gets these moves. A tile that
    // fits two table tiles gives two moves.
    for (int i = 0; player->State == Attacker && i < static_cast<int>(table.Table.size()); ++i) {
      if (const data::DominoTileSchema& other = table.Table[i].Tile; Fits(tile, other)) {
        // The tile and index are copied because the move may be made after this loop has ended.
        // The index refers to the table as it is now, so moves should be found again after an
        // update.
        moves.push_back(
            {tile.ToText() + " → " + other.ToText(), [this, tile, i] { return _actions->Attack(tile, i); }});
      }
    }
  }
  for (int i = 0; player->State == BoneyardDrawer && i < static_cast<int>(table.Boneyard.size()); ++i) {
    if (!table.Boneyard[i].IsEmpty) {
      // The label counts from 1 but the action from 0: index 3 reads "↑ 4". Empty places are
      // skipped without renumbering the rest.
      moves.push_back({fmt::format("↑ {}", i + 1), [this, i] { return _actions->DrawBoneyard(i); }});
    }
  }
  return moves;
}

}  // namespace client
