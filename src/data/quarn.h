#pragma once

#include "card.h"
#include "rooms.h"

namespace data {

struct QuarnSettings : GameSettings {
  int DeckSize = 0;
  QuarnGameMode Mode = QuarnGameMode::ThrowIn;
  data::ThrowInMode ThrowInMode = data::ThrowInMode::Neighbours;

  JSON(Base<GameSettings>(this), DeckSize, As<ByName>(Mode), As<ByName>(ThrowInMode))

  bool operator==(const QuarnSettings&) const = default;
};

/// An attacking card on the table and the card that beats it. The ordinals are the positions of the cards in dealing
/// order.
struct TableSlot {
  std::optional<int> Up;  // the defending card
  std::optional<int> UpOrdinal;
  int Down = 0;  // the attacking card
  int DownOrdinal = 0;

  JSON(Up, UpOrdinal, Down, DownOrdinal)

  Card DownCard() const { return AsCard(Down); }
  std::optional<Card> UpCard() const { return Up ? std::optional(AsCard(*Up)) : std::nullopt; }
};

enum class QuarnRoomGameplayState { OneAttacks = 0, AllAttacks = 1 };

enum class QuarnRoomPlayerGameplayState {
  Cuckold = 0,
  Defender = 1,
  Attacker = 2,
  Taker = 3,
  Passer = 4,
  Finisher = 5,
};

constexpr bool IsPlayingState(QuarnRoomPlayerGameplayState state) {
  return state >= QuarnRoomPlayerGameplayState::Cuckold && state <= QuarnRoomPlayerGameplayState::Finisher;
}

/// The state of a player in the card game.
struct QuarnRoomPlayerGameData {
  int CardsCount = 0;
  std::optional<std::vector<int>> Cards;  // none if hidden from the local player
  std::vector<int> CardsOrdinals;
  QuarnRoomPlayerGameplayState State = QuarnRoomPlayerGameplayState::Cuckold;

  JSON(CardsCount, Cards, CardsOrdinals, State)

  bool IsHandEmpty() const { return CardsCount == 0; }
  bool IsGameFinished() const { return State == QuarnRoomPlayerGameplayState::Finisher; }
};

/// The state of the table in the card game.
struct QuarnRoomGameData {
  QuarnRoomGameplayState State = QuarnRoomGameplayState::OneAttacks;
  std::optional<int> TrumpCard;
  int DeckCount = 0;
  std::vector<int> Deck;
  int ReleaseCount = 0;  // cards in the discard pile
  std::vector<int> Release;
  std::vector<int> ReleaseOrdinals;
  std::vector<TableSlot> Table;
  std::optional<int> ReleaseVisibilityPrice;
  bool ReleaseVisibility = false;
  std::optional<std::int64_t> ReleaseVisibilityDeadlineTimestamp;  // in seconds

  JSON(State, TrumpCard, DeckCount, Deck, ReleaseCount, Release, ReleaseOrdinals, Table, ReleaseVisibilityPrice,
       ReleaseVisibility, ReleaseVisibilityDeadlineTimestamp)

  /// Returns CardSuit{} if there is no trump.
  CardSuit TrumpSuit() const { return TrumpCard ? AsCard(*TrumpCard).Suit : CardSuit{}; }

  int GetTableCardsCount() const;
  std::vector<Card> GetTableCards() const;
  std::vector<Card> GetAttackCards() const;
  std::vector<Card> GetDefendCards() const;

  bool HasAttackSlots() const;  // true if there is room for another attack
  bool HasAnyAttackCard() const { return !Table.empty(); }
  bool IsBeaten() const;  // also true for an empty table
  bool IsDeckEmpty() const { return DeckCount < 1; }
  bool IsFinished(const QuarnRoomPlayerGameData& player) const { return IsDeckEmpty() && player.IsHandEmpty(); }
};

}  // namespace data
