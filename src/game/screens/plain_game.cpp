#include "plain_game.h"

#include <fmt/format.h>

#include "data/quarn_rules.h"
#include "game/room/domino_game_actions.h"
#include "game/room/quarn_game_actions.h"

namespace client {

std::string PlainQuarnGame::Describe() const {
  const RoomUpdate<data::QuarnGame>& update = _presentedRoom->RoomUpdateData();
  std::string text;
  for (const data::QuarnPlayer* player : update->GetSpecificPlayers()) {
    text += fmt::format("{}: {}\n", player->Name, player->GameData ? player->GameData->CardsCount : 0);
  }
  if (update->GameData) {
    text += fmt::format("{} {}\n", ToText(data::AsCard(update->GameData->TrumpCard.value_or(0))),
                        update->GameData->DeckCount);
    for (const data::TableSlot& slot : update->GameData->Table) {
      text += ToText(slot.DownCard()) + (slot.Up ? "/" + ToText(*slot.UpCard()) : "") + "  ";
    }
  }
  return text;
}

std::vector<PlainGame::Move> PlainQuarnGame::FindMoves() const {
  using enum data::QuarnRoomPlayerGameplayState;
  const data::QuarnRoomUpdate& update = *_presentedRoom->RoomUpdateData();
  const data::QuarnRoomPlayerGameData* player = update.GetPlayerGameDataById(_room->SelfPlayerId().value_or(0));
  std::vector<Move> moves;
  if (!player || !player->Cards || !update.GameData) {
    return moves;
  }
  if (player->State == Defender && !update.GameData->IsBeaten()) {
    AddDefences(moves, *player->Cards);
    moves.push_back({"↑", [this] { return _actions->TakeCards(); }});
  } else if (player->State == Attacker) {
    AddAttacks(moves, *player->Cards);
    if (update.GameData->HasAnyAttackCard()) {
      moves.push_back({"✓", [this] { return _actions->Pass(); }});
    }
  }
  return moves;
}

void PlainQuarnGame::AddDefences(std::vector<Move>& moves, const std::vector<int>& hand) const {
  const data::QuarnRoomUpdate& update = *_presentedRoom->RoomUpdateData();
  data::CardSuit trump = data::AsCard(update.GameData->TrumpCard.value_or(0)).Suit;
  for (const data::TableSlot& slot : update.GameData->Table) {
    for (int card : hand) {
      if (!slot.Up && CanBeat(data::AsCard(card), slot.DownCard(), trump)) {
        moves.push_back({ToText(data::AsCard(card)) + " ↓ " + ToText(slot.DownCard()),
                         [this, down = slot.Down, card] { return _actions->Defend(down, card); }});
      }
    }
  }
  if (_room->GameSettings()->Mode == data::QuarnGameMode::Transferring && CanDefenderTransfer(update)) {
    for (data::Card card : GetAvailableCardsForTransfer(update, _room->SelfPlayerId().value_or(0))) {
      moves.push_back({ToText(card) + " →", [this, card] { return _actions->Transfer(AsInt(card)); }});
    }
  }
}

void PlainQuarnGame::AddAttacks(std::vector<Move>& moves, const std::vector<int>& hand) const {
  std::vector<data::Card> cards = _presentedRoom->RoomUpdateData()->GameData->GetTableCards();
  for (int code : hand) {
    data::Card card = data::AsCard(code);
    if (cards.empty()) {
      moves.push_back({ToText(card), [this, code] { return _actions->Attack(code); }});
    } else if (std::ranges::find(cards, card.Value, &data::Card::Value) != cards.end()) {
      moves.push_back({"+ " + ToText(card), [this, code] { return _actions->ThrowIn(code); }});
    }
  }
}

std::string PlainDominoGame::Describe() const {
  const RoomUpdate<data::DominoGame>& update = _presentedRoom->RoomUpdateData();
  std::string text;
  for (const auto* player : update->GetSpecificPlayers()) {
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
  if (!player || !player->Hand || !update->GameData) {
    return moves;
  }
  const data::DominoRoomGameData& table = *update->GameData;
  for (const data::DominoTileSchema& tile : *player->Hand) {
    if (player->State == Leader && tile.CanBeLeadTile.value_or(false)) {
      moves.push_back({tile.ToText(), [this, tile] { return _actions->Lead(tile); }});
    }
    for (int i = 0; player->State == Attacker && i < static_cast<int>(table.Table.size()); ++i) {
      if (const data::DominoTileSchema& other = table.Table[i].Tile; Fits(tile, other)) {
        moves.push_back(
            {tile.ToText() + " → " + other.ToText(), [this, tile, i] { return _actions->Attack(tile, i); }});
      }
    }
  }
  for (int i = 0; player->State == BoneyardDrawer && i < static_cast<int>(table.Boneyard.size()); ++i) {
    if (!table.Boneyard[i].IsEmpty) {
      moves.push_back({fmt::format("↑ {}", i + 1), [this, i] { return _actions->DrawBoneyard(i); }});
    }
  }
  return moves;
}

}  // namespace client
