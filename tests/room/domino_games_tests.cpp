#include <gtest/gtest.h>

#include "room_test.h"
#include "service/games/domino_match.h"

namespace client {

namespace {

using data::DominoGame;
using data::DominoGameMode;
using data::TeamSize;
using Lobby = data::LobbyRoomUpdateData<DominoGame>;

/// Counts what the table is told of a game.
class Listener : public Service,
                 public IRoomStateActionsHandler<DominoGame>,
                 public IDominoRoomStateActionsHandler,
                 public IDominoTilesActionsHandler {
 public:
  int resets = 0;
  int passes = 0;
  int tiles = 0;  // laid or drawn
  bool isOver = false;
  std::map<int, int> scores;  // by teams

  void OnTableCreatedOrReset(const RoomUpdate<DominoGame>&) override { ++resets; }
  void OnGameOver(const RoomUpdate<DominoGame>&) override { isOver = true; }
  void OnTeamScored(int score, int team, bool, std::optional<int> sync) override {
    scores[team] += score;
    EXPECT_EQ(scores[team], sync.value_or(scores[team]));
  }
  void OnPlayerPassed(std::int64_t) override { ++passes; }
  void OnTileMove(std::int64_t, const data::DominoTileSchema&, std::optional<int>, bool) override { ++tiles; }
  void OnBoneyardDraw(std::int64_t, int, const std::optional<data::DominoTileSchema>&,
                      data::DominoRoomPlayerGameplayState) override {
    ++tiles;
  }
};

/// A game of the service, told to the table of the first player.
class DominoGameTold {
 public:
  DominoGameTold(const data::DominoSettings& settings, core::Random& random)
      : _seats(settings.Seats), _match(settings, random), _last(Show()) {
    _processor.RoomStateActionsHandlers.Add(&heard);
    _processor.DominoRoomStateActionsHandlers.Add(&heard);
    _processor.TilesActionsHandlers.Add(&heard);
    auto& room = _test.Get<RoomDataModelOf<DominoGame>>();
    room.SetSelfPlayerId(1);
    data::RoomSettingsOf<DominoGame> roomSettings;
    roomSettings.SpecificGameSettings = settings;
    room.UpdateRoomSettings(roomSettings);
  }

  void Play(core::Random& random) {
    while (!_match.Result()) {
      if (_match.Acting().empty()) {
        _match.GoOn();
      } else {
        ASSERT_TRUE(_match.PlayFor(_match.Acting()[0], random));
        ++moves;
      }
      std::shared_ptr<Lobby> next = Show();
      _processor.FindRoomUpdateStateDifference(next, _last);
      _test.Get<ProcessingGameActionsQueue>().ExecuteActions(0);
      _last = next;
    }
  }

  const std::vector<data::DominoTeamSchema>& Teams() const { return _last->GameData->Teams; }

 private:
  std::shared_ptr<Lobby> Show() const {
    auto update = std::make_shared<Lobby>();
    update->GameId = "game";
    update->RoomState = data::LobbyRoomState::Gameplay;
    update->GameData = _match.ShowTable(0);
    if (_match.Result()) {
      update->GameOver.emplace();
    }
    for (int seat = 0; seat < _seats; ++seat) {
      auto& player = update->Players.emplace_back();
      player.Id = seat + 1;
      player.GameData = _match.ShowSeat(seat, 0);
    }
    return update;
  }

  RoomTest<DominoGame> _test{[](Scope& scope) { scope.Singleton<Listener>(); }};
  DominoGameRoomUpdateProcessor& _processor = _test.Get<DominoGameRoomUpdateProcessor>();
  int _seats;
  service::DominoMatch _match;
  std::shared_ptr<Lobby> _last;

 public:
  Listener& heard = _test.Get<Listener>();
  int moves = 0;
};

TEST(DominoGames, AreToldStepByStep) {
  core::Random random(1);
  int passes = 0;
  for (DominoGameMode mode : {DominoGameMode::Classic, DominoGameMode::AllFives, DominoGameMode::Goat}) {
    for (auto [seats, teamSize] : {std::pair(2, TeamSize::Solo), std::pair(3, TeamSize::Solo),
                                   std::pair(4, TeamSize::Solo), std::pair(4, TeamSize::Duo)}) {
      for (int i = 0; i < 10; ++i) {
        data::DominoSettings settings{.Mode = mode, .TargetScore = 100, .TeamSize = teamSize};
        settings.Seats = seats;
        DominoGameTold game(settings, random);
        game.Play(random);
        EXPECT_EQ(game.heard.resets, 0);
        EXPECT_EQ(game.heard.tiles, game.moves);
        EXPECT_TRUE(game.heard.isOver);
        for (const data::DominoTeamSchema& team : game.Teams()) {
          EXPECT_EQ(game.heard.scores[team.TeamNumber], team.Score);
        }
        passes += game.heard.passes;
        ASSERT_FALSE(HasFailure()) << seats << " play " << static_cast<int>(mode);
      }
    }
  }
  EXPECT_GT(passes, 0);
}

}  // namespace

}  // namespace client
