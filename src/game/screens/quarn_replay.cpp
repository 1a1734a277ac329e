#include "quarn_replay.h"

#include <ranges>
#include <stdexcept>

namespace client {

namespace {

using ReplayedUpdate = data::LobbyRoom<data::QuarnGame>::Update;
using ReplayedPlayer = data::LobbyRoom<data::QuarnGame>::Player;

/// True if the top card of the deck is the last in the replay's list, not the first. The local service puts it first,
/// but other servers may not.
bool IsTopCardLast(const data::QuarnGameReplayData& replay) {
  const std::vector<int>& firstDeck = replay.RoomUpdates.front().Deck;
  for (const data::GameReplayStep& step : replay.RoomUpdates) {
    bool hasCardBeenDrawn = step.Deck.size() < firstDeck.size();
    if (hasCardBeenDrawn && !step.Deck.empty()) {
      bool isDrawnFromBack = step.Deck.back() != firstDeck.back();
      return isDrawnFromBack;
    }
  }
  return false;
}

/// Maps each card to its position in the dealing order: first the hands, then the deck from top to bottom. A card
/// listed in both has already left the deck.
std::map<int, int> FindOrdinals(const data::QuarnGameReplayData& replay) {
  const data::GameReplayStep& firstStep = replay.RoomUpdates.front();
  std::map<int, int> ordinals;
  int nextOrdinal = 0;
  auto add = [&](int card) {
    ordinals.try_emplace(card, nextOrdinal);
    ++nextOrdinal;  // also counts a card that is listed twice
  };
  for (const data::GameReplayPlayer& player : firstStep.Players) {
    std::ranges::for_each(player.Cards, add);
  }
  if (IsTopCardLast(replay)) {
    std::ranges::for_each(firstStep.Deck | std::views::reverse, add);
  } else {
    std::ranges::for_each(firstStep.Deck, add);
  }
  return ordinals;
}

/// The order in which the cards were dealt. A card's position in it is its ordinal.
struct DealingOrder {
  const std::map<int, int>& positions;  // by card

  int PositionOf(int card) const { return card == 0 ? 0 : positions.at(card); }  // 0 means no card

  std::vector<int> PositionsOf(const std::vector<int>& cards) const {
    std::vector<int> result;
    std::ranges::transform(cards, std::back_inserter(result), [this](int card) { return PositionOf(card); });
    return result;
  }
};

data::QuarnRoomGameData MakeGameData(const data::QuarnGameReplayData& replay, const data::GameReplayStep& step,
                                     const DealingOrder& dealingOrder) {
  data::QuarnRoomGameData gameData{.State = data::QuarnRoomGameplayState::AllAttacks,  // not recorded, and not shown
                                   .TrumpCard = replay.TrumpCard(),
                                   .DeckCount = static_cast<int>(step.Deck.size()),
                                   .Deck = step.Deck,
                                   .ReleaseCount = static_cast<int>(step.Release.size()),
                                   .Release = step.Release,
                                   .ReleaseOrdinals = dealingOrder.PositionsOf(step.Release),
                                   .Table = step.Table};
  for (data::TableSlot& slot : gameData.Table) {
    slot.DownOrdinal = dealingOrder.PositionOf(slot.Down);
    slot.UpOrdinal = slot.Up ? dealingOrder.PositionOf(*slot.Up) : 0;
  }
  return gameData;
}

ReplayedPlayer MakePlayer(const data::GameReplayPlayer& player, int seat, const DealingOrder& dealingOrder) {
  ReplayedPlayer result;
  result.Id = player.Id;
  result.Name = player.Name;
  result.IsConnected = true;
  result.SeatIndex = seat;
  result.Place = player.Place;
  result.State = data::LobbyRoomPlayerState::Gameplay;
  result.GameData = {.CardsCount = static_cast<int>(player.Cards.size()),
                     .Cards = player.Cards,
                     .CardsOrdinals = dealingOrder.PositionsOf(player.Cards),
                     .State = player.Role};
  return result;
}

}  // namespace

data::QuarnGameReplayData ReadReplay(std::string_view text) {
  auto replay = json::FromText<data::QuarnGameReplayData>(text, json::Plain);
  if (!replay) {
    throw std::runtime_error(replay.error);
  }
  if (replay->RoomUpdates.empty() || replay->RoomUpdates.front().Players.empty()) {
    throw std::runtime_error("The replay has no players");
  }
  if (static_cast<int>(replay->RoomUpdates.front().Players.size()) > replay->GameSettings.Seats) {
    throw std::runtime_error("The replay has more players than seats");
  }
  replay->Ordinals = FindOrdinals(*replay);
  return std::move(*replay);
}

ReplayedUpdate MakeReplayUpdate(const data::QuarnGameReplayData& replay, std::size_t step, const std::string& gameId,
                                int number) {
  const data::GameReplayStep& currentStep = replay.RoomUpdates.at(step);
  const DealingOrder dealingOrder{replay.Ordinals};
  ReplayedUpdate update;
  update.Id = gameId;
  update.GameId = gameId;
  update.ServerTimestamp = currentStep.ActionTimestamp;
  update.SequentialNumber = number;
  update.RoomState = data::LobbyRoomState::Gameplay;
  update.GameData = MakeGameData(replay, currentStep, dealingOrder);
  for (int seat = 0; const data::GameReplayPlayer& player : currentStep.Players) {
    update.Players.push_back(MakePlayer(player, seat, dealingOrder));
    ++seat;
  }
  return update;
}

}  // namespace client
