#include "quarn_replay.h"

#include <ranges>
#include <stdexcept>

namespace client {

namespace {

using ReplayedUpdate = data::LobbyRoom<data::QuarnGame>::Update;
using ReplayedPlayer = data::LobbyRoom<data::QuarnGame>::Player;

/// Whether the stock was written from its bottom to its top.
bool BeginsAtBottom(const data::QuarnGameReplayData& replay) {
  const std::vector<int>& first = replay.RoomUpdates.front().Deck;
  for (const data::GameReplayStep& step : replay.RoomUpdates) {
    if (step.Deck.size() < first.size() && !step.Deck.empty()) {
      return step.Deck.back() != first.back();
    }
  }
  return false;
}

/// The order in which the cards were dealt: those in the hands first, then the stock from its top. One that is in both
/// has left the stock.
std::map<int, int> FindOrdinals(const data::QuarnGameReplayData& replay) {
  const data::GameReplayStep& first = replay.RoomUpdates.front();
  std::map<int, int> ordinals;
  int next = 0;
  auto add = [&](int card) { ordinals.try_emplace(card, next++); };
  for (const data::GameReplayPlayer& player : first.Players) {
    std::ranges::for_each(player.Cards, add);
  }
  if (BeginsAtBottom(replay)) {
    std::ranges::for_each(first.Deck | std::views::reverse, add);
  } else {
    std::ranges::for_each(first.Deck, add);
  }
  return ordinals;
}

struct Ordinals {
  const std::map<int, int>& all;

  int Of(int card) const { return card == 0 ? 0 : all.at(card); }

  std::vector<int> Of(const std::vector<int>& cards) const {
    std::vector<int> ordinals;
    std::ranges::transform(cards, std::back_inserter(ordinals), [this](int card) { return Of(card); });
    return ordinals;
  }
};

data::QuarnRoomGameData MakeTable(const data::QuarnGameReplayData& replay, const data::GameReplayStep& step,
                                  const Ordinals& ordinals) {
  data::QuarnRoomGameData table{.State = data::QuarnRoomGameplayState::AllAttacks,
                                .TrumpCard = replay.TrumpCard(),
                                .DeckCount = static_cast<int>(step.Deck.size()),
                                .Deck = step.Deck,
                                .ReleaseCount = static_cast<int>(step.Release.size()),
                                .Release = step.Release,
                                .ReleaseOrdinals = ordinals.Of(step.Release),
                                .Table = step.Table};
  for (data::TableSlot& slot : table.Table) {
    slot.DownOrdinal = ordinals.Of(slot.Down);
    slot.UpOrdinal = slot.Up ? ordinals.Of(*slot.Up) : 0;
  }
  return table;
}

ReplayedPlayer MakePlayer(const data::GameReplayPlayer& player, int seat, const Ordinals& ordinals) {
  ReplayedPlayer made;
  made.Id = player.Id;
  made.Name = player.Name;
  made.IsConnected = true;
  made.SeatIndex = seat;
  made.Place = player.Place;
  made.State = data::LobbyRoomPlayerState::Gameplay;
  made.GameData = {.CardsCount = static_cast<int>(player.Cards.size()),
                   .Cards = player.Cards,
                   .CardsOrdinals = ordinals.Of(player.Cards),
                   .State = player.Role};
  return made;
}

}  // namespace

data::QuarnGameReplayData ReadReplay(std::string_view text) {
  auto replay = json::FromText<data::QuarnGameReplayData>(text, json::Plain);
  if (!replay) {
    throw std::runtime_error(replay.error);
  }
  if (replay->RoomUpdates.empty() || replay->RoomUpdates.front().Players.empty()) {
    throw std::runtime_error("Nobody has played in it");
  }
  if (static_cast<int>(replay->RoomUpdates.front().Players.size()) > replay->GameSettings.Seats) {
    throw std::runtime_error("There are more players than seats");
  }
  replay->Ordinals = FindOrdinals(*replay);
  return std::move(*replay);
}

ReplayedUpdate MakeReplayUpdate(const data::QuarnGameReplayData& replay, std::size_t step, const std::string& gameId,
                                int number) {
  const data::GameReplayStep& now = replay.RoomUpdates.at(step);
  const Ordinals ordinals{replay.Ordinals};
  ReplayedUpdate update;
  update.Id = update.GameId = gameId;
  update.ServerTimestamp = now.ActionTimestamp;
  update.SequentialNumber = number;
  update.RoomState = data::LobbyRoomState::Gameplay;
  update.GameData = MakeTable(replay, now, ordinals);
  for (int seat = 0; const data::GameReplayPlayer& player : now.Players) {
    update.Players.push_back(MakePlayer(player, seat++, ordinals));
  }
  return update;
}

}  // namespace client
