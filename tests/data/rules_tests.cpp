/*
 * Checks the rules that the client applies itself for the card game and for dominoes, without a
 * server or user interface. The tests of cards and tiles call plain value types, while those of
 * turns and transfers build a small room with `MakeRoom` and then change single fields. Those
 * changes add up, so the order of the steps within a test matters.
 */
#include <gtest/gtest.h>

#include "data/quarn_rules.h"

using namespace data;

namespace {

constexpr Card MakeCard(CardSuit suit, CardValue value) { return {suit, value}; }

TEST(Cards, ConvertToAndFromCodes) {
  using enum CardSuit;
  using enum CardValue;
  EXPECT_EQ(AsInt(MakeCard(Hearts, Ace)), 781);
  EXPECT_EQ(AsCard(781), MakeCard(Hearts, Ace));
  EXPECT_EQ(ToText(AsCard(781)), "A♥");
  EXPECT_EQ(ToText(Card()), "<None>");
  EXPECT_THROW(ToText(AsCard(13)), std::out_of_range);
  // Cards are ordered by suit first, so even the ace of clubs comes before the two of spades.
  EXPECT_LT(MakeCard(Clubs, Ace), MakeCard(Spades, Two));
}

TEST(Cards, BeatEachOther) {
  using enum CardSuit;
  using enum CardValue;
  struct Case {
    Card card;
    Card beaten;
    bool canBeat;
  };
  // Hearts are trumps. A trump beats every other suit, as the six of hearts does the ace of clubs.
  // Otherwise the suits must match and the value must be higher; an equal card does not beat.
  for (const Case& test : {Case{MakeCard(Hearts, Six), MakeCard(Clubs, Ace), true},
                           {MakeCard(Clubs, Ace), MakeCard(Hearts, Six), false},
                           {MakeCard(Clubs, Seven), MakeCard(Spades, Six), false},
                           {MakeCard(Clubs, Seven), MakeCard(Clubs, Six), true},
                           {MakeCard(Hearts, Six), MakeCard(Hearts, Seven), false},
                           {MakeCard(Clubs, Six), MakeCard(Clubs, Six), false}}) {
    EXPECT_EQ(CanBeat(test.card, test.beaten, Hearts), test.canBeat) << ToText(test.card) << ToText(test.beaten);
  }
}

/// Creates a room with one player for each entry, in the order of their seats.
LobbyRoomUpdateData<QuarnGame> MakeRoom(std::vector<std::pair<QuarnRoomPlayerGameplayState, std::vector<int>>> hands) {
  LobbyRoomUpdateData<QuarnGame> room;
  // The tests write through `GameData` without checking it, so it has to exist.
  room.GameData.emplace();
  for (auto& [state, cards] : hands) {
    auto& player = room.Players.emplace_back();
    // Taken after the player was added, so ids start at 1. Seats get the same numbers.
    player.Id = static_cast<std::int64_t>(room.Players.size());
    player.SeatIndex = static_cast<int>(player.Id);
    player.GameData = {.CardsCount = static_cast<int>(cards.size()), .Cards = cards, .State = state};
  }
  return room;
}

TEST(QuarnRules, PassTheTurnToTheNextActivePlayer) {
  using enum QuarnRoomPlayerGameplayState;
  auto room = MakeRoom({{Attacker, {261}}, {Finisher, {}}, {Defender, {262}}});
  // Player 2 has no cards and is skipped; after the last seat the search starts over at the first.
  EXPECT_EQ(GetPlayerAfter(room, 1)->Id, 3);
  EXPECT_EQ(GetPlayerAfter(room, 3)->Id, 1);
  room.GameData->DeckCount = 1;  // players without cards can still draw
  EXPECT_EQ(GetPlayerAfter(room, 1)->Id, 2);
  // With nobody else in play the result is null and not the player who was passed in.
  EXPECT_EQ(GetPlayerAfter(MakeRoom({{Attacker, {261}}, {Finisher, {}}}), 1), nullptr);
}

TEST(QuarnRules, TransferWithACardOfTheSameValue) {
  using enum QuarnRoomPlayerGameplayState;
  const int sixOfClubs = AsInt({CardSuit::Clubs, CardValue::Six});
  const int sixOfHearts = AsInt({CardSuit::Hearts, CardValue::Six});
  const int aceOfHearts = AsInt({CardSuit::Hearts, CardValue::Ace});
  auto room = MakeRoom({{Attacker, {aceOfHearts, 261}}, {Defender, {aceOfHearts, sixOfHearts}}});
  EXPECT_FALSE(CanDefenderTransfer(room));  // there is no attack yet
  room.GameData->Table = {{.Down = sixOfClubs}};
  EXPECT_TRUE(CanDefenderTransfer(room));
  // The ace in the defender's hand does not match the six on the table, so only the other six
  // remains.
  EXPECT_EQ(GetAvailableCardsForTransfer(room, 2), std::vector{AsCard(sixOfHearts)});
  // A transfer would put two cards before the player after the defender, here player 1 again, who
  // now holds just one.
  room.Players[0].GameData->CardsCount = 1;
  EXPECT_FALSE(CanDefenderTransfer(room));  // the next player could not beat both
  room.Players[0].GameData->CardsCount = 2;
  room.GameData->Table.push_back({.Up = aceOfHearts, .Down = 261});
  EXPECT_FALSE(CanDefenderTransfer(room));
  // The cards of a hand can be unknown even if their count is not; then nothing is offered.
  room.Players[1].GameData->Cards.reset();
  EXPECT_TRUE(GetAvailableCardsForTransfer(room, 2).empty());
}

TEST(QuarnRules, LimitTheNumberOfAttacks) {
  // Five attacks are the limit until the first release; one release makes room for more.
  QuarnRoomGameData table{.Table = std::vector<TableSlot>(5)};
  EXPECT_FALSE(table.HasAttackSlots());
  table.ReleaseCount = 1;
  EXPECT_TRUE(table.HasAttackSlots());
  EXPECT_FALSE(table.IsBeaten());
  // An empty table counts as beaten, while the open slots above do not.
  EXPECT_TRUE(QuarnRoomGameData().IsBeaten());
}

constexpr auto Tile = [](int first, int second) { return DominoTileSchema{.FirstEnd = first, .SecondEnd = second}; };

TEST(DominoRules, JoinTiles) {
  using enum DominoTileConnectionId;
  // A double joins at its side and not at an end.
  EXPECT_EQ(Tile(3, 3).GetCompatibleConnectionIndex(3), Side1);
  EXPECT_EQ(Tile(3, 5).GetCompatibleConnectionIndex(3), FirstEnd);
  EXPECT_EQ(Tile(5, 3).GetCompatibleConnectionIndex(3), SecondEnd);
  EXPECT_EQ(Tile(4, 5).GetCompatibleConnectionIndex(3), None);
  // A side counts both halves, 2 + 5 = 7.
  EXPECT_EQ(Tile(2, 5).GetValueOrSumByConnectionIndex(Side2), 7);
  EXPECT_FALSE(Tile(2, 5) == Tile(5, 2));
  EXPECT_EQ(GetSeatsString(DominoGameMode::Classic, TeamSize::Duo, 4), "2×2");
  EXPECT_EQ(GetSeatsString(DominoGameMode::Goat, TeamSize::Duo, 4), "");
}

}  // namespace
