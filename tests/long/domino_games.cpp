// Plays whole games of Domino by taps and drags, in every mode, alone and in pairs: domino_games [GAMES]

#include "game/domino/domino_game_tiles_input_controller.h"
#include "game/domino/tile_controller.h"
#include "services/saves/player_storage_service.h"
#include "whole_games.h"

namespace client {

namespace {

class DominoGames : public WholeGames {
 protected:
  DominoGames() { game = "domino"; }

  /// All kinds of tables come in turn.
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
    const Kind& kind = Kinds[_games++ % std::size(Kinds)];
    data::RoomSettingsOf<data::DominoGame> settings;
    settings.Bet = 100;
    settings.SpecificGameSettings.Seats = kind.seats;
    settings.SpecificGameSettings.Mode = kind.mode;
    settings.SpecificGameSettings.TeamSize = kind.teamSize;
    settings.SpecificGameSettings.TargetScore = kind.targetScore;
    Find<LobbyScreen>()->Home()->Get<DominoPlayerStorageService>().SetLastRoomSettings(settings);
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
    auto placeOf = [&](const auto& body) { return tiles.Show(body.ToSpace().position); };
    std::vector<Tile*> usable;
    std::ranges::copy_if(hand, std::back_inserter(usable), [&](auto* tile) { return input.CanBePlayed(*tile); });
    if (tiles.BoneyardZone().CanSelectTile()) {
      Tap(placeOf(*Any(tiles.BoneyardZone().Tiles())));
    } else if (!input.MoveHints().empty()) {
      Tap(placeOf(*Any(input.MoveHints())));
    } else if (!hand.empty() && random.Integer(0, 10) == 0) {
      Drag(placeOf(*Any(hand)), {random.Number(100, 980), random.Number(500, 1700)});
    } else if (!usable.empty() && random.Integer(0, 2) == 0) {
      Tap(placeOf(*Any(usable)));
    } else if (!usable.empty()) {
      Drag(placeOf(*Any(usable)), placeOf(tiles.TableZone()));
    }
  }

  bool CheckTable() override {
    auto* tiles = Find<TileController>();
    auto update = tiles ? GetRestingUpdate<data::DominoGame>(*tiles->Home()) : nullptr;
    if (!update || tiles->TableZone().MovePending() || tiles->BoneyardSpeculativeDrawMode() ||
        update->GameData->State == data::DominoRoomGameplayState::RoundFinished) {
      return false;
    }
    EXPECT_TRUE(std::ranges::equal(tiles->TableZone().Tiles(), update->GameData->Table, {}, &Tile::Values,
                                   &data::DominoTableTileSchema::Tile));
    for (const auto* player : update->GetSpecificPlayers()) {
      const std::vector<PlayerTilesZone*>& others = tiles->OpponentsZones();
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
  std::size_t _games = 0;
};

TEST_F(DominoGames, ArePlayedToTheEnd) { PlayGames(); }

}  // namespace

}  // namespace client

int main(int count, char** arguments) { return client::WholeGames::Run(count, arguments); }
