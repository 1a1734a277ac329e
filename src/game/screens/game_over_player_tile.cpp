/*
 * Translates a player's result into the names of visual states. The result type gives a base name,
 * and a suffix tells the local player from opponents. Filling and revealing the tile are separate
 * steps, so that a table can set all values first and let its tiles appear one by one.
 */
#include "game_over_player_tile.h"

namespace client {

namespace {

std::string_view GetStateName(data::PlayerGameResultType type) {
  constexpr std::string_view NeutralState = "Common";
  switch (type) {
    case data::PlayerGameResultType::Win:
      return "Winner";
    case data::PlayerGameResultType::Lose:
    case data::PlayerGameResultType::Surrender:
    case data::PlayerGameResultType::Timeout:
      return "Loser";
    // A draw ends up here, as does a type that isn't listed above.
    default:
      return NeutralState;
  }
}

// Lets the player badge show a result. Fields of PlayerPublic that aren't copied here keep their
// defaults.
data::PlayerPublic ToPlayerPublic(const data::PlayerResultData& result) {
  data::PlayerPublic player;
  player.Id = result.Id;
  player.Name = result.Name;
  player.AvatarUrl = result.AvatarUrl;
  player.LeagueId = result.LeagueId;
  player.CityId = result.CityId;
  player.TrophyTier = result.TrophyTier;
  player.ProfileStatusId = result.ProfileStatusId;
  return player;
}

}  // namespace

void GameOverPlayerTile::SetValue(const data::PlayerResultData& result, bool isSelf) {
  std::string state(GetStateName(result.Type));
  _place->SetText(std::to_string(result.Place));
  _playerInfo->SetPlayer(ToPlayerPublic(result));
  _medalColours->ApplyItems(state);
  // If a winner is the local player, both colours use WinnerPlayer. A winning opponent gets
  // Opponent here and WinnerOpponent for the amount.
  _backgroundColours->ApplyItems(isSelf ? state + "Player" : "Opponent");  // the same for all opponents
  _amountColour->ApplyItems(isSelf ? state + "Player" : state + "Opponent");
  _currency->SetCurrency({data::Currency::Chips, result.Revenue});
}

Task<> GameOverPlayerTile::ShowTileAfterDelay(double seconds) {
  co_await Delay(seconds);
  _animator->Set("IsShow", true);
}

}  // namespace client
