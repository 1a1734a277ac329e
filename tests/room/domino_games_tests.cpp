/*
 * Plays whole random domino games with the match logic of the service and checks that the update
 * processor of the client can follow them without resetting the table. SimulatedDominoGame makes a
 * lobby update after each move or pause, compares it with the last one and runs the queue, while
 * Listener adds up what arrives. At the end the sums must agree with the moves made and the team
 * scores.
 */
#include <gtest/gtest.h>

#include "service/games/domino_match.h"
#include "test_room.h"

namespace client {

namespace {

using data::DominoGame;
using data::DominoGameMode;
using data::TeamSize;
using LobbyUpdate = data::LobbyRoomUpdateData<DominoGame>;

/// Counts the events of a game that the table receives.
class Listener : public Service,
                 public IRoomStateActionsHandler<DominoGame>,
                 public IDominoRoomStateActionsHandler,
                 public IDominoTilesActionsHandler {
 public:
  // Stays 0 as long as each update can be told as steps from the one before.
  int resets = 0;
  int passes = 0;
  int tiles = 0;  // played or drawn
  bool isOver = false;
  std::map<int, int> scores;  // by team

  void OnTableCreatedOrReset(const RoomUpdate<DominoGame>&) override { ++resets; }
  void OnGameOver(const RoomUpdate<DominoGame>&) override { isOver = true; }
  void OnTeamScored(int score, int team, bool, std::optional<int> sync) override {
    scores[team] += score;
    // The gains added up so far must equal the total that comes with them. Without a total the sum
    // is compared with itself and passes.
    EXPECT_EQ(scores[team], sync.value_or(scores[team]));
  }
  void OnPlayerPassed(std::int64_t) override { ++passes; }
  void OnTileMove(std::int64_t, const data::DominoTileSchema&, std::optional<int>, bool) override { ++tiles; }
  void OnBoneyardDraw(std::int64_t, int, const std::optional<data::DominoTileSchema>&,
                      data::DominoRoomPlayerGameplayState) override {
    ++tiles;
  }
};

/// Runs a game in the service and sends its updates to the table of the first player.
class SimulatedDominoGame {
 public:
  SimulatedDominoGame(const data::DominoSettings& settings, core::Random& random)
      : _seats(settings.Seats), _match(settings, random), _lastUpdate(MakeUpdate()) {
    _processor.RoomStateActionsHandlers.Add(&listener);
    _processor.DominoRoomStateActionsHandlers.Add(&listener);
    _processor.TilesActionsHandlers.Add(&listener);
    auto& room = _test.Get<RoomDataModelOf<DominoGame>>();
    room.SetSelfPlayerId(1);
    data::RoomSettingsOf<DominoGame> roomSettings;
    roomSettings.SpecificGameSettings = settings;
    room.UpdateRoomSettings(roomSettings);
  }

  void Play(core::Random& random) {
    while (!_match.Result()) {
      if (_match.ActiveSeats().empty()) {
        // With no active seat the match goes on by itself, which isn't counted as a move.
        _match.ContinueAfterPause();
      } else {
        // A failed assertion leaves only Play(); the caller notices it through HasFailure().
        ASSERT_TRUE(_match.PlayFor(_match.ActiveSeats()[0], random));
        ++moves;
      }
      std::shared_ptr<LobbyUpdate> next = MakeUpdate();
      _processor.FindRoomUpdateStateDifference(next, _lastUpdate);
      _test.Get<ProcessingGameActionsQueue>().ExecuteActions(0);
      _lastUpdate = next;
    }
  }

  const std::vector<data::DominoTeamSchema>& Teams() const { return _lastUpdate->GameData->Teams; }

 private:
  std::shared_ptr<LobbyUpdate> MakeUpdate() const {
    auto update = std::make_shared<LobbyUpdate>();
    update->GameId = "game";
    update->RoomState = data::LobbyRoomState::Gameplay;
    update->GameData = _match.GetTableView(0);
    if (_match.Result()) {
      update->GameOver.emplace();
    }
    for (int seat = 0; seat < _seats; ++seat) {
      auto& player = update->Players.emplace_back();
      // Ids start at 1, so seat 0 is player 1, the one set as self in the constructor.
      player.Id = seat + 1;
      player.GameData = _match.GetSeatView(seat, 0);
    }
    return update;
  }

  TestRoom<DominoGame> _test{[](Scope& scope) { scope.Singleton<Listener>(); }};
  DominoGameRoomUpdateProcessor& _processor = _test.Get<DominoGameRoomUpdateProcessor>();
  // _seats and _match have to be declared before _lastUpdate, whose first value comes from
  // MakeUpdate() and reads both.
  int _seats;
  service::DominoMatch _match;
  std::shared_ptr<LobbyUpdate> _lastUpdate;

 public:
  Listener& listener = _test.Get<Listener>();
  int moves = 0;
};

TEST(RandomDominoGames, AreProcessedStepByStep) {
  // One seeded generator runs through all 3 * 4 * 10 = 120 games, so the whole series can be
  // repeated.
  core::Random random(1);
  int passes = 0;
  for (DominoGameMode mode : {DominoGameMode::Classic, DominoGameMode::AllFives, DominoGameMode::Goat}) {
    for (auto [seats, teamSize] : {std::pair(2, TeamSize::Solo), std::pair(3, TeamSize::Solo),
                                   std::pair(4, TeamSize::Solo), std::pair(4, TeamSize::Duo)}) {
      for (int i = 0; i < 10; ++i) {
        data::DominoSettings settings{.Mode = mode, .TargetScore = 100, .TeamSize = teamSize};
        settings.Seats = seats;
        SimulatedDominoGame game(settings, random);
        game.Play(random);
        EXPECT_EQ(game.listener.resets, 0);
        // Passes are counted apart, so laid and drawn tiles alone must add up to the moves.
        EXPECT_EQ(game.listener.tiles, game.moves);
        EXPECT_TRUE(game.listener.isOver);
        for (const data::DominoTeamSchema& team : game.Teams()) {
          EXPECT_EQ(game.listener.scores[team.TeamNumber], team.Score);
        }
        passes += game.listener.passes;
        // Stops at the first bad game, also when the failure came from Listener or Play().
        ASSERT_FALSE(HasFailure()) << seats << " players, mode " << static_cast<int>(mode);
      }
    }
  }
  // Without a pass in any game the pass steps would go untested.
  EXPECT_GT(passes, 0);
}

}  // namespace

}  // namespace client
