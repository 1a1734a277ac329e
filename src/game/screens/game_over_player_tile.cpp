#include "game_over_player_tile.h"

namespace client {

namespace {

std::string_view GetStateName(data::PlayerGameResultType type) {
  using enum data::PlayerGameResultType;
  bool hasLost = type == Lose || type == Surrender || type == Timeout;
  return type == Win ? "Winner" : hasLost ? "Loser" : "Common";
}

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
  _gameOverPlayerState->ApplyItems(state);
  _uiGradient->ApplyItems(isSelf ? state + "Player" : "Opponent");
  _colors->ApplyItems(state + (isSelf ? "Player" : "Opponent"));
  _currency->SetCurrency({data::Currency::Chips, result.Revenue}, true);
}

Task<> GameOverPlayerTile::ShowTileAfterDelay(double seconds) {
  co_await Delay(seconds);
  _animator->Set("IsShow", true);
}

}  // namespace client
