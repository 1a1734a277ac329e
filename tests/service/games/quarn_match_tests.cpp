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

/// What all players together can see.
struct TableNow {
  explicit TableNow(const QuarnMatch& match, int seats) : table(match.ShowTable(0)) {
    for (int seat = 0; seat < seats; ++seat) {
      players.push_back(match.ShowSeat(seat, seat));
    }
  }

  data::QuarnRoomGameData table;
  std::vector<data::QuarnRoomPlayerGameData> players;
};

/// Does something with any card of the player, right or wrong. Tells whether that has changed anything.
bool MoveAtRandom(QuarnMatch& match, const TableNow& now, int seat, core::Random& random) {
  const std::vector<int>& hand = *now.players[seat].Cards;
  const std::vector<data::TableSlot>& table = now.table.Table;
  int card = hand[random.Integer(0, std::ssize(hand))];
  int attacked = table.empty() ? 0 : table[random.Integer(0, std::ssize(table))].Down;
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
      return match.ThrowIn(seat, card).empty() || match.Defend(seat, attacked, card).empty();
  }
}

/// Watches a match as clients do, who know what has happened by the difference to what they saw before.
class CardWatcher {
 public:
  CardWatcher(QuarnMatch& match, const data::QuarnSettings& settings)
      : _match(match), _last(match, settings.Seats), _cards(settings.DeckSize) {
    match.ShowRelease(0);
    EXPECT_TRUE(_last.table.Table.empty());
    CheckCards();
  }

  const TableNow& Last() const { return _last; }

  void Look() {
    TableNow before = std::exchange(_last, TableNow(_match, static_cast<int>(_last.players.size())));
    CheckCards();
    int laid = _last.table.GetTableCardsCount() - before.table.GetTableCardsCount();
    int fewer = 0;
    bool isTaken = false;
    for (std::size_t seat = 0; seat < _last.players.size(); ++seat) {
      fewer += std::max(before.players[seat].CardsCount - _last.players[seat].CardsCount, 0);
      isTaken |= before.players[seat].State == State::Taker;
    }
    if (laid < 0) {
      EXPECT_TRUE(_last.table.Table.empty());
      EXPECT_EQ(_last.table.ReleaseCount == before.table.ReleaseCount, isTaken);
    } else {
      EXPECT_LE(laid, 1);
      EXPECT_EQ(fewer, laid);
      EXPECT_EQ(_last.table.DeckCount, before.table.DeckCount);
    }
  }

 private:
  /// Each that has left the stock is in one place, and stays the same.
  void CheckCards() {
    std::vector<bool> isThere(_cards.size() - _last.table.DeckCount);
    std::size_t count = 0;
    bool isRight = true;
    auto see = [&](int card, int ordinal) {
      ++count;
      isRight = isRight && ordinal < std::ssize(isThere) && !isThere[ordinal] &&
                (_cards[ordinal] == 0 || _cards[ordinal] == card);
      if (isRight) {
        isThere[ordinal] = true;
        _cards[ordinal] = card;
      }
    };
    auto seeAll = [&](const std::vector<int>& cards, const std::vector<int>& ordinals, int expected) {
      ASSERT_EQ(std::ssize(cards), expected);
      ASSERT_EQ(std::ssize(ordinals), expected);
      for (int i = 0; i < expected; ++i) {
        see(cards[i], ordinals[i]);
      }
    };
    seeAll(_last.table.Release, _last.table.ReleaseOrdinals, _last.table.ReleaseCount);
    for (const auto& player : _last.players) {
      seeAll(*player.Cards, player.CardsOrdinals, player.CardsCount);
    }
    for (const data::TableSlot& slot : _last.table.Table) {
      see(slot.Down, slot.DownOrdinal);
      if (slot.Up) {
        see(*slot.Up, *slot.UpOrdinal);
      }
    }
    EXPECT_TRUE(isRight);
    EXPECT_EQ(count, isThere.size());
  }

  QuarnMatch& _match;
  TableNow _last;
  std::vector<int> _cards;  // by their ordinals
};

void PlayAtRandom(const data::QuarnSettings& settings, core::Random& random) {
  QuarnMatch match(settings, random);
  CardWatcher watcher(match, settings);
  for (int count = 0; !match.Result(); ++count) {
    ASSERT_LT(count, 5000) << "changes";
    if (std::vector<int> acting = match.Acting(); acting.empty()) {
      EXPECT_TRUE(match.GoOn());
    } else {
      while (!MoveAtRandom(match, watcher.Last(), acting[random.Integer(0, std::ssize(acting))], random)) {
      }
    }
    watcher.Look();
  }
  EXPECT_TRUE(match.Acting().empty());
  auto count = [&](Type type) { return std::ranges::count(*match.Result(), type, &Outcome::type); };
  bool isDraw = match.HowItEnded() == data::GameOverOutcome::Draw;
  EXPECT_EQ(std::ssize(*match.Result()), settings.Seats);
  EXPECT_EQ(count(Type::Lose), isDraw ? 0 : 1);
  EXPECT_EQ(count(Type::Draw) > 1, isDraw);
  EXPECT_EQ(count(Type::None), 0);
}

TEST(QuarnMatch, PlaysGamesOfAllKindsToTheEnd) {
  core::Random random(1);
  for (int size : {24, 36, 52}) {
    for (int seats = 2; seats <= std::min(size / 6, 6); ++seats) {
      for (int kind = 0; kind < 160; ++kind) {
        data::QuarnSettings settings;
        settings.Seats = seats;
        settings.DeckSize = size;
        settings.Mode = QuarnGameMode(kind % 2);
        settings.ThrowInMode = ThrowInMode(kind / 2 % 2);
        PlayAtRandom(settings, random);
        ASSERT_FALSE(testing::Test::HasFailure()) << json::ToText(settings, json::HubPayloads);
      }
    }
  }
}

/// Reads cards as in "6♣ 10♥".
std::vector<int> Cards(const std::string& text) {
  std::vector<int> cards;
  std::istringstream stream(text);
  for (std::string word; stream >> word;) {
    for (int code = 0; code < 5 << 8; ++code) {
      if (IsValid(data::AsCard(code)) && ToText(data::AsCard(code)) == word) {
        cards.push_back(code);
      }
    }
  }
  return cards;
}

/// A game with these hands. The last card of the stock or, without one, of the last hand is the trump.
struct Game {
  std::vector<std::string> hands;
  std::string stock{};
  QuarnGameMode mode = QuarnGameMode::Transferring;
  ThrowInMode throwInMode = ThrowInMode::All;

  QuarnMatch Deal() const {
    data::QuarnSettings settings;
    settings.Seats = static_cast<int>(hands.size());
    settings.Mode = mode;
    settings.ThrowInMode = throwInMode;
    std::vector<int> deck;
    for (std::size_t i = 0; i < Cards(hands[0]).size(); ++i) {
      for (const std::string& hand : hands) {
        deck.push_back(Cards(hand).at(i));
      }
    }
    std::ranges::copy(Cards(stock), std::back_inserter(deck));
    settings.DeckSize = 36;
    return {settings, deck};
  }

  std::string Show(const QuarnMatch& match) const {
    TableNow now(match, static_cast<int>(hands.size()));
    std::string text = json::ToText(now.table, json::HubPayloads);
    for (const auto& player : now.players) {
      text += json::ToText(player, json::HubPayloads);
    }
    return text;
  }

  /// Plays moves as in "0 attacks 6♣, 1 beats 6♣ 7♣, 0 passes". Only the last one may be refused: returns why.
  std::string Play(QuarnMatch& match, const std::string& moves) const {
    std::istringstream stream(moves);
    std::string refusal;
    for (std::string move; std::getline(stream, move, ',');) {
      EXPECT_EQ(refusal, "") << "before" << move;
      std::string before = Show(match);
      refusal = Move(match, move);
      EXPECT_EQ(Show(match) == before, !refusal.empty()) << move;
      while (match.GoOn()) {
      }
    }
    return refusal;
  }

  static std::string Move(QuarnMatch& match, const std::string& move) {
    std::istringstream words(move);
    int seat = 0;
    std::string verb;
    std::string rest;
    std::getline(words >> seat >> verb, rest);
    std::vector<int> cards = Cards(rest);
    cards.resize(2);
    return verb == "attacks"     ? match.Attack(seat, cards[0])
           : verb == "beats"     ? match.Defend(seat, cards[0], cards[1])
           : verb == "throws"    ? match.ThrowIn(seat, cards[0])
           : verb == "transfers" ? match.Transfer(seat, cards[0])
           : verb == "takes"     ? match.Take(seat)
                                 : match.Pass(seat);
  }
};

// Player 0 has the lowest of the trumps, which are clubs.
const Game Three{{"6♣ 7♥ 7♦ 9♠", "8♥ 7♠ 10♦ A♣", "8♦ 9♦ 7♣ K♣"}};
const Game FirstBout{{"6♣ 7♥ 7♦ 7♠ 8♥ 8♦", "8♠ 9♥ 9♦ 9♠ 8♣ 7♣"}};
const Game OneCardEach{{"7♣", "9♣", "8♥"}};

TEST(QuarnMatch, RefusesWrongMovesAndChangesNothing) {
  const Game throwIn{Three.hands, "", QuarnGameMode::ThrowIn};
  const Game two{{"7♥ 7♣", "9♥ K♦", "7♠ 8♣"}};
  struct Case {
    const Game& game;
    const char* moves;
    std::string refusal;
  };
  for (const Case& wrong : std::initializer_list<Case>{
           {Three, "1 attacks 8♥", Keys::PlayerStateIsNotAttacker},
           {Three, "0 attacks 8♥", Keys::AttackCardDoesNotExist},
           {Three, "0 throws 7♥", Keys::RoomTableHasNoAnyAttackCard},
           {Three, "0 passes", Keys::RoomTableHasNoAnyAttackCard},
           {Three, "1 takes", Keys::RoomTableHasNoAnyAttackCard},
           {Three, "1 transfers 7♠", Keys::TransferNoAttackCardOnTable},
           {Three, "0 attacks 7♥, 0 attacks 7♦", Keys::RoomTableAlreadyContainsAttackCard},
           {Three, "0 attacks 7♥, 0 throws 9♠", Keys::RoomCheatingDisabled},
           {Three, "0 attacks 7♥, 0 throws 7♠", Keys::AttackCardDoesNotExist},
           {Three, "0 attacks 7♥, 2 throws 7♣", Keys::PlayerStateIsNotAttacker},
           {Three, "0 attacks 7♥, 0 passes", Keys::PassTableIsNotBeatenAndDefenderIsNotTaker},
           {Three, "0 attacks 7♥, 2 beats 7♥ 7♣", Keys::PlayerStateIsNotDefender},
           {Three, "0 attacks 7♥, 1 beats 7♥ 9♠", Keys::DefenceCardDoesNotExist},
           {Three, "0 attacks 7♥, 1 beats 7♦ 10♦", Keys::AttackCardDoesNotExist},
           {Three, "0 attacks 7♥, 1 beats 7♥ 10♦", Keys::RoomCheatingDisabled},
           {Three, "0 attacks 7♥, 1 beats 7♥ 8♥, 1 beats 7♥ A♣", Keys::RoomTableAlreadyHasDefenceCardAtIndex},
           {Three, "0 attacks 7♥, 1 beats 7♥ 8♥, 1 takes", Keys::TakeTableAlreadyBeaten},
           {Three, "0 attacks 7♥, 1 beats 7♥ 8♥, 1 transfers 7♠", Keys::TransferDefenderAlreadyDefending},
           {Three, "0 attacks 7♥, 1 takes, 1 beats 7♥ 8♥", Keys::PlayerStateIsNotDefender},
           {Three, "0 attacks 7♥, 1 transfers 8♥", Keys::TransferWrongCardValue},
           {Three, "0 attacks 7♥, 1 transfers 7♣", Keys::AttackCardDoesNotExist},
           {Three, "0 attacks 7♥, 0 throws 7♦, 1 transfers 7♠, 2 transfers 7♣",
            Keys::TransferNextPlayerDoesntHaveEnoughCards},
           {throwIn, "0 attacks 7♥, 1 transfers 7♠", Keys::RoomTransferringDisabled},
           {FirstBout, "0 attacks 7♥, 0 throws 7♦, 0 throws 7♠, 1 beats 7♠ 8♠, 0 throws 8♥, 0 throws 8♦, 0 throws 6♣",
            Keys::RoomTableHasNoMoreAttackSlots},
           {two, "0 attacks 7♥, 0 throws 7♣, 2 throws 7♠", Keys::AttackDefenderHasNoMoreCards},
           {OneCardEach, "2 attacks 8♥, 0 takes, 1 attacks 9♣, 1 attacks 9♣", Keys::PlayerStateIsNotAttacker},
       }) {
    QuarnMatch match = wrong.game.Deal();
    EXPECT_EQ(wrong.game.Play(match, wrong.moves), wrong.refusal) << wrong.moves;
  }
}

TEST(QuarnMatch, KnowsWhoHasToAct) {
  // Player 0 attacks 1; those beside them are 0 and 2.
  const Game neighbours{{"6♣ 7♥", "8♥ 9♥", "10♦ 10♠", "10♥ K♣"}, "", QuarnGameMode::ThrowIn, ThrowInMode::Neighbours};
  const Game all{neighbours.hands, "", QuarnGameMode::ThrowIn, ThrowInMode::All};
  struct Case {
    const Game& game;
    const char* moves;
    std::vector<int> acting;
  };
  for (const Case& situation : std::initializer_list<Case>{
           {Three, "", {0}},
           {Three, "0 attacks 7♥", {1}},
           {Three, "0 attacks 7♥, 1 transfers 7♠", {2}},
           {Three, "0 attacks 7♥, 1 takes", {0, 2}},
           {Three, "0 attacks 7♥, 1 takes, 0 passes, 2 passes", {2}},
           {Three, "0 attacks 7♥, 1 beats 7♥ 8♥", {0}},
           {Three, "0 attacks 7♥, 1 beats 7♥ 8♥, 0 passes", {2}},
           {Three, "0 attacks 7♥, 1 beats 7♥ 8♥, 0 passes, 2 throws 8♦, 1 beats 8♦ 10♦", {0, 2}},
           {Three, "0 attacks 7♥, 1 beats 7♥ 8♥, 0 passes, 2 passes", {1}},
           {neighbours, "0 attacks 7♥, 1 beats 7♥ 8♥, 0 passes", {2}},
           {all, "0 attacks 7♥, 1 beats 7♥ 8♥, 0 passes", {2, 3}},
           {OneCardEach, "2 attacks 8♥, 0 takes", {1}},  // nobody can throw in more than he could beat
       }) {
    QuarnMatch match = situation.game.Deal();
    EXPECT_EQ(situation.game.Play(match, situation.moves), "");
    EXPECT_EQ(match.Acting(), situation.acting) << situation.moves;
  }
}

/// Or else their clients would offer them buttons, until the table has shown the last card.
TEST(QuarnMatch, AsksNobodyWhoCanDoNothing) {
  struct Case {
    Game game;
    const char* moves;
    const char* last;
    std::vector<State> states;
  };
  using enum State;
  for (const Case& end : std::initializer_list<Case>{
           {OneCardEach, "2 attacks 8♥", "0 takes", {Taker, Passer, Finisher}},
           {OneCardEach, "2 attacks 8♥, 0 takes", "1 attacks 9♣", {Taker, Finisher, Finisher}},
           {FirstBout,
            "0 attacks 7♥, 0 throws 7♦, 0 throws 7♠, 1 beats 7♠ 8♠, 0 throws 8♥, 0 throws 8♦, 1 beats 7♥ 9♥, "
            "1 beats 7♦ 9♦, 1 beats 8♥ 7♣",
            "1 beats 8♦ 8♣",
            {Passer, Defender}},
       }) {
    QuarnMatch match = end.game.Deal();
    EXPECT_EQ(end.game.Play(match, end.moves), "");
    EXPECT_EQ(end.game.Move(match, end.last), "");
    for (std::size_t seat = 0; seat < end.states.size(); ++seat) {
      int number = static_cast<int>(seat);
      EXPECT_EQ(match.ShowSeat(number, number).State, end.states[seat]) << end.last << ", seat " << seat;
    }
  }
}

std::string Results(const QuarnMatch& match) {
  std::string text;
  for (const Outcome& outcome : match.Result().value_or(std::vector<Outcome>())) {
    constexpr const char* Names[] = {"none", "win", "finish", "lose", "draw", "surrender", "timeout", "return"};
    text += (text.empty() ? "" : ", ") + std::to_string(outcome.place) + " " + Names[static_cast<int>(outcome.type)];
  }
  return text;
}

TEST(QuarnMatch, GivesPlacesByWhoIsOutFirst) {
  struct Case {
    Game game;
    const char* moves;
    const char* results;
    data::GameOverOutcome outcome = data::GameOverOutcome::Normal;
  };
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
    EXPECT_EQ(Results(match), end.results) << end.moves;
    EXPECT_EQ(match.HowItEnded(), end.outcome);
  }
}

TEST(QuarnMatch, EndsWhenSomebodyLeaves) {
  QuarnMatch match = Three.Deal();
  match.Leave(1, false);
  EXPECT_EQ(Results(match), "1 win, 3 surrender, 1 win");
  EXPECT_EQ(match.HowItEnded(), data::GameOverOutcome::Surrender);

  match = OneCardEach.Deal();
  OneCardEach.Play(match, "2 attacks 8♥");
  match.Leave(2, false);  // who is out
  EXPECT_EQ(Results(match), "");
  match.Leave(0, true);
  EXPECT_EQ(Results(match), "3 timeout, 2 finish, 1 win");

  match = Three.Deal();
  Three.Play(match, "0 attacks 7♥, 1 beats 7♥ 8♥");
  match.Leave(0, true);  // had nothing to do but to throw in
  EXPECT_EQ(match.Acting(), std::vector{2});
}

TEST(QuarnMatch, ShowsOnlyWhatAPlayerMayKnow) {
  const Game game{{"7♥ 7♦ 7♠ 8♥ 8♦ 6♣", "8♠ 9♥ 9♦ 9♠ 8♣ 7♣"}, "10♥ 10♣"};
  QuarnMatch match = game.Deal();
  game.Play(match, "0 attacks 7♥, 1 beats 7♥ 9♥, 0 passes");
  match.ShowRelease(1);
  for (int receiver : {-1, 0, 1}) {
    data::QuarnRoomGameData table = match.ShowTable(receiver);
    EXPECT_EQ(table.TrumpCard, Cards("10♣")[0]);
    EXPECT_TRUE(table.Deck.empty());
    EXPECT_EQ(table.ReleaseOrdinals.size(), 2);
    EXPECT_EQ(table.ReleaseVisibility, receiver == 1);
    EXPECT_EQ(table.Release, Cards(receiver == 1 ? "7♥ 9♥" : ""));
    for (int seat : {0, 1}) {
      EXPECT_EQ(match.ShowSeat(seat, receiver).Cards.has_value(), seat == receiver);
      EXPECT_EQ(match.ShowSeat(seat, receiver).CardsOrdinals.size(), 6);
    }
  }
}

TEST(QuarnMatch, OpponentsKnowWhatIsWise) {
  const std::string stock = "10♥ 10♣";
  const std::string any = "6♣ 10♦ 10♠ J♠ Q♠ K♠";
  struct Case {
    Game game;
    const char* moves;
    int seat;
    std::string answer;  // the card that is laid, or none
  };
  for (const Case& situation : std::initializer_list<Case>{
           {{{"6♣ 7♣ 9♥ 8♦ K♦ A♠", "8♣ 10♦ 10♠ J♠ Q♠ K♠"}, stock}, "", 0, "8♦"},
           {{{any, "A♠ Q♦ 7♣ J♦ 8♥ 9♥"}, stock}, "0 attacks 10♦", 1, "J♦"},
           {{{any, "A♣ 6♦ 7♦ 8♥ 9♥ J♥"}, stock}, "0 attacks K♠", 1, ""},  // for an ace of trumps
           {{{any, "A♣ 10♥ Q♦ 8♥ 9♥ J♥"}, stock}, "0 attacks 10♦", 1, "10♥"},
           {{{"7♦ 7♥ 6♣ J♠ Q♠ K♠", "8♦ 8♥ 9♥ 9♦ J♥ J♦"}, stock}, "0 attacks 7♦, 1 beats 7♦ 8♦", 0, "7♥"},
           {{{"7♦ 7♣ 6♣ J♠ Q♠ K♠", "8♦ 8♥ 9♥ 9♦ J♥ J♦"}, stock}, "0 attacks 7♦, 1 takes", 0, ""},
           {{{"8♥ 9♠", "7♥ A♣"}}, "", 1, "A♣"},  // which is taken, so that the seven is the last card
       }) {
    QuarnMatch match = situation.game.Deal();
    situation.game.Play(match, situation.moves);
    std::vector<data::Card> before = match.ShowTable(-1).GetTableCards();
    core::Random random(1);
    EXPECT_TRUE(match.PlayFor(situation.seat, random));
    std::string answer;
    for (data::Card card : match.ShowTable(-1).GetTableCards()) {
      answer += std::ranges::find(before, card) == before.end() ? ToText(card) : "";
    }
    EXPECT_EQ(answer, situation.answer) << situation.game.hands[situation.seat];
  }
}

/// Which part of some games for two the first player wins. Both ways to move are called with a match, a seat and
/// chance.
double ShareOfWins(const auto& first, const auto& second) {
  constexpr int Games = 400;
  core::Random random(1);
  data::QuarnSettings settings;
  settings.Seats = 2;
  settings.DeckSize = 36;
  double won = 0;
  for (int i = 0; i < Games; ++i) {
    settings.Mode = QuarnGameMode(i % 2);
    QuarnMatch match(settings, random);
    while (!match.Result()) {
      std::vector<int> acting = match.Acting();
      if (acting.empty()) {
        match.GoOn();
      } else if (acting[0] == 0) {
        first(match, 0, random);
      } else {
        second(match, 1, random);
      }
    }
    won += (*match.Result())[0].type == Type::Win;
  }
  return won / Games;
}

TEST(QuarnMatch, OpponentsPlayBetterThanChanceAndWorseIfTheyJustPlayAlong) {
  auto play = [](QuarnMatch& match, int seat, core::Random& random) { EXPECT_TRUE(match.PlayFor(seat, random)); };
  auto playAlong = [](QuarnMatch& match, int seat, core::Random& random) {
    EXPECT_TRUE(match.PlayCasually(seat, random));
  };
  auto playAtRandom = [](QuarnMatch& match, int seat, core::Random& random) {
    MoveAtRandom(match, TableNow(match, 2), seat, random);
  };
  EXPECT_GT(ShareOfWins(play, playAtRandom), 0.9);
  double share = ShareOfWins(playAlong, play);
  EXPECT_GT(share, 0.2);
  EXPECT_LT(share, 0.45);
}

}  // namespace

}  // namespace service
