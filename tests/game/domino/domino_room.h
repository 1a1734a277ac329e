/*
 * Lets tests run a Domino table without a server. A test edits the tiles, states and table in the
 * dealer, and nothing reaches the room until `Send` turns them into an update. In the other
 * direction, moves made through the actions interface are logged as text and stay pending until
 * the test completes them.
 */
#pragma once

#include "game/domino/domino_game_tiles_input_controller.h"
#include "game/domino/game_table_domino.h"
#include "game/domino/register_domino.h"
#include "game/table/room_fixture.h"
#include "room/domino_game_actions.h"

namespace client {

/// Records the player's moves. They complete when the test sets their result.
class FakeDominoActions : public DominoBaseGameActions {
 public:
  std::string eventLog;
  // A deque keeps earlier elements in place when one is added at the back, so a call that is still
  // waiting keeps its source.
  std::deque<CompletionSource<bool>> pendingResults;

  Task<bool> Lead(data::DominoTileSchema tile) override { return RecordCall("lead " + tile.ToText()); }
  Task<bool> Attack(data::DominoTileSchema tile, int index) override {
    return RecordCall("attack " + tile.ToText() + " " + std::to_string(index));
  }
  Task<bool> DrawBoneyard(int slot) override { return RecordCall("draw " + std::to_string(slot)); }

 private:
  Task<bool> RecordCall(const std::string& words) {
    // Logged before the wait, so a test can check a move while its result is still pending.
    eventLog += words + "; ";
    return pendingResults.emplace_back(this, false).Wait();
  }
};

/// Simulates the server of a room. Tests change the tiles and then send an update.
struct DominoDealer {
  using State = data::DominoRoomPlayerGameplayState;
  using Update = data::LobbyRoomUpdateData<data::DominoGame>;
  using Tile = data::DominoTileSchema;

  data::DominoSettings settings;
  std::vector<std::vector<Tile>> hands;  // by seat
  std::vector<State> states;
  data::DominoRoomGameData table;
  data::LobbyRoomState room = data::LobbyRoomState::Checking;
  // Incremented before use, so the first update carries 1 and each later one a higher number.
  int number = 0;

  explicit DominoDealer(int seats) : hands(seats), states(seats, State::Cuckold) {
    settings.Seats = seats;
    table.RoundNumber = 1;
    for (int i = 0; i < seats; ++i) {
      // Every seat is its own team, and the team number equals the seat index.
      table.Teams.push_back({.TeamNumber = i, .State = data::DominoRoomTeamGameplayState::Gameplay});
    }
  }

  static std::vector<Tile> Tiles(std::string_view text) {
    std::vector<Tile> tiles;
    // Each tile takes two digits and a separator: "63 55" reads 6 and 3 at index 0, then 5 and 5
    // at index 3. Ends must be single digits, and empty text gives no tiles.
    for (std::size_t i = 0; i + 1 < text.size(); i += 3) {  // such as "63 55"
      tiles.push_back({.FirstEnd = text[i] - '0', .SecondEnd = text[i + 1] - '0'});
    }
    return tiles;
  }

  /// Plays a tile from a hand. `index` is the tile on the table that it connects to.
  void PlayTile(int seat, std::string_view tile, std::optional<int> index = {}) {
    std::vector<Tile>& hand = hands[seat];
    // The tile must be in the hand with its ends in this form, because erasing `end()` is
    // undefined.
    hand.erase(std::ranges::find(hand, Tiles(tile).front()));
    table.Table.push_back({.ConnectedToIndex = index, .Tile = Tiles(tile).front()});
  }

  std::shared_ptr<Update> BuildUpdate() {
    auto update = MakeUpdate<data::DominoGame>(room, ++number, hands.size());
    // Before gameplay the update carries no table, even if the test has already filled it.
    if (room == data::LobbyRoomState::Gameplay) {
      update->GameData = table;
    }
    for (std::size_t seat = 0; seat < hands.size(); ++seat) {
      auto& player = update->Players[seat];
      player.GameData = data::DominoRoomPlayerGameData{.State = states[seat],
                                                       .TeamNumber = static_cast<int>(seat),
                                                       .HandSize = static_cast<int>(hands[seat].size())};
      // Seat 0 is the player. Other seats reveal only their hand size until the round is finished.
      if (seat == 0 || table.State == data::DominoRoomGameplayState::RoundFinished) {
        player.GameData->Hand = hands[seat];
      }
    }
    return update;
  }
};

/// A Domino room with its table, but without a server. The player has the first seat.
class DominoRoom : public RoomFixture<data::DominoGame> {
 public:
  /// `scope` must provide everything that views need.
  DominoRoom(Scope& scope, int seats) : RoomFixture(scope, AddServices), dealer(seats) {
    RegisterDominoInRoom(scope);
    actions = &room->Get<FakeDominoActions>();
    // The settings go in before the table is created.
    SetSettings();
    Node& table = Make<GameTable_Domino>(*room, GetStageRoot(*room)).GetNode();
    tiles = table.FindInTree<TileController>();
    input = table.FindInTree<DominoGameTilesInputController>();
  }

  void SetSettings() { RoomFixture::SetSettings(dealer.settings); }
  void Send() { RoomFixture::Send(dealer.BuildUpdate()); }

  DominoDealer dealer;
  FakeDominoActions* actions = nullptr;
  TileController* tiles = nullptr;
  DominoGameTilesInputController* input = nullptr;

 private:
  // Static because it is handed to the base constructor, which runs before `dealer` and the other
  // members exist.
  static void AddServices(Scope& scope) {
    RegisterDominoServices(scope, "assets");
    scope.Singleton<DominoGameRoomUpdateProcessor>().As<GameRoomUpdateProcessor<data::DominoGame>>();
    scope.Singleton<FakeDominoActions>().As<DominoBaseGameActions>();
  }
};

}  // namespace client
