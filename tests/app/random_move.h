/*
 * Starts one random move for the player at the current table, so that tests can play either game
 * without a script. MakeRandomMove takes the update that the table presents, lets the finder for
 * that game list the possible moves, and starts one without waiting for its result. Each move is a
 * deferred call that refers to the room's actions, so it must not outlive the room.
 */
#pragma once

#include "data/quarn_rules.h"
#include "engine/core/random.h"
#include "room/domino_game_actions.h"
#include "room/quarn_game_actions.h"
#include "room/room_data_model.h"

namespace client {

using Moves = std::vector<std::function<Task<bool>()>>;

/// Returns the moves that the player could try now in the card game. The server may reject some of them.
inline Moves FindQuarnMoves(const data::QuarnRoomUpdate& update, std::int64_t playerId, QuarnBaseGameActions& actions) {
  using enum data::QuarnRoomPlayerGameplayState;
  const data::QuarnRoomPlayerGameData* player = update.GetPlayerGameDataById(playerId);
  Moves moves;
  // Without a known hand or table there is nothing to choose from, and the empty list makes the
  // caller do nothing.
  if (!player || !player->Cards || !update.GameData) {
    return moves;
  }
  const data::QuarnRoomGameData& table = *update.GameData;
  std::vector<data::Card> tableCards = table.GetTableCards();
  for (int code : *player->Cards) {
    data::Card card = data::AsCard(code);
    for (const data::TableSlot& slot : table.Table) {
      // One card may yield several moves, one for each open slot that it beats. The trump card is
      // read only for a defender with an open slot, and must be set by then.
      if (player->State == Defender && !slot.Up &&
          CanBeat(card, slot.DownCard(), data::AsCard(table.TrumpCard.value()).Suit)) {
        moves.push_back([&actions, down = slot.Down, code] { return actions.Defend(down, code); });
      }
    }
    // An empty table accepts any card. Later cards must match a value on the table: with a 7 and a
    // 9 there, a 9 qualifies and an 8 does not.
    if (player->State == Attacker && tableCards.empty()) {
      moves.push_back([&actions, code] { return actions.Attack(code); });
    } else if (player->State == Attacker &&
               std::ranges::find(tableCards, card.Value, &data::Card::Value) != tableCards.end()) {
      moves.push_back([&actions, code] { return actions.ThrowIn(code); });
    }
  }
  if (player->State == Defender && !table.IsBeaten()) {
    moves.push_back([&actions] { return actions.TakeCards(); });
  } else if (player->State == Attacker && !tableCards.empty()) {
    moves.push_back([&actions] { return actions.Pass(); });
  }
  return moves;
}

/// Like FindQuarnMoves, but for Domino.
inline Moves FindDominoMoves(const data::RoomUpdateDataOf<data::DominoGame>& update, std::int64_t playerId,
                             DominoBaseGameActions& actions) {
  using enum data::DominoRoomPlayerGameplayState;
  const data::DominoRoomPlayerGameData* player = update.GetPlayerGameDataById(playerId);
  Moves moves;
  if (!player || !player->Hand || !update.GameData) {
    return moves;
  }
  const data::DominoRoomGameData& table = *update.GameData;
  for (const data::DominoTileSchema& tile : *player->Hand) {
    if (player->State == Leader) {
      moves.push_back([&actions, tile] { return actions.Lead(tile); });
    }
    // Whether the tile fits is left to the server, so 5 tiles and 3 table entries give 15 moves.
    for (int i = 0; player->State == Attacker && i < std::ssize(table.Table); ++i) {
      moves.push_back([&actions, tile, i] { return actions.Attack(tile, i); });
    }
  }
  for (int i = 0; player->State == BoneyardDrawer && i < std::ssize(table.Boneyard); ++i) {
    moves.push_back([&actions, i] { return actions.DrawBoneyard(i); });
  }
  return moves;
}

inline void MakeRandomMove(Scope& room, Random& random) {
  Moves moves;
  const std::int64_t playerId = room.Get<RoomDataModel>().SelfPlayerId().value_or(0);
  // Only rooms of the card game have these actions, so their absence means Domino.
  if (auto* actions = room.Find<QuarnBaseGameActions>()) {
    if (const auto& update = room.Get<PresentedRoomDataModelOf<data::QuarnGame>>().RoomUpdateData()) {
      moves = FindQuarnMoves(*update, playerId, *actions);
    }
  } else if (const auto& update = room.Get<PresentedRoomDataModelOf<data::DominoGame>>().RoomUpdateData()) {
    moves = FindDominoMoves(*update, playerId, room.Get<DominoBaseGameActions>());
  }
  if (!moves.empty()) {
    Start(moves[static_cast<std::size_t>(random.Integer(0, static_cast<int>(moves.size())))]());
  }
}

}  // namespace client
