/*
 * Checks QuarnMatch in two ways: with thousands of random games and with short games that are
 * written out as text. In random games, a checker compares snapshots of the table and hands after
 * each accepted move or pause, and follows each card by its ordinal. For written games, GameSetup
 * builds a deck that yields the given hands, and Play runs a list of moves, checks that a move
 * changes the views exactly if it is accepted, and skips the pauses. The last tests look at single
 * moves of the bot and at how often it wins.
 */
#include <gtest/gtest.h>

#include <sstream>

#include "service/games/quarn_match.h"
#include "util/result_keys.h"

namespace service {

namespace {

namespace Keys = client::ResultKeys;

using State = data::QuarnRoomPlayerGameplayState;
using Type = data::PlayerGameResultType;
using data::QuarnGameMode;
using data::ThrowInMode;

/// Everything that the players can see.
struct TableSnapshot {
  // The table is seen from seat 0 and each hand by its owner. Discarded cards are therefore
  // included only if the discard pile has been revealed to seat 0.
  explicit TableSnapshot(const QuarnMatch& match, int seats) : table(match.GetTableView(0)) {
    for (int seat = 0; seat < seats; ++seat) {
      players.push_back(match.GetSeatView(seat, seat));
    }
  }

  data::QuarnRoomGameData table;
  std::vector<data::QuarnRoomPlayerGameData> players;
};

/// Tries a random move, which may be illegal. Returns true if the match has accepted it.
bool TryRandomMove(QuarnMatch& match, const TableSnapshot& snapshot, int seat, core::Random& random) {
  // The snapshot has to be current and the player must hold at least one card, or there is nothing
  // to choose from.
  const std::vector<int>& hand = *snapshot.players[seat].Cards;
  const std::vector<data::TableSlot>& table = snapshot.table.Table;
  int card = hand[random.Integer(0, std::ssize(hand))];
  // On an empty table there is no card to pick, and 0 is passed instead.
  int attackCard = table.empty() ? 0 : table[random.Integer(0, std::ssize(table))].Down;
  // Draws a number from 0 to 39. Take gets one chance in 40, Pass two, Transfer three and Attack
  // one. The other 33 try to throw in and then to defend.
  switch (random.Integer(0, 40)) {
    case 0:
      return match.Take(seat).empty();
    case 1:
    case 2:
      return match.Pass(seat).empty();
    case 3:
    case 4:
    case 5:
      return match.Transfer(seat, card).empty();
    case 6:
      return match.Attack(seat, card).empty();
    default:
      // Defend is called only if ThrowIn was rejected, so at most one move is made per call.
      return match.ThrowIn(seat, card).empty() || match.Defend(seat, attackCard, card).empty();
  }
}

/// Checks each step of a match by comparing two snapshots, as clients do.
class QuarnMatchChecker {
 public:
  // The discard pile is revealed to seat 0 because snapshots read the table through that seat, and
  // CheckCards needs the discarded cards. The first snapshot is taken before that, while nothing
  // has been discarded.
  QuarnMatchChecker(QuarnMatch& match, const data::QuarnSettings& settings)
      : _match(match), _last(match, settings.Seats), _cards(settings.DeckSize) {
    match.RevealDiscardPile(0);
    EXPECT_TRUE(_last.table.Table.empty());
    CheckCards();
  }

  const TableSnapshot& LastSnapshot() const { return _last; }

  void CheckStep() {
    // The new snapshot is built from the old number of players before it replaces the old one.
    TableSnapshot before = std::exchange(_last, TableSnapshot(_match, static_cast<int>(_last.players.size())));
    CheckCards();
    int laidCount = _last.table.GetTableCardsCount() - before.table.GetTableCardsCount();
    int playedCount = 0;
    bool isTaken = false;
    for (std::size_t seat = 0; seat < _last.players.size(); ++seat) {
      // Only shrinking hands count. Hands that grow, by drawing or by taking the table, add 0 and
      // can't cancel out a played card.
      playedCount += std::max(before.players[seat].CardsCount - _last.players[seat].CardsCount, 0);
      isTaken |= before.players[seat].State == State::Taker;
    }
    // Cards leave the table only all at once. If somebody was taking them, the discard pile keeps
    // its size, otherwise it must change.
    if (laidCount < 0) {
      EXPECT_TRUE(_last.table.Table.empty());
      EXPECT_EQ(_last.table.ReleaseCount == before.table.ReleaseCount, isTaken);
    } else {
      // One step lays at most one card, which must come from a hand. The stock isn't touched while
      // cards stay on the table.
      EXPECT_LE(laidCount, 1);
      EXPECT_EQ(playedCount, laidCount);
      EXPECT_EQ(_last.table.DeckCount, before.table.DeckCount);
    }
  }

 private:
  /// Checks that each card that has left the stock is in exactly one place and never changes.
  void CheckCards() {
    // Has one entry for each card that has left the stock. With 36 cards and 20 of them in the
    // stock, only the ordinals 0 to 15 may appear.
    std::vector<bool> isFound(_cards.size() - _last.table.DeckCount);
    std::size_t count = 0;
    bool isConsistent = true;
    auto checkCard = [&](int card, int ordinal) {
      ++count;
      // A 0 in _cards means that the card with this ordinal hasn't been seen yet. The range is
      // tested before the entries are read, and after the first mismatch nothing more is looked up
      // or stored.
      isConsistent = isConsistent && ordinal < std::ssize(isFound) && !isFound[ordinal] &&
                     (_cards[ordinal] == 0 || _cards[ordinal] == card);
      if (isConsistent) {
        isFound[ordinal] = true;
        _cards[ordinal] = card;
      }
    };
    auto checkCards = [&](const std::vector<int>& cards, const std::vector<int>& ordinals, int expected) {
      // Both lists must have the expected length before they are indexed together. A failed ASSERT
      // leaves only this lambda.
      ASSERT_EQ(std::ssize(cards), expected);
      ASSERT_EQ(std::ssize(ordinals), expected);
      for (int i = 0; i < expected; ++i) {
        checkCard(cards[i], ordinals[i]);
      }
    };
    checkCards(_last.table.Release, _last.table.ReleaseOrdinals, _last.table.ReleaseCount);
    for (const auto& player : _last.players) {
      checkCards(*player.Cards, player.CardsOrdinals, player.CardsCount);
    }
    for (const data::TableSlot& slot : _last.table.Table) {
      checkCard(slot.Down, slot.DownOrdinal);
      // A slot without an upper card hasn't been beaten yet.
      if (slot.Up) {
        checkCard(*slot.Up, *slot.UpOrdinal);
      }
    }
    EXPECT_TRUE(isConsistent);
    // No ordinal was found twice, so if the count equals the number of entries, each of them has
    // been found and no card is missing.
    EXPECT_EQ(count, isFound.size());
  }

  QuarnMatch& _match;
  TableSnapshot _last;
  std::vector<int> _cards;  // by ordinal
};

void PlayRandomGame(const data::QuarnSettings& settings, core::Random& random) {
  QuarnMatch match(settings, random);
  QuarnMatchChecker checker(match, settings);
  for (int count = 0; !match.Result(); ++count) {
    // Random players could go on for very long, so a game without an end fails here instead of
    // hanging the test.
    ASSERT_LT(count, 5000) << "the game does not end";
    if (std::vector<int> activeSeats = match.ActiveSeats(); activeSeats.empty()) {
      EXPECT_TRUE(match.ContinueAfterPause());
    } else {
      // Picks a new active seat, card and kind of move for each try. The last snapshot stays
      // current meanwhile, since rejected moves change nothing.
      while (!TryRandomMove(match, checker.LastSnapshot(), activeSeats[random.Integer(0, std::ssize(activeSeats))],
                            random)) {
      }
    }
    // Each round of the loop makes exactly one accepted change, either a move or the end of a
    // pause, as CheckStep expects.
    checker.CheckStep();
  }
  EXPECT_TRUE(match.ActiveSeats().empty());
  auto count = [&](Type type) { return std::ranges::count(*match.Result(), type, &Outcome::type); };
  bool isDraw = match.EndReason() == data::GameOverOutcome::Draw;
  EXPECT_EQ(std::ssize(*match.Result()), settings.Seats);
  // A decided game has exactly one loser. A draw has none, but at least two players with the
  // result Draw.
  EXPECT_EQ(count(Type::Lose), isDraw ? 0 : 1);
  EXPECT_EQ(count(Type::Draw) > 1, isDraw);
  EXPECT_EQ(count(Type::None), 0);
}

TEST(QuarnMatch, PlaysGamesOfAllKindsToTheEnd) {
  core::Random random(1);
  for (int size : {24, 36, 52}) {
    // Allows for six cards per player: 24 cards are enough for 4 seats and 36 for 6. For 52 cards
    // the quotient is 8, which is capped at 6.
    for (int seats = 2; seats <= std::min(size / 6, 6); ++seats) {
      for (int kind = 0; kind < 160; ++kind) {
        data::QuarnSettings settings;
        settings.Seats = seats;
        settings.DeckSize = size;
        // The lowest bit of the kind selects the mode and the next one the throw-in rule. The 160
        // games thus play each of the four combinations 40 times.
        settings.Mode = QuarnGameMode(kind % 2);
        settings.ThrowInMode = ThrowInMode(kind / 2 % 2);
        PlayRandomGame(settings, random);
        ASSERT_FALSE(testing::Test::HasFailure()) << json::ToText(settings, json::HubPayloads);
      }
    }
  }
}

/// Parses cards such as "6♣ 10♥".
std::vector<int> ParseCards(const std::string& text) {
  // The highest code that is tried. Cards with a higher code would not be found.
  constexpr int LastCode = data::AsInt({data::CardSuit::Diamonds, data::CardValue::Ace});
  std::vector<int> cards;
  std::istringstream stream(text);
  for (std::string word; stream >> word;) {
    for (int code = 0; code <= LastCode; ++code) {
      // AsCard may get codes that belong to no card, so validity is checked before the text is
      // compared. A word that matches no card is skipped, which makes the result shorter.
      if (IsValid(data::AsCard(code)) && ToText(data::AsCard(code)) == word) {
        cards.push_back(code);
      }
    }
  }
  return cards;
}

/// A game with these hands. The trump is the last card of the stock or, if there is no stock, of the last hand.
struct GameSetup {
  std::vector<std::string> hands;
  std::string stock{};
  QuarnGameMode mode = QuarnGameMode::Transferring;
  ThrowInMode throwInMode = ThrowInMode::All;

  // Builds a deck that gives each seat its hand when it is dealt one card at a time.
  QuarnMatch Deal() const {
    data::QuarnSettings settings;
    settings.Seats = static_cast<int>(hands.size());
    settings.Mode = mode;
    settings.ThrowInMode = throwInMode;
    std::vector<int> deck;
    // Takes the first card of each hand, then the second of each, and so on. The hands "8♥ 9♠" and
    // "7♥ A♣" become 8♥ 7♥ 9♠ A♣, so without a stock the last card of the last hand is the trump.
    // The first hand sets the number of cards: at() throws if another one is shorter.
    for (std::size_t i = 0; i < ParseCards(hands[0]).size(); ++i) {
      for (const std::string& hand : hands) {
        deck.push_back(ParseCards(hand).at(i));
      }
    }
    std::ranges::copy(ParseCards(stock), std::back_inserter(deck));
    settings.DeckSize = 36;
    return {settings, deck};
  }

  // Combines the table with each hand as its owner sees it, so two equal texts mean that no player
  // can see a difference.
  std::string Describe(const QuarnMatch& match) const {
    TableSnapshot snapshot(match, static_cast<int>(hands.size()));
    std::string text = json::ToText(snapshot.table, json::HubPayloads);
    for (const auto& player : snapshot.players) {
      text += json::ToText(player, json::HubPayloads);
    }
    return text;
  }

  /// Plays moves such as "0 attacks 6♣, 1 beats 6♣ 7♣, 0 passes". Only the last one may be rejected. Returns its error.
  std::string Play(QuarnMatch& match, const std::string& moves) const {
    std::istringstream stream(moves);
    std::string error;
    // Splits the text at commas. Without any moves the loop doesn't run and the error stays empty.
    for (std::string move; std::getline(stream, move, ',');) {
      // If an earlier move was rejected, the next one reports it here. Only the error of the last
      // move is left for the caller.
      EXPECT_EQ(error, "") << "before" << move;
      std::string before = Describe(match);
      error = Move(match, move);
      // Fails if an accepted move changes nothing, and also if a rejected one changes something.
      // It is checked before the pauses are skipped, which would change the views as well.
      EXPECT_EQ(Describe(match) == before, !error.empty()) << move;
      // Several pauses may follow each other. They are skipped until somebody has to act, so that
      // the next move in the text can be made.
      while (match.ContinueAfterPause()) {
      }
    }
    return error;
  }

  // Makes a single move and doesn't skip the pause after it, so that callers can look at the table
  // in between.
  static std::string Move(QuarnMatch& match, const std::string& move) {
    std::istringstream words(move);
    int seat = 0;
    std::string verb;
    std::string rest;
    std::getline(words >> seat >> verb, rest);
    std::vector<int> cards = ParseCards(rest);
    // Fills up with zeros, so that both cards can be read even for verbs that need only one or
    // none.
    cards.resize(2);
    // Any verb that isn't listed counts as a pass.
    return verb == "attacks"     ? match.Attack(seat, cards[0])
           : verb == "beats"     ? match.Defend(seat, cards[0], cards[1])
           : verb == "throws"    ? match.ThrowIn(seat, cards[0])
           : verb == "transfers" ? match.Transfer(seat, cards[0])
           : verb == "takes"     ? match.Take(seat)
                                 : match.Pass(seat);
  }
};

// Player 0 has the lowest of the trumps, which are clubs.
const GameSetup ThreePlayers{{"6♣ 7♥ 7♦ 9♠", "8♥ 7♠ 10♦ A♣", "8♦ 9♦ 7♣ K♣"}};
// Here the last card is 7♣, so clubs are trumps and player 0 begins with the 6♣.
const GameSetup FirstAttack{{"6♣ 7♥ 7♦ 7♠ 8♥ 8♦", "8♠ 9♥ 9♦ 9♠ 8♣ 7♣"}};
// Hearts are trumps because of the last card. Player 2 has the only one and begins, attacking
// player 0.
const GameSetup OneCardEach{{"7♣", "9♣", "8♥"}};

TEST(QuarnMatch, RejectsWrongMovesAndChangesNothing) {
  const GameSetup throwIn{ThreePlayers.hands, "", QuarnGameMode::ThrowIn};
  // The last card, 8♣, makes clubs trumps, and player 0 begins with the lowest one, 7♣.
  const GameSetup twoCardsEach{{"7♥ 7♣", "9♥ K♦", "7♠ 8♣"}};
  struct Case {
    const GameSetup& game;
    const char* moves;
    std::string error;
  };
  // Some cases count cards. Player 2 can't pass on three sevens with a fourth, since player 0 has
  // only two cards left. In the first attack, five cards lie on the table when the sixth is
  // refused. A defender with two cards can't be given a third one. In the last case, player 1 has
  // already finished by playing the only card.
  for (const Case& wrong : std::initializer_list<Case>{
           {ThreePlayers, "1 attacks 8♥", Keys::PlayerStateIsNotAttacker},
           {ThreePlayers, "0 attacks 8♥", Keys::AttackCardDoesNotExist},
           {ThreePlayers, "0 throws 7♥", Keys::RoomTableHasNoAnyAttackCard},
           {ThreePlayers, "0 passes", Keys::RoomTableHasNoAnyAttackCard},
           {ThreePlayers, "1 takes", Keys::RoomTableHasNoAnyAttackCard},
           {ThreePlayers, "1 transfers 7♠", Keys::TransferNoAttackCardOnTable},
           {ThreePlayers, "0 attacks 7♥, 0 attacks 7♦", Keys::RoomTableAlreadyContainsAttackCard},
           {ThreePlayers, "0 attacks 7♥, 0 throws 9♠", Keys::RoomCheatingDisabled},
           {ThreePlayers, "0 attacks 7♥, 0 throws 7♠", Keys::AttackCardDoesNotExist},
           {ThreePlayers, "0 attacks 7♥, 2 throws 7♣", Keys::PlayerStateIsNotAttacker},
           {ThreePlayers, "0 attacks 7♥, 0 passes", Keys::PassTableIsNotBeatenAndDefenderIsNotTaker},
           {ThreePlayers, "0 attacks 7♥, 2 beats 7♥ 7♣", Keys::PlayerStateIsNotDefender},
           {ThreePlayers, "0 attacks 7♥, 1 beats 7♥ 9♠", Keys::DefenceCardDoesNotExist},
           {ThreePlayers, "0 attacks 7♥, 1 beats 7♦ 10♦", Keys::AttackCardDoesNotExist},
           {ThreePlayers, "0 attacks 7♥, 1 beats 7♥ 10♦", Keys::RoomCheatingDisabled},
           {ThreePlayers, "0 attacks 7♥, 1 beats 7♥ 8♥, 1 beats 7♥ A♣", Keys::RoomTableAlreadyHasDefenceCardAtIndex},
           {ThreePlayers, "0 attacks 7♥, 1 beats 7♥ 8♥, 1 takes", Keys::TakeTableAlreadyBeaten},
           {ThreePlayers, "0 attacks 7♥, 1 beats 7♥ 8♥, 1 transfers 7♠", Keys::TransferDefenderAlreadyDefending},
           {ThreePlayers, "0 attacks 7♥, 1 takes, 1 beats 7♥ 8♥", Keys::PlayerStateIsNotDefender},
           {ThreePlayers, "0 attacks 7♥, 1 transfers 8♥", Keys::TransferWrongCardValue},
           {ThreePlayers, "0 attacks 7♥, 1 transfers 7♣", Keys::AttackCardDoesNotExist},
           {ThreePlayers, "0 attacks 7♥, 0 throws 7♦, 1 transfers 7♠, 2 transfers 7♣",
            Keys::TransferNextPlayerDoesntHaveEnoughCards},
           {throwIn, "0 attacks 7♥, 1 transfers 7♠", Keys::RoomTransferringDisabled},
           {FirstAttack, "0 attacks 7♥, 0 throws 7♦, 0 throws 7♠, 1 beats 7♠ 8♠, 0 throws 8♥, 0 throws 8♦, 0 throws 6♣",
            Keys::RoomTableHasNoMoreAttackSlots},
           {twoCardsEach, "0 attacks 7♥, 0 throws 7♣, 2 throws 7♠", Keys::AttackDefenderHasNoMoreCards},
           {OneCardEach, "2 attacks 8♥, 0 takes, 1 attacks 9♣, 1 attacks 9♣", Keys::PlayerStateIsNotAttacker},
       }) {
    QuarnMatch match = wrong.game.Deal();
    // Play itself checks that the rejected move has left the views unchanged.
    EXPECT_EQ(wrong.game.Play(match, wrong.moves), wrong.error) << wrong.moves;
  }
}

TEST(QuarnMatch, KnowsWhoHasToAct) {
  // Player 0 attacks player 1, whose neighbours are 0 and 2.
  const GameSetup neighbours{
      {"6♣ 7♥", "8♥ 9♥", "10♦ 10♠", "10♥ K♣"}, "", QuarnGameMode::ThrowIn, ThrowInMode::Neighbours};
  // Has the same hands but lets everybody throw in. After the attacker passes, players 2 and 3 may
  // act, whereas among neighbours only player 2 may.
  const GameSetup all{neighbours.hands, "", QuarnGameMode::ThrowIn, ThrowInMode::All};
  struct Case {
    const GameSetup& game;
    const char* moves;
    std::vector<int> activeSeats;
  };
  // The cases with ThreePlayers show how the turn moves on. After a successful defence, the
  // attacker decides first and player 2 only after the attacker has passed. When both have passed,
  // the defender attacks next. If player 1 takes the cards instead, players 0 and 2 may act at the
  // same time, and then player 2 attacks because the taker is skipped.
  for (const Case& situation : std::initializer_list<Case>{
           {ThreePlayers, "", {0}},
           {ThreePlayers, "0 attacks 7♥", {1}},
           {ThreePlayers, "0 attacks 7♥, 1 transfers 7♠", {2}},
           {ThreePlayers, "0 attacks 7♥, 1 takes", {0, 2}},
           {ThreePlayers, "0 attacks 7♥, 1 takes, 0 passes, 2 passes", {2}},
           {ThreePlayers, "0 attacks 7♥, 1 beats 7♥ 8♥", {0}},
           {ThreePlayers, "0 attacks 7♥, 1 beats 7♥ 8♥, 0 passes", {2}},
           {ThreePlayers, "0 attacks 7♥, 1 beats 7♥ 8♥, 0 passes, 2 throws 8♦, 1 beats 8♦ 10♦", {0, 2}},
           {ThreePlayers, "0 attacks 7♥, 1 beats 7♥ 8♥, 0 passes, 2 passes", {1}},
           {neighbours, "0 attacks 7♥, 1 beats 7♥ 8♥, 0 passes", {2}},
           {all, "0 attacks 7♥, 1 beats 7♥ 8♥, 0 passes", {2, 3}},
           {OneCardEach, "2 attacks 8♥, 0 takes", {1}},  // nobody may throw in more cards than the defender could beat
       }) {
    QuarnMatch match = situation.game.Deal();
    EXPECT_EQ(situation.game.Play(match, situation.moves), "");
    EXPECT_EQ(match.ActiveSeats(), situation.activeSeats) << situation.moves;
  }
}

/// If these players had to act, their clients would show buttons until the table has shown the last card.
TEST(QuarnMatch, SkipsPlayersWithoutAMove) {
  struct Case {
    GameSetup game;
    const char* moves;
    const char* lastMove;
    std::vector<State> states;
  };
  using enum State;
  // In the first case, player 1 becomes a passer without passing, since the taker had only one
  // card to beat with. In the last case, player 0 still holds 6♣ but can't add it to five beaten
  // cards.
  for (const Case& end : std::initializer_list<Case>{
           {OneCardEach, "2 attacks 8♥", "0 takes", {Taker, Passer, Finisher}},
           {OneCardEach, "2 attacks 8♥, 0 takes", "1 attacks 9♣", {Taker, Finisher, Finisher}},
           {FirstAttack,
            "0 attacks 7♥, 0 throws 7♦, 0 throws 7♠, 1 beats 7♠ 8♠, 0 throws 8♥, 0 throws 8♦, 1 beats 7♥ 9♥, "
            "1 beats 7♦ 9♦, 1 beats 8♥ 7♣",
            "1 beats 8♦ 8♣",
            {Passer, Defender}},
       }) {
    QuarnMatch match = end.game.Deal();
    EXPECT_EQ(end.game.Play(match, end.moves), "");
    // Calls Move instead of Play, which would skip the pause and so the states that are checked
    // here.
    EXPECT_EQ(end.game.Move(match, end.lastMove), "");
    for (std::size_t seat = 0; seat < end.states.size(); ++seat) {
      int number = static_cast<int>(seat);
      EXPECT_EQ(match.GetSeatView(number, number).State, end.states[seat]) << end.lastMove << ", seat " << seat;
    }
  }
}

// Lists place and type by seat, such as "1 win, 2 lose" if player 0 has won. The text is empty
// while the match has no result.
std::string DescribeResults(const QuarnMatch& match) {
  std::string text;
  for (const Outcome& outcome : match.Result().value_or(std::vector<Outcome>())) {
    // Indexed by the value of the result type, so the names must be in the order of its
    // enumerators.
    constexpr const char* Names[] = {"none", "win", "finish", "lose", "draw", "surrender", "timeout", "return"};
    text += (text.empty() ? "" : ", ") + std::to_string(outcome.place) + " " + Names[static_cast<int>(outcome.type)];
  }
  return text;
}

TEST(QuarnMatch, RanksPlayersByWhoFinishesFirst) {
  struct Case {
    GameSetup game;
    const char* moves;
    const char* results;
    data::GameOverOutcome outcome = data::GameOverOutcome::Normal;
  };
  // Players who get rid of their last cards in the same round may draw. In the case with three
  // hands that ends in a draw, player 0 is out first and gets place 1, and the other two share
  // place 2. With OneCardEach, player 2 finishes first and player 1 second, and player 0 is left
  // with the taken cards and loses.
  for (const Case& end : std::initializer_list<Case>{
           {{{"7♥", "8♥"}}, "0 attacks 7♥, 1 beats 7♥ 8♥", "1 draw, 1 draw", data::GameOverOutcome::Draw},
           {{{"7♥", "8♥"}}, "0 attacks 7♥, 1 takes", "1 win, 2 lose"},
           {{{"7♥ 9♦", "8♦ K♥"}},
            "0 attacks 7♥, 1 beats 7♥ K♥, 0 passes, 1 attacks 8♦, 0 beats 8♦ 9♦",
            "1 draw, 1 draw",
            data::GameOverOutcome::Draw},
           {{{"8♦ 10♣", "8♣ 9♠", "7♦ 7♥"}},
            "2 attacks 7♦, 0 beats 7♦ 8♦, 2 passes, 1 throws 8♣, 0 beats 8♣ 10♣, 1 attacks 9♠, 2 beats 9♠ 7♥",
            "1 draw, 2 draw, 2 draw",
            data::GameOverOutcome::Draw},
           {OneCardEach, "2 attacks 8♥, 0 takes, 1 attacks 9♣", "3 lose, 2 finish, 1 win"},
           {{{"9♦", "7♥", "8♥"}}, "1 attacks 7♥, 2 beats 7♥ 8♥", "3 lose, 1 win, 2 finish"},
       }) {
    QuarnMatch match = end.game.Deal();
    EXPECT_EQ(end.game.Play(match, end.moves), "");
    EXPECT_EQ(DescribeResults(match), end.results) << end.moves;
    EXPECT_EQ(match.EndReason(), end.outcome);
  }
}

TEST(QuarnMatch, EndsWhenSomebodyLeaves) {
  QuarnMatch match = ThreePlayers.Deal();
  match.Leave(1, false);
  // The leaving player gets the last place, and both others share the first.
  EXPECT_EQ(DescribeResults(match), "1 win, 3 surrender, 1 win");
  EXPECT_EQ(match.EndReason(), data::GameOverOutcome::Surrender);

  match = OneCardEach.Deal();
  OneCardEach.Play(match, "2 attacks 8♥");
  match.Leave(2, false);  // this player has already finished
  // Player 2 has no cards left and keeps the first place, so the match goes on between the other
  // two.
  EXPECT_EQ(DescribeResults(match), "");
  match.Leave(0, true);
  // Player 0 leaves while cards are still to be played. This ends the match, and the earlier
  // finisher stays ahead of player 1.
  EXPECT_EQ(DescribeResults(match), "3 timeout, 2 finish, 1 win");

  match = ThreePlayers.Deal();
  ThreePlayers.Play(match, "0 attacks 7♥, 1 beats 7♥ 8♥");
  match.Leave(0, true);  // this player could only have thrown in cards
  // Here the match goes on instead of ending: player 0 just drops out of throwing in, and player 2
  // may act next.
  EXPECT_EQ(match.ActiveSeats(), std::vector{2});
}

TEST(QuarnMatch, ShowsOnlyWhatAPlayerMayKnow) {
  const GameSetup game{{"7♥ 7♦ 7♠ 8♥ 8♦ 6♣", "8♠ 9♥ 9♦ 9♠ 8♣ 7♣"}, "10♥ 10♣"};
  QuarnMatch match = game.Deal();
  // The beaten pair goes to the discard pile. Both players then hold five cards and draw one of
  // the two in the stock, which makes six again.
  game.Play(match, "0 attacks 7♥, 1 beats 7♥ 9♥, 0 passes");
  match.RevealDiscardPile(1);
  for (int viewer : {QuarnMatch::Spectator, 0, 1}) {
    data::QuarnRoomGameData table = match.GetTableView(viewer);
    EXPECT_EQ(table.TrumpCard, ParseCards("10♣")[0]);
    EXPECT_TRUE(table.Deck.empty());
    // Everybody gets the ordinals of the discarded cards, but only viewer 1, who revealed the
    // pile, also gets the cards.
    EXPECT_EQ(table.ReleaseOrdinals.size(), 2);
    EXPECT_EQ(table.ReleaseVisibility, viewer == 1);
    EXPECT_EQ(table.Release, ParseCards(viewer == 1 ? "7♥ 9♥" : ""));
    for (int seat : {0, 1}) {
      EXPECT_EQ(match.GetSeatView(seat, viewer).Cards.has_value(), seat == viewer);
      // The ordinals show viewers how many cards a hand has, even if its cards are hidden from
      // them.
      EXPECT_EQ(match.GetSeatView(seat, viewer).CardsOrdinals.size(), 6);
    }
  }
}

TEST(QuarnMatch, BotsMakeSensibleMoves) {
  // The last card, 10♣, makes clubs trumps in each case that uses this stock.
  const std::string stock = "10♥ 10♣";
  // Contains the lowest trump, so this player begins when sitting in seat 0.
  const std::string otherHand = "6♣ 10♦ 10♠ J♠ Q♠ K♠";
  struct Case {
    GameSetup game;
    const char* moves;
    int seat;
    std::string expectedCard;  // the card that the bot plays, or empty
  };
  // The bot attacks with 8♦ and saves its low trumps. It beats 10♦ with J♦ rather than Q♦, and
  // transfers with 10♥ although Q♦ could beat the card. It throws in 7♥ after a defence, but
  // doesn't give the trump 7♣ to a player who is taking.
  for (const Case& situation : std::initializer_list<Case>{
           {{{"6♣ 7♣ 9♥ 8♦ K♦ A♠", "8♣ 10♦ 10♠ J♠ Q♠ K♠"}, stock}, "", 0, "8♦"},
           {{{otherHand, "A♠ Q♦ 7♣ J♦ 8♥ 9♥"}, stock}, "0 attacks 10♦", 1, "J♦"},
           {{{otherHand, "A♣ 6♦ 7♦ 8♥ 9♥ J♥"}, stock}, "0 attacks K♠", 1, ""},  // not worth the ace of trumps
           {{{otherHand, "A♣ 10♥ Q♦ 8♥ 9♥ J♥"}, stock}, "0 attacks 10♦", 1, "10♥"},
           {{{"7♦ 7♥ 6♣ J♠ Q♠ K♠", "8♦ 8♥ 9♥ 9♦ J♥ J♦"}, stock}, "0 attacks 7♦, 1 beats 7♦ 8♦", 0, "7♥"},
           {{{"7♦ 7♣ 6♣ J♠ Q♠ K♠", "8♦ 8♥ 9♥ 9♦ J♥ J♦"}, stock}, "0 attacks 7♦, 1 takes", 0, ""},
           {{{"8♥ 9♠", "7♥ A♣"}}, "", 1, "A♣"},  // the opponent takes it, so that the seven is the last card
       }) {
    QuarnMatch match = situation.game.Deal();
    situation.game.Play(match, situation.moves);
    std::vector<data::Card> before = match.GetTableView(-1).GetTableCards();
    core::Random random(1);
    EXPECT_TRUE(match.PlayFor(situation.seat, random));
    std::string laidCard;
    for (data::Card card : match.GetTableView(-1).GetTableCards()) {
      // A deck has each card once, so a card that wasn't on the table before must be the one that
      // the bot laid. The text stays empty if the bot takes or passes.
      laidCard += std::ranges::find(before, card) == before.end() ? ToText(card) : "";
    }
    EXPECT_EQ(laidCard, situation.expectedCard) << situation.game.hands[situation.seat];
  }
}

/// Returns the fraction of two-player games that the first player wins. `first` and `second` make the moves. They are
/// called with the match, the seat and a random generator.
double FirstPlayerWinRate(const auto& first, const auto& second) {
  constexpr int GameCount = 400;
  core::Random random(1);
  data::QuarnSettings settings;
  settings.Seats = 2;
  settings.DeckSize = 36;
  double won = 0;
  for (int i = 0; i < GameCount; ++i) {
    // Alternates between the two modes, so each is played in 200 of the 400 games.
    settings.Mode = QuarnGameMode(i % 2);
    QuarnMatch match(settings, random);
    while (!match.Result()) {
      std::vector<int> activeSeats = match.ActiveSeats();
      if (activeSeats.empty()) {
        match.ContinueAfterPause();
      } else if (activeSeats[0] == 0) {
        first(match, 0, random);
      } else {
        second(match, 1, random);
      }
    }
    // Only a win of seat 0 counts. A draw lowers the rate just like a loss.
    if (match.Result()->front().type == Type::Win) {
      ++won;
    }
  }
  return won / GameCount;
}

TEST(QuarnMatch, BotsBeatRandomPlayAndLoseWhenCareless) {
  auto play = [](QuarnMatch& match, int seat, core::Random& random) { EXPECT_TRUE(match.PlayFor(seat, random)); };
  auto playCarelessly = [](QuarnMatch& match, int seat, core::Random& random) {
    EXPECT_TRUE(match.PlayCarelessly(seat, random));
  };
  auto playAtRandom = [](QuarnMatch& match, int seat, core::Random& random) {
    // Makes a single try that may be rejected. The seat then stays active, and the loop in
    // FirstPlayerWinRate calls this again with a new snapshot.
    TryRandomMove(match, TableSnapshot(match, 2), seat, random);
  };
  // Requires more than 360 wins in 400 games.
  EXPECT_GT(FirstPlayerWinRate(play, playAtRandom), 0.9);
  double winRate = FirstPlayerWinRate(playCarelessly, play);
  // Careless play should be weaker than the normal bot but not hopeless: it has to win more than
  // 80 and fewer than 180 of the 400 games.
  EXPECT_GT(winRate, 0.2);
  EXPECT_LT(winRate, 0.45);
}

}  // namespace

}  // namespace service
