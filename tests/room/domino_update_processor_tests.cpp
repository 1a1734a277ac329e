/*
 * Checks how the change between two lobby updates is split into an ordered list of table events.
 * Each check alters current in a callback; ProcessChange() has the result compared with the
 * earlier copy, or with null after a reconnect, and runs the queued actions. TableRecorder, added
 * to four handler lists, turns the calls into one line of text, and TakeSteps() strips its usual
 * start and end. The checks of a test build on each other, as current and the processor live as
 * long as the fixture.
 */
#include <fmt/format.h>
#include <gtest/gtest.h>

#include "test_room.h"

namespace client {

namespace {

using data::DominoGame;
using data::DominoGameMode;
using data::DominoTileSchema;
using enum data::DominoRoomPlayerGameplayState;
using data::DominoRoomTeamGameplayState;
using LobbyUpdate = data::LobbyRoomUpdateData<DominoGame>;
using Hand = std::vector<DominoTileSchema>;

/// Parses a text such as "6|1 2|2".
Hand ParseTiles(const std::string& text) {
  Hand tiles;
  for (std::size_t i = 0; i < text.size(); i += 4) {
    // Reads the digits at i and i + 2 and skips the separators, so the second tile of 6|1 2|2
    // comes from positions 4 and 6. Ends with two digits don't fit this format, and an empty text
    // gives no tiles.
    tiles.push_back({.FirstEnd = text[i] - '0', .SecondEnd = text[i + 2] - '0'});
  }
  return tiles;
}

/// Records the steps that it receives.
class TableRecorder : public Service,
                      public IRoomStateActionsHandler<DominoGame>,
                      public IDominoRoomStateActionsHandler,
                      public IDominoTilesActionsHandler,
                      public IDominoStateCheckActionsHandler {
 public:
  std::string eventLog;
  double passSeconds = 0;

  void OnNewRoomUpdateData(const RoomUpdate<DominoGame>&) override { eventLog = "new"; }
  void OnTableCreatedOrReset(const RoomUpdate<DominoGame>&) override { Record("reset"); }
  void OnGameOver(const RoomUpdate<DominoGame>&) override { Record("over"); }
  void OnGameResults(const RoomUpdate<DominoGame>&) override { Record("results"); }
  void OnValidateRoomState(const RoomUpdate<DominoGame>&) override { Record("validate"); }

  void OnRoundStarted(const Update&) override { Record("round"); }
  void OnRoundEnded(const Update&) override { Record("end"); }
  void OnPostRoundEnded(const Update&) override { Record("after end"); }
  void OnScoreResultsUpdated(const Update&) override { Record("scores"); }
  void OnScoreResultsShown() override { Record("show"); }
  // sync is the total that the team should have after this score. It is written after the equals
  // sign, or left out when it has no value.
  void OnTeamScored(int score, int team, bool roundEnded, std::optional<int> sync) override {
    Record(
        fmt::format("team {} +{}{}{}", team, score, roundEnded ? " end" : "", sync ? fmt::format("={}", *sync) : ""));
  }
  void OnPlayerPassed(std::int64_t playerId) override {
    Record(fmt::format("{} passes", playerId));
    _queue->AccumulateDelay(passSeconds);
  }

  void OnTileMove(std::int64_t playerId, const DominoTileSchema& tile, std::optional<int> parent,
                  bool isLast) override {
    // -1 stands for a tile without a parent, and an exclamation mark for isLast.
    Record(fmt::format("{}:{}@{}{}", playerId, tile.ToText(), parent.value_or(-1), isLast ? "!" : ""));
  }
  void OnSelfPlayerMoveWaitingStarted(bool isLeader, bool isRepeated) override {
    Record(fmt::format("{}{}", isLeader ? "lead" : "lay", isRepeated ? " again" : ""));
  }
  void OnBoneyardDraw(std::int64_t playerId, int slot, const std::optional<DominoTileSchema>& tile,
                      data::DominoRoomPlayerGameplayState) override {
    // The tile is written only if it is known: 1 draws 2:5|5 for the own hand, but 2 draws 0 for
    // the other one.
    Record(fmt::format("{} draws {}{}", playerId, slot, tile ? ":" + tile->ToText() : ""));
  }
  void OnBoneyardShow(const Hand& fate) override { Record(fmt::format("draw {}", fate.size())); }
  void OnPostTilesAction() override { Record("done"); }
  void OnValidatePendingMove(const std::vector<data::DominoTableTileSchema>&, const Hand& tiles) override {
    Record(fmt::format("pending {}", tiles.size()));
  }

 private:
  void Record(const std::string& step) { eventLog += ", " + step; }

  Inject<ProcessingGameActionsQueue> _queue;
};

/// Two players in the middle of a round. The first one plays on this client.
struct DominoUpdateProcessor : testing::Test {
  TestRoom<DominoGame> test{[](Scope& scope) { scope.Singleton<TableRecorder>(); }};
  TableRecorder& table = test.Get<TableRecorder>();
  ProcessingGameActionsQueue& queue = test.Get<ProcessingGameActionsQueue>();
  DominoGameRoomUpdateProcessor& processor = test.Get<DominoGameRoomUpdateProcessor>();
  LobbyUpdate current;
  // Both pointers lead into current.Players and are set once, so a test that resizes the vector
  // must not use them afterwards.
  data::DominoRoomPlayerGameData* self = nullptr;
  data::DominoRoomPlayerGameData* other = nullptr;

  DominoUpdateProcessor() {
    processor.RoomStateActionsHandlers.Add(&table);
    processor.DominoRoomStateActionsHandlers.Add(&table);
    processor.TilesActionsHandlers.Add(&table);
    processor.StateCheckActionsHandlers.Add(&table);
    test.Get<RoomDataModelOf<DominoGame>>().SetSelfPlayerId(1);
    SetMode(DominoGameMode::Classic);

    current.GameId = "game";
    current.RoomState = data::LobbyRoomState::Gameplay;
    current.GameData = {.RoundNumber = 1,
                        .Table = {{.Tile = ParseTiles("6|6")[0]}},
                        .Boneyard = std::vector<data::DominoBoneyardSlotSchema>(3),
                        .Teams = {{.TeamNumber = 1, .Score = 10}, {.TeamNumber = 2, .Score = 20}}};
    current.Players.resize(2);
    current.Players[0].Id = 1;
    current.Players[0].GameData = {.State = Cuckold, .TeamNumber = 1, .HandSize = 2, .Hand = ParseTiles("6|1 2|2")};
    current.Players[1].Id = 2;
    current.Players[1].GameData = {.State = Attacker, .TeamNumber = 2, .HandSize = 2};
    self = &*current.Players[0].GameData;
    other = &*current.Players[1].GameData;
  }

  void SetMode(DominoGameMode mode) {
    data::RoomSettingsOf<DominoGame> settings;
    settings.SpecificGameSettings = {.Mode = mode, .TargetScore = 100};
    test.Get<RoomDataModelOf<DominoGame>>().UpdateRoomSettings(settings);
  }

  /// Returns the steps that a change causes, except for those that every update causes.
  std::string StepsAfter(const std::function<void()>& change) {
    // The copy is an argument and thus made before ProcessChange() calls change.
    return ProcessChange(std::make_shared<LobbyUpdate>(current), change);
  }

  /// Like StepsAfter(), but as if the connection had been lost in the meantime.
  std::string StepsAfterReconnect(const std::function<void()>& change) { return ProcessChange(nullptr, change); }

  std::string ProcessChange(const std::shared_ptr<LobbyUpdate>& before, const std::function<void()>& change) {
    change();
    // Passes a fresh copy, so the next edit of current can't alter the update that the processor
    // got.
    processor.FindRoomUpdateStateDifference(std::make_shared<LobbyUpdate>(current), before);
    queue.ExecuteActions(0);
    return TakeSteps();
  }

  std::string TakeSteps() {
    // Taking the log leaves it empty, so steps can't leak into the next check.
    std::string steps = std::exchange(table.eventLog, {});
    std::string_view first = "new, ", last = ", done, validate";
    bool isComplete = steps.starts_with(first) && steps.ends_with(last);
    // A log of new, pending 2, done, validate becomes pending 2. A log without this frame is
    // returned whole with a prefix, so a failed comparison shows what did arrive.
    return isComplete ? steps.substr(first.size(), steps.size() - first.size() - last.size()) : "part of " + steps;
  }
};

TEST_F(DominoUpdateProcessor, FollowsTheRound) {
  // With no earlier update to compare with, the table is reset.
  processor.FindRoomUpdateStateDifference(std::make_shared<LobbyUpdate>(current), nullptr);
  queue.ExecuteActions(0);
  EXPECT_EQ(TakeSteps(), "reset");
  EXPECT_EQ(StepsAfter([&] {
              // One update holds the tile of player 2 and the new turn of player 1. The tile is
              // told first, with the index 0 of the tile that it is connected to.
              current.GameData->Table.push_back({.ConnectedToIndex = 0, .Tile = ParseTiles("6|5")[0]});
              *other = {.State = Cuckold, .HandSize = 1};
              self->State = BoneyardDrawer;
              current.GameData->BoneyardFate = ParseTiles("1|1 5|5");
            }),
            "pending 2, 2:6|5@0, draw 2");
  EXPECT_EQ(StepsAfter([&] {
              current.GameData->Boneyard[2].IsEmpty = true;
              self->HandSize = 3;
              self->Hand = ParseTiles("2|2 5|5 6|1");
              self->State = Attacker;
            }),
            "pending 3, 1 draws 2:5|5, lay");
  EXPECT_EQ(StepsAfter([&] {
              current.GameData->Table.push_back({.ConnectedToIndex = 1, .Tile = ParseTiles("5|5")[0]});
              self->HandSize = 2;
              self->Hand = ParseTiles("2|2 6|1");
              self->State = Cuckold;
              // Player 2 has to draw now, but no draw step is expected when it isn't this client's
              // turn.
              other->State = BoneyardDrawer;
            }),
            "pending 2, 1:5|5@1");
  EXPECT_EQ(StepsAfter([&] {
              current.GameData->Boneyard[0].IsEmpty = true;
              other->HandSize = 2;
            }),
            "pending 2, 2 draws 0");
  EXPECT_EQ(StepsAfter([&] {
              other->State = Passer;
              self->State = Attacker;
            }),
            "pending 2, 2 passes, lay again");
  EXPECT_EQ(StepsAfter([&] { current.GameData->Table.pop_back(); }), "pending 2, reset, lay");
  EXPECT_EQ(StepsAfter([&] {
              current.GameData->RoundNumber = 2;
              self->State = Leader;
            }),
            "pending 2, round, lead");
  // A missing hand is passed on as an empty one, and a turn that still lasts is told again.
  EXPECT_EQ(StepsAfter([&] { self->Hand.reset(); }), "pending 0, lead");
  EXPECT_EQ(StepsAfter([&] { current.GameData.reset(); }), "reset, lead") << "there is no game data to compare with";
}

TEST_F(DominoUpdateProcessor, EndsRoundsAndGames) {
  using enum data::DominoRoomGameplayState;
  auto finishRound = [&](bool isLast) {
    current.GameData->State = RoundFinished;
    current.GameData->IsLastRound = isLast;
    // Index 1 is team 2, which goes from 20 to 27.
    current.GameData->Teams[1].Score += 7;
    current.GameData->Teams[1].State = DominoRoomTeamGameplayState::RoundWinners;
  };
  LobbyUpdate middle = current;
  EXPECT_EQ(StepsAfter([&] {
              finishRound(false);
              current.GameData->Table.push_back({.ConnectedToIndex = 0, .Tile = ParseTiles("6|5")[0]});
              other->HandSize = 1;
            }),
            "pending 2, 2:6|5@0, end, after end, team 2 +7 end=27, scores, show");
  current.GameData = middle.GameData;
  // Team 0 stands for no winner, and there is no total to give with it.
  EXPECT_EQ(StepsAfter([&] { current.GameData->State = RoundFinished; }),
            "pending 2, end, after end, team 0 +0 end, scores, show")
      << "nobody has won";
  current.GameData = middle.GameData;
  EXPECT_EQ(StepsAfter([&] { finishRound(true); }), "pending 2, end, after end, team 2 +7 end=27, scores");
  EXPECT_EQ(StepsAfter([&] { current.GameOver.emplace(); }), "pending 2, show, over, results");
  // Only new arrived, without the two closing steps, so TakeSteps() returns the log with its
  // prefix.
  EXPECT_EQ(StepsAfterReconnect([] {}), "part of new") << "the result has already been shown";
  EXPECT_EQ(StepsAfter([&] { current.GameId = ""; }), "reset");

  // Undoes GameOver and the changed game id as well, unlike the assignments above.
  current = middle;
  EXPECT_EQ(StepsAfterReconnect([] {}), "reset");
  EXPECT_EQ(StepsAfterReconnect([&] { current.GameOver.emplace(); }), "reset, over, results");
}

TEST_F(DominoUpdateProcessor, CountsAllFives) {
  SetMode(DominoGameMode::AllFives);
  EXPECT_EQ(StepsAfter([&] { current.GameData->Teams[0].Score = 25; }), "pending 2, team 1 +15=25");
  // Reaching the target score of 100 brings up the scores without the end of the round.
  EXPECT_EQ(StepsAfter([&] { current.GameData->Teams[0].Score = 100; }), "pending 2, team 1 +75=100, scores, show");

  struct Case {
    std::vector<std::string> hands;
    int gain;  // points that the winners gain
    std::string steps;
  };
  const LobbyUpdate middle = current;
  // The gain is split between the last tile and the hands: in the third case 6 + 7 = 13 pips round
  // to 15, and the other 5 of the 20 come before the end. In the first case nothing is gained, but
  // the step still appears.
  for (const auto& [hands, gain, steps] : std::vector<Case>{
           {{"1|2", "0|3", "4|6"}, 0, "end, after end, team 2 +0 end=20"},  // two have the lowest hand
           {{"1|3", "0|5", "4|6"}, 10, "end, after end, team 2 +10 end=30"},
           {{"", "0|6", "3|4"}, 20, "team 2 +5, end, after end, team 2 +15 end=40"},  // five points for the last tile
       }) {
    current = middle;
    // Adding a player may reallocate the vector, so from here the players are reached by index.
    current.Players.resize(3);
    current.Players[2].GameData.emplace();
    EXPECT_EQ(StepsAfter([&] {
                for (std::size_t i = 0; i < hands.size(); ++i) {
                  current.Players[i].GameData->Hand = ParseTiles(hands[i]);
                }
                current.GameData->State = data::DominoRoomGameplayState::RoundFinished;
                // Team 1 had 100 points in middle; the drop to 0 must cause no score step.
                current.GameData->Teams[0].Score = 0;
                current.GameData->Teams[1].State = DominoRoomTeamGameplayState::RoundWinners;
                current.GameData->Teams[1].Score += gain;
              }),
              "pending " + std::to_string(ParseTiles(hands[0]).size()) + ", " + steps + ", scores, show");
  }
}

TEST_F(DominoUpdateProcessor, ShowsPassesOneAfterTheOther) {
  table.passSeconds = 1;
  auto pass = [&](data::DominoRoomPlayerGameData& player) {
    auto before = std::make_shared<LobbyUpdate>(current);
    player.State = Passer;
    // Only queues the steps, so that both passes are waiting before the first one runs.
    processor.FindRoomUpdateStateDifference(std::make_shared<LobbyUpdate>(current), before);
  };
  pass(*self);
  pass(*other);
  queue.ExecuteActions(0);
  EXPECT_EQ(table.eventLog, "new, pending 2, 1 passes");
  queue.ExecuteActions(1);
  // The rest of the first update runs too, but the start of the second one wipes it from the log.
  EXPECT_EQ(table.eventLog, "new, pending 2, 2 passes");
  // Runs through in one call although the second pass has just asked for a second of delay.
  EXPECT_EQ(StepsAfter([&] { current.GameData->State = data::DominoRoomGameplayState::RoundFinished; }),
            "pending 2, end, after end, team 0 +0 end, scores, show")
      << "a blocked round must end immediately";
}

}  // namespace

}  // namespace client
