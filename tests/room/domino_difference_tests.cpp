/*
 * Feeds pairs of lobby states to the domino update processor and compares the steps that it
 * derives from their difference with a text. The fixture registers Table for four handler
 * interfaces, and Table adds a few words to its story for each call. A test edits now through
 * Next() or AfterBreak(), which hand the states to the processor, run the queue and return the
 * story without its usual start and end. State carries over from one check to the next within a
 * test, so the order of the checks matters.
 */
#include <fmt/format.h>
#include <gtest/gtest.h>

#include "room_test.h"

namespace client {

namespace {

using data::DominoGame;
using data::DominoGameMode;
using data::DominoTileSchema;
using enum data::DominoRoomPlayerGameplayState;
using data::DominoRoomTeamGameplayState;
using Lobby = data::LobbyRoomUpdateData<DominoGame>;
using Hand = std::vector<DominoTileSchema>;

/// As in 6|1 2|2.
Hand Tiles(const std::string& text) {
  Hand tiles;
  // A tile takes three characters and a space, hence the step of 4: in 6|1 2|2 the tiles start at
  // 0 and 4. Each end must be a single digit, and an empty text gives an empty hand.
  for (std::size_t i = 0; i < text.size(); i += 4) {
    tiles.push_back({.FirstEnd = text[i] - '0', .SecondEnd = text[i + 2] - '0'});
  }
  return tiles;
}

/// Writes down the steps that it hears.
class Table : public Service,
              public IRoomStateActionsHandler<DominoGame>,
              public IDominoRoomStateActionsHandler,
              public IDominoTilesActionsHandler,
              public IDominoStateCheckActionsHandler {
 public:
  std::string story;
  double passTime = 0;

  // Assigns instead of appending, so the story covers only the latest update.
  void OnNewRoomUpdateData(const RoomUpdate<DominoGame>&) override { story = "new"; }
  void OnTableCreatedOrReset(const RoomUpdate<DominoGame>&) override { Tell("reset"); }
  void OnGameOver(const RoomUpdate<DominoGame>&) override { Tell("over"); }
  void OnGameResults(const RoomUpdate<DominoGame>&) override { Tell("results"); }
  void OnValidateRoomState(const RoomUpdate<DominoGame>&) override { Tell("validate"); }

  void OnRoundStarted(const Update&) override { Tell("round"); }
  void OnRoundEnded(const Update&) override { Tell("end"); }
  void OnPostRoundEnded(const Update&) override { Tell("after end"); }
  void OnScoreResultsUpdated(const Update&) override { Tell("scores"); }
  void OnScoreResultsShown() override { Tell("show"); }
  void OnTeamScored(int score, int team, bool roundEnded, std::optional<int> sync) override {
    // Seven points for team 2 at the end of a round, with a known total of 27, read team 2 +7
    // end=27. Without a total the last part is missing.
    Tell(fmt::format("team {} +{}{}{}", team, score, roundEnded ? " end" : "", sync ? fmt::format("={}", *sync) : ""));
  }
  void OnPlayerPassed(std::int64_t playerId) override {
    Tell(fmt::format("{} passes", playerId));
    // Holds back the actions queued after this one, which lets a test look at a pass before the
    // next step runs.
    _queue->AccumulateDelay(passTime);
  }

  void OnTileMove(std::int64_t playerId, const DominoTileSchema& tile, std::optional<int> parent,
                  bool isLast) override {
    Tell(fmt::format("{}:{}@{}{}", playerId, tile.ToText(), parent.value_or(-1), isLast ? "!" : ""));
  }
  void OnSelfPlayerMoveWaitingStarted(bool isLeader, bool isRepeated) override {
    Tell(fmt::format("{}{}", isLeader ? "lead" : "lay", isRepeated ? " again" : ""));
  }
  void OnBoneyardDraw(std::int64_t playerId, int place, const std::optional<DominoTileSchema>& tile,
                      data::DominoRoomPlayerGameplayState) override {
    Tell(fmt::format("{} draws {}{}", playerId, place, tile ? ":" + tile->ToText() : ""));
  }
  void OnBoneyardShow(const Hand& fate) override { Tell(fmt::format("draw {}", fate.size())); }
  void OnPostTilesAction() override { Tell("done"); }
  void OnValidatePendingMove(const std::vector<data::DominoTableTileSchema>&, const Hand& tiles) override {
    Tell(fmt::format("pending {}", tiles.size()));
  }

 private:
  void Tell(const std::string& step) { story += ", " + step; }

  Inject<ProcessingGameActionsQueue> _queue;
};

/// Two players in the middle of a round. The first is this one.
struct DominoDifference : testing::Test {
  // Has to stay the first member, since the references below are taken from it while the fixture
  // is built.
  RoomTest<DominoGame> test{[](Scope& scope) { scope.Singleton<Table>(); }};
  Table& table = test.Get<Table>();
  ProcessingGameActionsQueue& queue = test.Get<ProcessingGameActionsQueue>();
  DominoGameRoomUpdateProcessor& processor = test.Get<DominoGameRoomUpdateProcessor>();
  Lobby now;
  // self and other point into now.Players, so a resize of that vector can leave them dangling.
  // Replacing now.GameData does not affect them.
  data::DominoRoomPlayerGameData* self = nullptr;
  data::DominoRoomPlayerGameData* other = nullptr;

  DominoDifference() {
    processor.RoomStateActionsHandlers.Add(&table);
    processor.DominoRoomStateActionsHandlers.Add(&table);
    processor.TilesActionsHandlers.Add(&table);
    processor.StateCheckActionsHandlers.Add(&table);
    test.Get<RoomDataModelOf<DominoGame>>().SetSelfPlayerId(1);
    Play(DominoGameMode::Classic);

    now.GameId = "game";
    now.RoomState = data::LobbyRoomState::Gameplay;
    now.GameData = {.RoundNumber = 1,
                    .Table = {{.Tile = Tiles("6|6")[0]}},
                    .Boneyard = std::vector<data::DominoBoneyardSlotSchema>(3),
                    .Teams = {{.TeamNumber = 1, .Score = 10}, {.TeamNumber = 2, .Score = 20}}};
    now.Players.resize(2);
    now.Players[0].Id = 1;
    now.Players[0].GameData = {.State = Cuckold, .TeamNumber = 1, .HandSize = 2, .Hand = Tiles("6|1 2|2")};
    now.Players[1].Id = 2;
    now.Players[1].GameData = {.State = Attacker, .TeamNumber = 2, .HandSize = 2};
    self = &*now.Players[0].GameData;
    other = &*now.Players[1].GameData;
  }

  void Play(DominoGameMode mode) {
    data::RoomSettingsOf<DominoGame> settings;
    settings.SpecificGameSettings = {.Mode = mode, .TargetScore = 100};
    test.Get<RoomDataModelOf<DominoGame>>().UpdateRoomSettings(settings);
  }

  /// The steps that a change leads to, but for those that always come.
  std::string Next(const std::function<void()>& change) { return After(std::make_shared<Lobby>(now), change); }

  /// The same if the line was down meanwhile.
  std::string AfterBreak(const std::function<void()>& change) { return After(nullptr, change); }

  // Hands over copies of now, so later edits can't change a state that the processor has received.
  // Next() makes its copy before change runs, as arguments are evaluated before the call.
  std::string After(const std::shared_ptr<Lobby>& before, const std::function<void()>& change) {
    change();
    processor.FindRoomUpdateStateDifference(std::make_shared<Lobby>(now), before);
    queue.ExecuteActions(0);
    return Steps();
  }

  std::string Steps() {
    std::string steps = std::exchange(table.story, {});
    std::string_view first = "new, ", last = ", done, validate";
    bool isWhole = steps.starts_with(first) && steps.ends_with(last);
    // A story with another start or end is returned whole with a prefix, so an unfinished update
    // fails the comparison.
    return isWhole ? steps.substr(first.size(), steps.size() - first.size() - last.size()) : "part of " + steps;
  }
};

TEST_F(DominoDifference, FollowsTheRound) {
  processor.FindRoomUpdateStateDifference(std::make_shared<Lobby>(now), nullptr);
  queue.ExecuteActions(0);
  EXPECT_EQ(Steps(), "reset");
  EXPECT_EQ(Next([&] {
              // The tile 6|5 is credited to player 2, who was the attacker before and whose hand
              // shrinks from 2 to 1. BoneyardFate holds two tiles, hence draw 2.
              now.GameData->Table.push_back({.ConnectedToIndex = 0, .Tile = Tiles("6|5")[0]});
              *other = {.State = Cuckold, .HandSize = 1};
              self->State = BoneyardDrawer;
              now.GameData->BoneyardFate = Tiles("1|1 5|5");
            }),
            "pending 2, 2:6|5@0, draw 2");
  EXPECT_EQ(Next([&] {
              now.GameData->Boneyard[2].IsEmpty = true;
              self->HandSize = 3;
              // The hand comes in another order than before, so the drawn tile has to be found by
              // its value: 5|5 is the only new one. The 2 after draws is the slot that became
              // empty.
              self->Hand = Tiles("2|2 5|5 6|1");
              self->State = Attacker;
            }),
            "pending 3, 1 draws 2:5|5, lay");
  EXPECT_EQ(Next([&] {
              now.GameData->Table.push_back({.ConnectedToIndex = 1, .Tile = Tiles("5|5")[0]});
              self->HandSize = 2;
              self->Hand = Tiles("2|2 6|1");
              self->State = Cuckold;
              other->State = BoneyardDrawer;
            }),
            "pending 2, 1:5|5@1");
  EXPECT_EQ(Next([&] {
              // The hand of player 2 isn't known here, so the step names the slot but no tile.
              now.GameData->Boneyard[0].IsEmpty = true;
              other->HandSize = 2;
            }),
            "pending 2, 2 draws 0");
  EXPECT_EQ(Next([&] {
              // Player 1 laid the last tile and gets the turn back after the pass, which is told
              // as lay again.
              other->State = Passer;
              self->State = Attacker;
            }),
            "pending 2, 2 passes, lay again");
  // Within a round no move takes a tile off the table, so this can't be told as steps and the
  // table is reset.
  EXPECT_EQ(Next([&] { now.GameData->Table.pop_back(); }), "pending 2, reset, lay");
  EXPECT_EQ(Next([&] {
              now.GameData->RoundNumber = 2;
              self->State = Leader;
            }),
            "pending 2, round, lead");
  EXPECT_EQ(Next([&] { self->Hand.reset(); }), "pending 0, lead");
  EXPECT_EQ(Next([&] { now.GameData.reset(); }), "reset, lead") << "it can't be compared";
}

TEST_F(DominoDifference, EndsRoundsAndGames) {
  using enum data::DominoRoomGameplayState;
  // Gives team 2, which is at index 1, seven points and the win: 20 becomes 27.
  auto finish = [&](bool isLast) {
    now.GameData->State = RoundFinished;
    now.GameData->IsLastRound = isLast;
    now.GameData->Teams[1].Score += 7;
    now.GameData->Teams[1].State = DominoRoomTeamGameplayState::RoundWinners;
  };
  Lobby middle = now;
  EXPECT_EQ(Next([&] {
              finish(false);
              now.GameData->Table.push_back({.ConnectedToIndex = 0, .Tile = Tiles("6|5")[0]});
              other->HandSize = 1;
            }),
            "pending 2, 2:6|5@0, end, after end, team 2 +7 end=27, scores, show");
  // Only GameData goes back, so other keeps its hand of 1. Next() copies now after this line, so
  // the way back isn't seen as a change.
  now.GameData = middle.GameData;
  EXPECT_EQ(Next([&] { now.GameData->State = RoundFinished; }),
            "pending 2, end, after end, team 0 +0 end, scores, show")
      << "nobody has won";
  now.GameData = middle.GameData;
  // After the last round show is held back until the update with GameOver, where it comes before
  // over.
  EXPECT_EQ(Next([&] { finish(true); }), "pending 2, end, after end, team 2 +7 end=27, scores");
  EXPECT_EQ(Next([&] { now.GameOver.emplace(); }), "pending 2, show, over, results");
  EXPECT_EQ(AfterBreak([] {}), "reset") << "it was shown";
  EXPECT_EQ(Next([&] { now.GameId = ""; }), "reset");

  now = middle;
  EXPECT_EQ(AfterBreak([] {}), "reset");
  EXPECT_EQ(AfterBreak([&] { now.GameOver.emplace(); }), "reset, over, results");
}

TEST_F(DominoDifference, CountsAllFives) {
  Play(DominoGameMode::AllFives);
  EXPECT_EQ(Next([&] { now.GameData->Teams[0].Score = 25; }), "pending 2, team 1 +15=25");
  EXPECT_EQ(Next([&] { now.GameData->Teams[0].Score = 100; }), "pending 2, team 1 +75=100, scores, show");

  struct Case {
    std::vector<std::string> hands;
    int gain;  // of the winners
    std::string steps;
  };
  const Lobby middle = now;
  // In the third case the remaining hands hold 6 + 7 = 13 pips, which is 15 to the nearest five.
  // Of the gain of 20 that leaves 5, told as a step of its own before the end.
  for (const auto& [hands, gain, steps] : std::vector<Case>{
           {{"1|2", "0|3", "4|6"}, 0, "end, after end, team 2 +0 end=20"},  // two have the lowest hand
           {{"1|3", "0|5", "4|6"}, 10, "end, after end, team 2 +10 end=30"},
           {{"", "0|6", "3|4"}, 20, "team 2 +5, end, after end, team 2 +15 end=40"},  // five for the last tile
       }) {
    now = middle;
    now.Players.resize(3);
    now.Players[2].GameData.emplace();
    EXPECT_EQ(Next([&] {
                for (std::size_t i = 0; i < hands.size(); ++i) {
                  now.Players[i].GameData->Hand = Tiles(hands[i]);
                }
                now.GameData->State = data::DominoRoomGameplayState::RoundFinished;
                now.GameData->Teams[0].Score = 0;
                now.GameData->Teams[1].State = DominoRoomTeamGameplayState::RoundWinners;
                now.GameData->Teams[1].Score += gain;
              }),
              "pending " + std::to_string(Tiles(hands[0]).size()) + ", " + steps + ", scores, show");
  }
}

TEST_F(DominoDifference, ShowsPassesOneAfterTheOther) {
  table.passTime = 1;
  auto pass = [&](data::DominoRoomPlayerGameData& player) {
    auto before = std::make_shared<Lobby>(now);
    player.State = Passer;
    processor.FindRoomUpdateStateDifference(std::make_shared<Lobby>(now), before);
  };
  pass(*self);
  pass(*other);
  queue.ExecuteActions(0);
  // The delay of the first pass stops the queue before done and validate of the same update.
  EXPECT_EQ(table.story, "new, pending 2, 1 passes");
  queue.ExecuteActions(1);
  // After one second the first update finishes, then new clears the story and the second pass is
  // told.
  EXPECT_EQ(table.story, "new, pending 2, 2 passes");
  // passTime is still 1 and the queue gets no time, yet the whole update runs: the end of the
  // round doesn't wait for the pass.
  EXPECT_EQ(Next([&] { now.GameData->State = data::DominoRoomGameplayState::RoundFinished; }),
            "pending 2, end, after end, team 0 +0 end, scores, show")
      << "a blocked round ends at once";
}

}  // namespace

}  // namespace client
