#pragma once

#include "game/domino/domino_game_tiles_input_controller.h"
#include "game/domino/game_table_domino.h"
#include "game/domino/register_domino.h"
#include "game/table/table_room.h"
#include "room/domino_game_actions.h"

namespace client {

/// Writes down the player's moves, and answers them when a test does.
class DominoActions : public DominoBaseGameActions {
 public:
  std::string story;
  std::deque<CompletionSource<bool>> answers;

  Task<bool> Lead(data::DominoTileSchema tile) override { return Tell("lead " + tile.ToText()); }
  Task<bool> Attack(data::DominoTileSchema tile, int index) override {
    return Tell("attack " + tile.ToText() + " " + std::to_string(index));
  }
  Task<bool> DrawBoneyard(int slot) override { return Tell("draw " + std::to_string(slot)); }

 private:
  Task<bool> Tell(const std::string& words) {
    story += words + "; ";
    return answers.emplace_back(this, false).Wait();
  }
};

/// Plays the server of a room: a test changes what lies where, and sends it.
struct DominoDealer {
  using State = data::DominoRoomPlayerGameplayState;
  using Update = data::LobbyRoomUpdateData<data::DominoGame>;
  using Tile = data::DominoTileSchema;

  data::DominoSettings settings;
  std::vector<std::vector<Tile>> hands;  // by seats
  std::vector<State> states;
  data::DominoRoomGameData table;
  data::LobbyRoomState room = data::LobbyRoomState::Checking;
  int number = 0;

  explicit DominoDealer(int seats) : hands(seats), states(seats, State::Cuckold) {
    settings.Seats = seats;
    table.RoundNumber = 1;
    for (int i = 0; i < seats; ++i) {
      table.Teams.push_back({.TeamNumber = i, .State = data::DominoRoomTeamGameplayState::Gameplay});
    }
  }

  static std::vector<Tile> Tiles(std::string_view text) {
    std::vector<Tile> tiles;
    for (std::size_t i = 0; i + 1 < text.size(); i += 3) {  // "63 55"
      tiles.push_back({.FirstEnd = text[i] - '0', .SecondEnd = text[i + 1] - '0'});
    }
    return tiles;
  }

  /// A tile of a hand goes to the table.
  void Lay(int seat, std::string_view tile, std::optional<int> index = {}) {
    std::vector<Tile>& hand = hands[seat];
    hand.erase(std::ranges::find(hand, Tiles(tile).front()));
    table.Table.push_back({.ConnectedToIndex = index, .Tile = Tiles(tile).front()});
  }

  std::shared_ptr<Update> Tell() {
    auto update = MakeUpdate<data::DominoGame>(room, ++number, hands.size());
    if (room == data::LobbyRoomState::Gameplay) {
      update->GameData = table;
    }
    for (std::size_t seat = 0; seat < hands.size(); ++seat) {
      auto& player = update->Players[seat];
      player.GameData = data::DominoRoomPlayerGameData{.State = states[seat],
                                                       .TeamNumber = static_cast<int>(seat),
                                                       .HandSize = static_cast<int>(hands[seat].size())};
      if (seat == 0 || table.State == data::DominoRoomGameplayState::RoundFinished) {
        player.GameData->Hand = hands[seat];
      }
    }
    return update;
  }
};

/// A room of Domino with its table, but without a server. The player has the first seat.
class DominoRoom : public TableRoom<data::DominoGame> {
 public:
  /// `scope` has all that views need.
  DominoRoom(Scope& scope, int seats) : TableRoom(scope, AddServices), dealer(seats) {
    RegisterDominoRoom(scope);
    actions = &room->Get<DominoActions>();
    SetSettings();
    Node& table = Make<GameTable_Domino>(*room, RootOf(*room)).GetNode();
    tiles = table.FindBelow<TileController>();
    input = table.FindBelow<DominoGameTilesInputController>();
  }

  void SetSettings() { TableRoom::SetSettings(dealer.settings); }
  void Send() { TableRoom::Send(dealer.Tell()); }

  DominoDealer dealer;
  DominoActions* actions = nullptr;
  TileController* tiles = nullptr;
  DominoGameTilesInputController* input = nullptr;

 private:
  static void AddServices(Scope& scope) {
    RegisterDominoServices(scope, "assets");
    scope.Singleton<DominoGameRoomUpdateProcessor>().As<GameRoomUpdateProcessor<data::DominoGame>>();
    scope.Singleton<DominoActions>().As<DominoBaseGameActions>();
  }
};

}  // namespace client
