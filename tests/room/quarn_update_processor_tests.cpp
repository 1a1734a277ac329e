/*
 * Checks which steps the update processor derives from a change of the room, and their order. A
 * test changes a copy of a game in progress and gives both versions to the processor; TakeSteps
 * then runs the queued actions with no time passing, and CardTableRecorder logs its callbacks as
 * short texts joined by commas. Taking the steps clears the log, so expectations don't overlap.
 * Where the earlier version is null, as after a reconnect, the result depends on what the same
 * processor was given before.
 */
#include <fmt/format.h>
#include <gtest/gtest.h>

#include "test_room.h"

namespace client {

namespace {

using data::QuarnGame;
using State = data::QuarnRoomPlayerGameplayState;
using QuarnLobbyUpdate = data::LobbyRoomUpdateData<QuarnGame>;

// The expected logs rely on how ToText prints these values, such as 7♣ for 0x106 and 9♣ for 0x108.
constexpr int Seven = 0x106;  // all of them are clubs
constexpr int Eight = 0x107;
constexpr int Nine = 0x108;

/// Creates a game in progress with three players. The second one plays on this client.
template <class Update>
Update MakeMidGameUpdate() {
  Update update;
  update.GameId = "game";
  // Naming the enum through the field lets the template work for lobby and tournament updates
  // alike.
  update.RoomState = decltype(update.RoomState)::Gameplay;
  update.GameData = {.DeckCount = 20};
  for (int id = 1; id <= 3; ++id) {
    auto& player = update.Players.emplace_back();
    player.Id = id;
    player.GameData = {.CardsCount = 5, .State = State::Defender};
  }
  // The other players have a CardsCount but no values. The tests see these two cards as the second
  // number of "pending 0/2".
  update.Players[1].GameData->Cards = {Seven, Eight};
  return update;
}

/// Records the steps that it receives.
class CardTableRecorder : public Service,
                          public IRoomStateActionsHandler<QuarnGame>,
                          public IQuarnCardsActionsHandler,
                          public IQuarnStateCheckActionsHandler {
 public:
  // Makes the recorder refuse the start of a release, a take or a game over. It has no effect on
  // single card moves, for which there is no such question.
  bool isBusy = false;
  std::string eventLog;

  void OnNewRoomUpdateData(const RoomUpdate<QuarnGame>&) override { Record("new"); }
  void OnTableCreatedOrReset(const RoomUpdate<QuarnGame>&) override { Record("reset"); }
  void OnGameplayEntered(const RoomUpdate<QuarnGame>&) override { Record("enter"); }
  void OnGameOver(const RoomUpdate<QuarnGame>&) override { Record("over"); }
  void OnGameResults(const RoomUpdate<QuarnGame>&) override { Record("results"); }
  void OnPlayerWin(const RoomUpdate<QuarnGame>&) override { Record("win"); }
  void OnValidateRoomState(const RoomUpdate<QuarnGame>&) override { Record("validate"); }
  bool GameOverStartAllowed() override { return !isBusy; }

  void OnCardMove(data::Card card, std::optional<data::Card> down, std::int64_t playerId) override {
    // Gives "3:8♣" for a card that starts a slot and "2:8♣ on 7♣" for one that is put on another
    // card.
    Record(fmt::format("{}:{}{}", playerId, ToText(card), down ? " on " + ToText(*down) : ""));
  }
  void OnCardsRelease(const std::vector<DealtCard>& cards) override { Record("release" + FormatDealtCards(cards)); }
  void OnPlayerTake(const std::vector<DealtCard>& cards, int count, std::int64_t takerId) override {
    Record(fmt::format("{} takes {}{}", takerId, count, FormatDealtCards(cards)));
  }
  bool CardsReleaseStartAllowed() override { return !isBusy; }
  bool PlayerTakeStartAllowed() override { return !isBusy; }

  void OnValidateTableSlots(const std::vector<data::TableSlot>& table, const std::vector<int>& selfCards) override {
    Record(fmt::format("pending {}/{}", table.size(), selfCards.size()));
  }

 private:
  // The comma goes before every step but the first, so an empty log stays an empty string and can
  // be compared with "".
  void Record(const std::string& step) { eventLog += (eventLog.empty() ? "" : ", ") + step; }

  static std::string FormatDealtCards(const std::vector<DealtCard>& cards) {
    std::string text;
    for (const DealtCard& card : cards) {
      // The card has no value if this client can't see it. The leading space separates the entries
      // from each other and from the word or count before them.
      text += fmt::format(" {}:{}", card.playerId, card.card ? data::ToText(data::AsCard(*card.card)) : "?");
    }
    return text;
  }
};

struct QuarnUpdateProcessor : testing::Test {
  // The recorder must be installed in the room's scope before it is fetched below. As members are
  // initialized in the order of their declaration, this one has to come first.
  TestRoom<QuarnGame> test{[](Scope& scope) { scope.Singleton<CardTableRecorder>(); }};
  CardTableRecorder& table = test.Get<CardTableRecorder>();
  ProcessingGameActionsQueue& queue = test.Get<ProcessingGameActionsQueue>();
  QuarnGameRoomUpdateProcessor& processor = test.Get<QuarnGameRoomUpdateProcessor>();

  QuarnUpdateProcessor() {
    auto& room = test.Get<RoomDataModelOf<QuarnGame>>();
    // Must match the position that MakeMidGameUpdate gives cards to: Players[1] has the ID 2.
    room.SetSelfPlayerId(2);
    data::RoomSettingsOf<QuarnGame> settings;
    settings.SpecificGameSettings.DeckSize = 36;
    room.UpdateRoomSettings(settings);
    processor.RoomStateActionsHandlers.Add(&table);
    processor.CardsActionsHandlers.Add(&table);
    processor.StateCheckActionsHandlers.Add(&table);
  }

  template <class Update>
  std::string StepsBetween(const Update& before, const Update& after) {
    // The processor expects the newer update first. It gets copies, so changes that a test makes
    // later can't reach an update that it was given earlier.
    processor.FindRoomUpdateStateDifference(std::make_shared<Update>(after), std::make_shared<Update>(before));
    return TakeSteps();
  }

  std::string TakeSteps() {
    // No time passes, so only steps that nothing holds back are run. The others remain queued, and
    // the next call can still return them.
    queue.ExecuteActions(0);
    return std::exchange(table.eventLog, {});
  }
};

TEST_F(QuarnUpdateProcessor, FollowsTheGame) {
  auto current = MakeMidGameUpdate<QuarnLobbyUpdate>();
  processor.FindRoomUpdateStateDifference(std::make_shared<QuarnLobbyUpdate>(current), nullptr);
  EXPECT_EQ(TakeSteps(), "new, reset");

  QuarnLobbyUpdate before;
  auto player = [&](int id) -> auto& { return *current.Players[id - 1].GameData; };
  // The current update keeps all earlier changes, so the numbers in a step depend on the steps
  // above it. Saving the old state has to come before the change.
  auto stepsAfter = [&](auto change) {
    before = current;
    change();
    return StepsBetween(before, current);
  };
  EXPECT_EQ(stepsAfter([] {}), "new, pending 0/2, validate");
  EXPECT_EQ(stepsAfter([&] {
              current.GameData->Table = {{.Down = Seven}};
              --player(1).CardsCount;
            }),
            "new, pending 1/2, 1:7♣, validate");
  EXPECT_EQ(stepsAfter([&] {
              current.GameData->Table[0].Up = Eight;
              --player(2).CardsCount;
            }),
            "new, pending 1/2, 2:8♣ on 7♣, validate");
  // The deck shrinks from 20 to 17 of 36 cards, so the number of dealt cards grows from 16 to 19
  // and the ordinals 16, 17 and 18 are new. In their order, the cards go to players 1, 2 and 1.
  // Cards and CardsOrdinals run in parallel: 17 and the nine are both second. The seven, with
  // ordinal 2, was there before and is not announced.
  EXPECT_EQ(stepsAfter([&] {  // according to the ordinals, this player draws between two cards of another player
              current.GameData->Table.clear();
              current.GameData->ReleaseCount = 2;
              current.GameData->DeckCount = 17;
              player(1).CardsOrdinals = {18, 1, 16};
              player(2).CardsOrdinals = {2, 17};
              player(2).Cards = {Seven, Nine};
            }),
            "new, pending 0/2, release 1:? 2:9♣ 1:?, validate");
  // Becoming the Taker causes no step of its own. It matters for the next change, in which the
  // table is emptied without a higher ReleaseCount.
  EXPECT_EQ(stepsAfter([&] {
              current.GameData->Table = {{.Down = Eight}};
              --player(3).CardsCount;
              player(1).State = State::Taker;
            }),
            "new, pending 1/2, 3:8♣, validate");
  // The count is the growth of the hand: 5 - 1 = 4 cards before, 8 now, so 4 are taken. As the
  // deck count stays the same, the text lists no drawn cards after it.
  EXPECT_EQ(stepsAfter([&] {
              current.GameData->Table.clear();
              player(1) = {.CardsCount = 8, .State = State::Defender};
            }),
            "new, pending 0/2, 1 takes 4, validate");
  // Two slots appear at once, so the table is reset instead of being told two moves. Note that the
  // log ends there, without "validate".
  EXPECT_EQ(stepsAfter([&] {
              current.GameData->Table = {{.Down = Seven}, {.Down = Eight}};
              --player(1).CardsCount;
              --player(2).CardsCount;
            }),
            "new, pending 2/2, reset")
      << "players can only play one card at a time";
  EXPECT_EQ(stepsAfter([&] { current.GameOver.emplace(); }), "new, pending 2/2, over, results");
  EXPECT_EQ(stepsAfter([&] { current.GameId = ""; }), "new, reset");
}

TEST_F(QuarnUpdateProcessor, FollowsTheRoom) {
  auto playing = MakeMidGameUpdate<QuarnLobbyUpdate>();
  QuarnLobbyUpdate waiting = playing, checking = playing;
  waiting.RoomState = data::LobbyRoomState::Waiting;
  checking.RoomState = data::LobbyRoomState::Checking;
  EXPECT_EQ(StepsBetween(waiting, checking), "new, pending 0/2, validate");
  EXPECT_EQ(StepsBetween(checking, playing), "new, pending 0/2, enter, validate");
  // Going back from the game to waiting is answered with a reset, while the two steps forward end
  // with a validation.
  EXPECT_EQ(StepsBetween(playing, waiting), "new, pending 0/2, reset");

  using Tournament = data::TournamentRoomUpdateData<QuarnGame>;
  auto before = MakeMidGameUpdate<Tournament>();
  before.RoomType = data::RoomType::Tournament;
  Tournament after = before;
  after.GameResult.emplace();
  EXPECT_EQ(StepsBetween(before, after), "new, pending 0/2, over, win, validate") << "the others play on";
  // The result stays set from the comparison above. Only the states of the players differ, and
  // with all of them finished, results replace the win.
  for (auto& player : after.Players) {
    player.GameData->State = State::Finisher;
  }
  EXPECT_EQ(StepsBetween(before, after), "new, pending 0/2, over, results");
}

TEST_F(QuarnUpdateProcessor, ShowsAGameOverMissedWhileDisconnected) {
  // It is a template because the test sends lobby updates first and tournament updates later,
  // through the same processor.
  auto stepsAfterReconnect = [this]<class Update>(const Update& update) {
    processor.FindRoomUpdateStateDifference(std::make_shared<Update>(update), nullptr);
    return TakeSteps();
  };
  auto playing = MakeMidGameUpdate<QuarnLobbyUpdate>();
  QuarnLobbyUpdate over = playing;
  over.GameOver.emplace();
  EXPECT_EQ(stepsAfterReconnect(over), "new, reset") << "the client has never seen this game";
  // The returned steps are ignored on purpose. What counts is that the processor has now seen this
  // game running, which makes the same game over worth showing in the next line.
  stepsAfterReconnect(playing);
  EXPECT_EQ(stepsAfterReconnect(over), "new, reset, over, results");
  EXPECT_EQ(stepsAfterReconnect(over), "new") << "the result has already been shown";
  // Only the ID changes. The game that was seen running is another one, so its end can't be
  // concluded from this update.
  over.GameId = "next game";
  EXPECT_EQ(stepsAfterReconnect(over), "new, reset") << "the player may not have taken part in this game";
  QuarnLobbyUpdate checking = playing;
  checking.GameId = "";
  stepsAfterReconnect(checking);
  EXPECT_EQ(stepsAfterReconnect(over), "new, reset, over, results")
      << "the game also began while the client was disconnected";

  auto stage = MakeMidGameUpdate<data::TournamentRoomUpdateData<QuarnGame>>();
  stage.RoomType = data::RoomType::Tournament;
  stepsAfterReconnect(stage);
  stage.GameResult.emplace();
  EXPECT_EQ(stepsAfterReconnect(stage), "new, reset, over, win");
  EXPECT_EQ(stepsAfterReconnect(stage), "new, reset");
  // GameResult is still set and its win was shown before. The end of the whole game is news
  // nevertheless and leads to results.
  stage.GameOver.emplace();
  EXPECT_EQ(stepsAfterReconnect(stage), "new, reset, over, results") << "the other players have finished, too";
}

TEST_F(QuarnUpdateProcessor, WaitsForTheTable) {
  auto before = MakeMidGameUpdate<QuarnLobbyUpdate>();
  QuarnLobbyUpdate after = before;
  before.GameData->Table = {{.Down = Seven}};
  // The deck count doesn't change, so nobody draws cards and the text is just "release".
  after.GameData->ReleaseCount = 1;
  // Steps that come before the release are still told. The release is refused, and the validation
  // waits behind it although the recorder has no say in when that may start.
  table.isBusy = true;
  EXPECT_EQ(StepsBetween(before, after), "new, pending 0/2");
  // Asking again changes nothing as long as the table is busy, and the refused release must not
  // get lost.
  EXPECT_EQ(TakeSteps(), "");
  table.isBusy = false;
  EXPECT_EQ(TakeSteps(), "release, validate");
}

}  // namespace

}  // namespace client
