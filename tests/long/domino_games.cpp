// Plays complete games of Domino with taps and drags, in every mode, solo and in pairs. Usage: domino_games [GAMES]

#include "full_game_test.h"
#include "game/domino/domino_game_tiles_input_controller.h"
#include "game/domino/tile_controller.h"
#include "services/saves/player_storage_service.h"

namespace client {

namespace {

// Plays Domino by taps and drags on the real table controllers and compares the shown tiles with
// the settled game update. ChooseRules() stores the settings of the next kind of table in the
// lobby's storage service. Act() makes at most one random move per call, and CheckTable() compares
// the table, the own hand and the opponents' tile counts once no move is under way.
class DominoGames : public FullGameTest {
 protected:
  DominoGames() { game = "domino"; }

  /// Cycles through all kinds of tables.
  std::string ChooseRules() override {
    using enum data::DominoGameMode;
    struct Kind {
      const char* name;
      data::DominoGameMode mode;
      int seats;
      data::TeamSize teamSize;
      int targetScore;
    };
    static constexpr Kind Kinds[] = {{"Classic for two", Classic, 2, data::TeamSize::Solo, 50},
                                     {"All Fives for four", AllFives, 4, data::TeamSize::Solo, 100},
                                     {"Goat in pairs", Goat, 4, data::TeamSize::Duo, 51},
                                     {"All Fives for two", AllFives, 2, data::TeamSize::Solo, 100},
                                     {"Classic in pairs", Classic, 4, data::TeamSize::Duo, 50},
                                     {"Goat for two", Goat, 2, data::TeamSize::Solo, 51},
                                     {"All Fives for three", AllFives, 3, data::TeamSize::Solo, 100},
                                     {"Classic for three", Classic, 3, data::TeamSize::Solo, 50},
                                     {"Classic for four", Classic, 4, data::TeamSize::Solo, 50}};
    // The index runs on and wraps around: calls 0 to 8 take the kinds in order, and call 9 starts
    // again with Classic for two.
    const Kind& kind = Kinds[_gameIndex++ % std::size(Kinds)];
    data::RoomSettingsOf<data::DominoGame> settings;
    settings.Bet = 100;
    settings.SpecificGameSettings.Seats = kind.seats;
    settings.SpecificGameSettings.Mode = kind.mode;
    settings.SpecificGameSettings.TeamSize = kind.teamSize;
    settings.SpecificGameSettings.TargetScore = kind.targetScore;
    // The storage service comes from the lobby's scope, so the lobby must be on the stage at this
    // point.
    Find<LobbyScreen>()->GetScope()->Get<DominoPlayerStorageService>().SetLastRoomSettings(settings);
    return kind.name;
  }

  void Act() override {
    if (auto* tiles = Find<TileController>()) {
      Act(*tiles);
    }
  }

  void Act(TileController& tiles) {
    auto& input = *Find<DominoGameTilesInputController>();
    const std::vector<Tile*>& hand = tiles.SelfPlayerZone().Tiles();
    auto positionOf = [&](const auto& body) { return tiles.ToStage(body.WorldPose().position); };
    std::vector<Tile*> usable;
    std::ranges::copy_if(hand, std::back_inserter(usable), [&](auto* tile) { return input.CanBePlayed(*tile); });
    // The first branch that fits decides. Drawing from the boneyard comes before everything else,
    // and an open choice between move hints comes before picking another tile.
    if (tiles.BoneyardZone().CanSelectTile()) {
      Tap(positionOf(*Any(tiles.BoneyardZone().Tiles())));
    } else if (!input.MoveHints().empty()) {
      Tap(positionOf(*Any(input.MoveHints())));
    } else if (!hand.empty() && random.Integer(0, 10) == 0) {
      // The tile need not be playable and the goal is a random point, so drops that are no valid
      // move occur, too.
      Drag(positionOf(*Any(hand)), {random.Number(100, 980), random.Number(500, 1700)});
    } else if (!usable.empty() && random.Integer(0, 2) == 0) {
      Tap(positionOf(*Any(usable)));
    } else if (!usable.empty()) {
      Drag(positionOf(*Any(usable)), positionOf(tiles.TableZone()));
    }
  }

  bool CheckTable() override {
    auto* tiles = Find<TileController>();
    auto update = tiles ? GetSettledUpdate<data::DominoGame>(*tiles->GetScope()) : nullptr;
    // While a move is pending or a draw is only assumed, the table may be ahead of the update, so
    // nothing is compared.
    if (!update || tiles->TableZone().MovePending() || tiles->BoneyardSpeculativeDrawMode() ||
        update->GameData->State == data::DominoRoomGameplayState::RoundFinished) {
      return false;
    }
    // The order of the tiles counts here, whereas the own hand below is compared as a permutation.
    EXPECT_TRUE(std::ranges::equal(tiles->TableZone().Tiles(), update->GameData->Table, {}, &Tile::Values,
                                   &data::DominoTableTileSchema::Tile));
    for (const auto* player : update->GetSpecificPlayers()) {
      const std::vector<PlayerTilesZone*>& others = tiles->OpponentZones();
      // A player without an opponent zone is taken to be the client's own player, whose tile
      // values are compared. For opponents, only the number of tiles is.
      auto zone = std::ranges::find(others, std::optional(player->Id), &PlayerTilesZone::PlayerId);
      if (zone != others.end()) {
        EXPECT_EQ((*zone)->GetTileCount(), player->GameData->HandSize);
      } else {
        EXPECT_TRUE(std::ranges::is_permutation(tiles->SelfPlayerZone().Tiles(), player->GameData->Hand.value(), {},
                                                &Tile::Values));
      }
    }
    return true;
  }

 private:
  std::size_t _gameIndex = 0;
};

TEST_F(DominoGames, ArePlayedToTheEnd) { PlayGames(); }

}  // namespace

}  // namespace client

int main(int count, char** arguments) { return client::FullGameTest::Run(count, arguments); }
