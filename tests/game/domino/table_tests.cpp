#include "domino_room.h"
#include "services/saves/player_storage_service.h"
#include "ui/ui_test.h"

namespace client {

namespace {

/// A room with its table on the stage. The player holds 6|6 6|2 5|4 3|5 3|0 2|0 1|1.
class DominoTableTest : public UiTest, public DominoRoom {
 protected:
  using State = DominoDealer::State;

  explicit DominoTableTest(int seats = 2) : UiTest(Game::Domino), DominoRoom(*scope, seats) { Run(0.1); }
  ~DominoTableTest() override { EXPECT_EQ(errors, ""); }

  void SendAndWait(double seconds = 1.2) {
    Send();
    Run(seconds);
  }

  /// The player is the first to lay a tile, which has to be a double.
  void Begin(data::DominoGameMode mode = data::DominoGameMode::Classic) {
    dealer.settings.Mode = mode;
    SetSettings();
    SendAndWait(0.2);
    dealer.room = data::LobbyRoomState::Gameplay;
    dealer.hands = {DominoDealer::Tiles("66 35 20 11 45 62 03"), DominoDealer::Tiles("55 36 40 12 44 61 00")};
    dealer.hands.resize(dealer.states.size(), DominoDealer::Tiles("22 33 42"));
    dealer.states[0] = State::Leader;
    for (data::DominoTileSchema& tile : dealer.hands[0]) {
      tile.CanBeLeadTile = tile.IsDouble();
    }
    dealer.table.Boneyard.assign(14, {});
    SendAndWait(2);
  }

  /// The server lays these tiles, one after the other.
  void LayAll(std::initializer_list<std::tuple<int, const char*, std::optional<int>>> moves) {
    for (auto [seat, tile, index] : moves) {
      dealer.Lay(seat, tile, index);
      std::ranges::fill(dealer.states, State::Cuckold);
      dealer.states[0] = State::Attacker;
      SendAndWait();
    }
  }

  /// The hands and the line, as they are to be seen.
  std::string Table() const {
    std::string text;
    for (const Tile* tile : tiles->SelfPlayerZone().Tiles()) {
      text += tile->Values().ToText() + " ";
    }
    text += "/ ";
    for (const Tile* tile : tiles->TableZone().Tiles()) {
      text += tile->Values().ToText() + " ";
    }
    return text + "/ " + std::to_string(tiles->OpponentsZones()[1]->GetTileCount());
  }

  std::string TakeStory() { return std::exchange(actions->story, ""); }
  Tile& OwnTile(std::string_view values) {
    return *tiles->SelfPlayerZone().TryGetTile(DominoDealer::Tiles(values).front());
  }
  Point PlaceOf(const Body& body) const { return tiles->Show(body.ToSpace().position); }

  void TapAt(Point place) {
    stage->GetPointers().Press(place);
    Run(0.05);
    stage->GetPointers().Release(place);
    Run(0.6);
  }

  void Drag(Point from, std::initializer_list<Point> way) {
    stage->GetPointers().Press(from);
    for (Point place : way) {
      Run(0.25);
      stage->GetPointers().Move(place);
    }
    stage->GetPointers().Release(std::data(way)[way.size() - 1]);
    Run(0.6);
  }

  std::string errors;
  LogListener log{[this](LogLevel level, std::string_view line) {
    if (level >= LogLevel::Warning) {
      errors += std::string(line) + "\n";
    }
  }};
};

TEST_F(DominoTableTest, TilesFollowTheServer) {
  Begin();
  EXPECT_EQ(Table(), "6|6 6|2 4|5 3|5 0|3 2|0 1|1 / / 7");
  LayAll({{0, "66", {}}, {1, "36", 0}, {0, "35", 1}, {1, "61", 0}});
  EXPECT_EQ(Table(), "6|2 4|5 0|3 2|0 1|1 / 6|6 3|6 3|5 6|1 / 5");
  const auto line = tiles->TableZone().Tiles();

  // What was missed is there at once.
  dealer.Lay(0, "11", 3);
  dealer.Lay(1, "12", 4);
  dealer.number += 3;
  SendAndWait(0.1);
  EXPECT_EQ(Table(), "6|2 4|5 0|3 2|0 / 6|6 3|6 3|5 6|1 1|1 1|2 / 4");

  // At the end of a round all see what is left.
  dealer.table.State = data::DominoRoomGameplayState::RoundFinished;
  dealer.table.Teams[1].State = data::DominoRoomTeamGameplayState::RoundWinners;
  SendAndWait(7);
  EXPECT_TRUE(tiles->SelfPlayerZone().RevealMode() || tiles->SelfPlayerZone().Tiles().empty());
}

}  // namespace

}  // namespace client
