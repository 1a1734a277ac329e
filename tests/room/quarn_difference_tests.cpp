/*
 * Hands an older and a newer room update to the processor and compares the steps that a card table
 * hears with an expected line of text. Between passes the two updates on, Now runs the queue
 * without letting time pass, and CardTable writes a word or two into its story for each step. Now
 * also empties the story, so an expectation covers just what happened since the previous call. A
 * table that says it is busy holds steps back in the queue, which the last test uses.
 */
#include <fmt/format.h>
#include <gtest/gtest.h>

#include "room_test.h"

namespace client {

namespace {

using data::QuarnGame;
using State = data::QuarnRoomPlayerGameplayState;
using CardLobby = data::LobbyRoomUpdateData<QuarnGame>;

// These must agree with ToText, because the expected stories contain its output: 0x106 appears
// there as 7♣, 0x107 as 8♣ and 0x108 as 9♣.
constexpr int Seven = 0x106;  // of clubs, as are the others
constexpr int Eight = 0x107;
constexpr int Nine = 0x108;

/// A table of three in the middle of a game. The second is this player.
template <class Update>
Update MiddleOfGame() {
  Update update;
  update.GameId = "game";
  // The enum is taken from the field itself, so one template can fill both lobby and tournament
  // updates.
  update.RoomState = decltype(update.RoomState)::Gameplay;
  update.GameData = {.DeckCount = 20};
  for (int id = 1; id <= 3; ++id) {
    auto& player = update.Players.emplace_back();
    player.Id = id;
    player.GameData = {.CardsCount = 5, .State = State::Defender};
  }
  // Only this player gets card values. Their number is the 2 in "pending 0/2"; CardsCount stays 5
  // and is not what that text counts.
  update.Players[1].GameData->Cards = {Seven, Eight};
  return update;
}

/// Writes down the steps that it hears.
class CardTable : public Service,
                  public IRoomStateActionsHandler<QuarnGame>,
                  public IQuarnCardsActionsHandler,
                  public IQuarnStateCheckActionsHandler {
 public:
  // While this is set, the three StartAllowed methods below refuse. A release then stays in the
  // queue, along with whatever was queued after it.
  bool isBusy = false;
  std::string story;

  void OnNewRoomUpdateData(const RoomUpdate<QuarnGame>&) override { Tell("new"); }
  void OnTableCreatedOrReset(const RoomUpdate<QuarnGame>&) override { Tell("reset"); }
  void OnGameplayEntered(const RoomUpdate<QuarnGame>&) override { Tell("enter"); }
  void OnGameOver(const RoomUpdate<QuarnGame>&) override { Tell("over"); }
  void OnGameResults(const RoomUpdate<QuarnGame>&) override { Tell("results"); }
  void OnPlayerWin(const RoomUpdate<QuarnGame>&) override { Tell("win"); }
  void OnValidateRoomState(const RoomUpdate<QuarnGame>&) override { Tell("validate"); }
  bool GameOverStartAllowed() override { return !isBusy; }

  void OnCardMove(data::Card card, std::optional<data::Card> down, std::int64_t playerId) override {
    // The lower card is named only if there is one: "1:7♣" for a card in a new slot, "2:8♣ on 7♣"
    // for one that covers another.
    Tell(fmt::format("{}:{}{}", playerId, ToText(card), down ? " on " + ToText(*down) : ""));
  }
  void OnCardsRelease(const std::vector<DealtCard>& cards) override { Tell("release" + Deal(cards)); }
  void OnPlayerTake(const std::vector<DealtCard>& cards, int count, std::int64_t takerId) override {
    Tell(fmt::format("{} takes {}{}", takerId, count, Deal(cards)));
  }
  bool CardsReleaseStartAllowed() override { return !isBusy; }
  bool PlayerTakeStartAllowed() override { return !isBusy; }

  void OnValidateTableSlots(const std::vector<data::TableSlot>& table, const std::vector<int>& selfCards) override {
    Tell(fmt::format("pending {}/{}", table.size(), selfCards.size()));
  }

 private:
  void Tell(const std::string& step) { story += (story.empty() ? "" : ", ") + step; }

  static std::string Deal(const std::vector<DealtCard>& cards) {
    std::string text;
    for (const DealtCard& card : cards) {
      // A card without a value becomes a question mark. Each entry begins with a space, so the
      // text can directly follow "release" or a count, and an empty list adds nothing.
      text += fmt::format(" {}:{}", card.playerId, card.card ? data::ToText(data::AsCard(*card.card)) : "?");
    }
    return text;
  }
};

struct QuarnDifference : testing::Test {
  // Has to stay the first member, since the references below are fetched from it while the fixture
  // is being built.
  RoomTest<QuarnGame> test{[](Scope& scope) { scope.Singleton<CardTable>(); }};
  CardTable& table = test.Get<CardTable>();
  ProcessingGameActionsQueue& queue = test.Get<ProcessingGameActionsQueue>();
  QuarnGameRoomUpdateProcessor& processor = test.Get<QuarnGameRoomUpdateProcessor>();

  QuarnDifference() {
    auto& room = test.Get<RoomDataModelOf<QuarnGame>>();
    // Makes the second player of MiddleOfGame the one on this client, so that his two cards are
    // counted as pending.
    room.SetSelfPlayerId(2);
    data::RoomSettingsOf<QuarnGame> settings;
    settings.SpecificGameSettings.DeckSize = 36;
    room.UpdateRoomSettings(settings);
    processor.RoomStateActionsHandlers.Add(&table);
    processor.CardsActionsHandlers.Add(&table);
    processor.StateCheckActionsHandlers.Add(&table);
  }

  template <class Update>
  std::string Between(const Update& before, const Update& after) {
    // The newer update goes first here, the other way round than in Between. Both are copied, so a
    // test can go on changing its own objects.
    processor.FindRoomUpdateStateDifference(std::make_shared<Update>(after), std::make_shared<Update>(before));
    return Now();
  }

  std::string Now() {
    // Zero seconds run whatever no delay or condition holds back. What is held back stays queued
    // for a later call.
    queue.ExecuteActions(0);
    return std::exchange(table.story, {});
  }
};

TEST_F(QuarnDifference, FollowsTheGame) {
  auto now = MiddleOfGame<CardLobby>();
  processor.FindRoomUpdateStateDifference(std::make_shared<CardLobby>(now), nullptr);
  EXPECT_EQ(Now(), "new, reset");

  CardLobby before;
  auto player = [&](int id) -> auto& { return *now.Players[id - 1].GameData; };
  // Changes add up from step to step. The copy must be made before the change, or both updates
  // would be equal.
  auto next = [&](auto change) {
    before = now;
    change();
    return Between(before, now);
  };
  EXPECT_EQ(next([] {}), "new, pending 0/2, validate");
  EXPECT_EQ(next([&] {
              now.GameData->Table = {{.Down = Seven}};
              --player(1).CardsCount;
            }),
            "new, pending 1/2, 1:7♣, validate");
  EXPECT_EQ(next([&] {
              now.GameData->Table[0].Up = Eight;
              --player(2).CardsCount;
            }),
            "new, pending 1/2, 2:8♣ on 7♣, validate");
  // With 36 cards, a deck of 20 means that 16 are dealt, and a deck of 17 that 19 are. So the new
  // ordinals are 16, 17 and 18, which belong to players 1, 2 and 1. The 17 is second in its list,
  // as the nine is in Cards, so that card has a value. Ordinals 1 and 2 are older and must not
  // appear.
  EXPECT_EQ(next([&] {  // as ordinals tell, this player draws between two cards of another
              now.GameData->Table.clear();
              now.GameData->ReleaseCount = 2;
              now.GameData->DeckCount = 17;
              player(1).CardsOrdinals = {18, 1, 16};
              player(2).CardsOrdinals = {2, 17};
              player(2).Cards = {Seven, Nine};
            }),
            "new, pending 0/2, release 1:? 2:9♣ 1:?, validate");
  EXPECT_EQ(next([&] {
              now.GameData->Table = {{.Down = Eight}};
              --player(3).CardsCount;
              player(1).State = State::Taker;
            }),
            "new, pending 1/2, 3:8♣, validate");
  // Player 1 had 5 cards, played one and now has 8, so he takes 8 - 4 = 4. He is the Taker only in
  // the earlier update. The deck stays at 17, so no drawn cards are listed.
  EXPECT_EQ(next([&] {
              now.GameData->Table.clear();
              player(1) = {.CardsCount = 8, .State = State::Defender};
            }),
            "new, pending 0/2, 1 takes 4, validate");
  // A jump by two cards is not split into moves. The reset replaces them, and no validation
  // follows it.
  EXPECT_EQ(next([&] {
              now.GameData->Table = {{.Down = Seven}, {.Down = Eight}};
              --player(1).CardsCount;
              --player(2).CardsCount;
            }),
            "new, pending 2/2, reset")
      << "one card is laid at a time";
  EXPECT_EQ(next([&] { now.GameOver.emplace(); }), "new, pending 2/2, over, results");
  EXPECT_EQ(next([&] { now.GameId = ""; }), "new, reset");
}

TEST_F(QuarnDifference, FollowsTheRoom) {
  auto playing = MiddleOfGame<CardLobby>();
  CardLobby waiting = playing, checking = playing;
  waiting.RoomState = data::LobbyRoomState::Waiting;
  checking.RoomState = data::LobbyRoomState::Checking;
  EXPECT_EQ(Between(waiting, checking), "new, pending 0/2, validate");
  EXPECT_EQ(Between(checking, playing), "new, pending 0/2, enter, validate");
  EXPECT_EQ(Between(playing, waiting), "new, pending 0/2, reset");

  using Tournament = data::TournamentRoomUpdateData<QuarnGame>;
  auto before = MiddleOfGame<Tournament>();
  before.RoomType = data::RoomType::Tournament;
  Tournament after = before;
  after.GameResult.emplace();
  EXPECT_EQ(Between(before, after), "new, pending 0/2, over, win");
  // The result was already there in the previous comparison. That everybody is a Finisher now is
  // the only difference, and it turns the win into results.
  for (auto& player : after.Players) {
    player.GameData->State = State::Finisher;
  }
  EXPECT_EQ(Between(before, after), "new, pending 0/2, over, results");
}

TEST_F(QuarnDifference, ShowsAnEndThatCameWhileTheLineWasDown) {
  // Without an earlier update, the processor can only go by what it remembers from previous calls,
  // so the order of the calls in this test matters.
  auto afterBreak = [this]<class Update>(const Update& update) {
    processor.FindRoomUpdateStateDifference(std::make_shared<Update>(update), nullptr);
    return Now();
  };
  auto playing = MiddleOfGame<CardLobby>();
  CardLobby over = playing;
  over.GameOver.emplace();
  EXPECT_EQ(afterBreak(over), "new, reset") << "of a game that was never seen here";
  // The steps don't matter here. The call lets the processor see this game while it is still
  // running.
  afterBreak(playing);
  EXPECT_EQ(afterBreak(over), "new, reset, over, results");
  EXPECT_EQ(afterBreak(over), "new, reset") << "it was shown";
  over.GameId = "next game";
  EXPECT_EQ(afterBreak(over), "new, reset") << "nobody knows whether he was there";
  CardLobby checking = playing;
  checking.GameId = "";
  afterBreak(checking);
  EXPECT_EQ(afterBreak(over), "new, reset, over, results") << "it has begun during the break, too";

  auto stage = MiddleOfGame<data::TournamentRoomUpdateData<QuarnGame>>();
  stage.RoomType = data::RoomType::Tournament;
  afterBreak(stage);
  stage.GameResult.emplace();
  EXPECT_EQ(afterBreak(stage), "new, reset, over, win");
  EXPECT_EQ(afterBreak(stage), "new, reset");
  // The win of this game has been shown, but that must not suppress the results that come later.
  stage.GameOver.emplace();
  EXPECT_EQ(afterBreak(stage), "new, reset, over, results") << "the others have finished, too";
}

TEST_F(QuarnDifference, WaitsForTheTable) {
  auto before = MiddleOfGame<CardLobby>();
  CardLobby after = before;
  before.GameData->Table = {{.Down = Seven}};
  // The deck count is the same in both updates, so nobody draws and the release is told without
  // cards.
  after.GameData->ReleaseCount = 1;
  // The release has to ask the table and is refused. The validation asks nothing, yet must not
  // overtake it, while "new" and "pending" are told before the wait.
  table.isBusy = true;
  EXPECT_EQ(Between(before, after), "new, pending 0/2");
  EXPECT_EQ(Now(), "");
  table.isBusy = false;
  EXPECT_EQ(Now(), "release, validate");
}

}  // namespace

}  // namespace client
