/*
 * Keeps the header of a tournament table in step with the room. Each update decides whether the
 * exit is shown, then fills the stage's colours, progress and prize, and finally the rules. Each
 * part has its own null check, so missing data leaves that part as it was.
 */
#include "quarn_tournament_game_screen_header.h"

#include "services/configs/presets_service.h"
#include "tournament_stage.h"
#include "util/text_helper.h"

namespace client {

void QuarnTournamentGameScreenHeader::OnCreate() {
  _room->Updated.Add(this, &QuarnTournamentGameScreenHeader::Refresh);
  Refresh();
}

HandleBackButtonResult QuarnTournamentGameScreenHeader::HandleBackButton() {
  _buttons->HandleBackButton();
  return HandleBackButtonResult::Block;
}

void QuarnTournamentGameScreenHeader::Refresh() {
  constexpr std::size_t MaxLength = 6;
  const RoomUpdate<data::QuarnGame>& update = _room->SpecificRoomUpdateData();
  const auto* player = update ? update->GetPlayerGameDataById(_room->SelfPlayerId()) : nullptr;
  // The exit is also shown when there is no data for the local player, and is hidden only during
  // their unfinished game.
  _buttons->SetExitShown(!player || player->IsGameFinished());
  if (const TournamentStage* stage = AsTournamentStage(update.get())) {
    ApplyColours(_presets->GamePresets.GetTablePreset(stage->CityId));
    _seriesProgress->SetSeriesProgress(stage->ToSeriesProgress(), stage->StagesCount);
    _reward->SetText("<sprite=resource_points> " + ToShortString(stage->PointsReward, MaxLength) + "  " +
                     ToShortCurrencyString(stage->BetReward, MaxLength));
  }
  // Settings don't depend on the stage, so the rules can appear even without one.
  if (const data::QuarnSettings* settings = _room->GameSettings()) {
    _rules->SetText(DescribeQuarnRules(*settings, *_configsKeeper));
  }
}

void QuarnTournamentGameScreenHeader::ApplyColours(const data::TablePreset& table) {
  _background->SetFill(table.HeaderBackgroundColor);
  _reward->SetColour(table.HeaderTextColor);
  _rules->SetColour(table.HeaderTextColor);
  _rewardLabel->SetColour(table.HeaderDarkerTextColor);
  _rulesLabel->SetColour(table.HeaderDarkerTextColor);
}

}  // namespace client
