#include "round_results_table.h"

#include "services/sounds/sound_type.h"
#include "services/sounds/sounds_and_vibrations.h"

namespace client {

namespace {

using Update = data::RoomUpdateDataOf<data::DominoGame>;

bool HasWonRound(const data::DominoTeamSchema& team, int targetScore) {
  using enum data::DominoRoomTeamGameplayState;
  return team.State == RoundWinners || (team.State == Gameplay && team.Score >= targetScore);
}

}  // namespace

void ScoreTableTeamRow::Show(const data::DominoTeamSchema& team, bool isSelfTeam) {
  bool hasWon = HasWonRound(team, _room->GameSettings()->TargetScore);
  _crown->SetActive(hasWon);
  _roundScoreSelfTeam->ApplyItems(!hasWon || team.RoundScore < 1 ? "Lose" : isSelfTeam ? "Self" : "Other");
  _roundScore->SetText(std::to_string(team.RoundScore));
  _totalScore->SetText(std::to_string(team.Score));
}

void RoundResultsTable::UpdateData(const Update& update) {
  _hasWon.reset();
  const data::DominoRoomPlayerGameData* self = update.GetPlayerGameDataById(_room->SelfPlayerId().value_or(0));
  const data::DominoSettings* settings = _room->GameSettings();
  const data::DominoTeamSchema* ownTeam =
      update.GameData && self ? update.GameData->GetTeam(self->TeamNumber) : nullptr;
  if (!ownTeam || !settings) {
    return;
  }
  const std::vector<data::DominoTeamSchema>& teams = update.GameData->Teams;
  int targetScore = settings->TargetScore;
  auto hasWon = [targetScore](const data::DominoTeamSchema& team) { return HasWonRound(team, targetScore); };
  if (std::ranges::count_if(teams, hasWon) == 1) {
    _hasWon = hasWon(*ownTeam);
  }
  _round->SetText("ui.game.results_window.round_number", {{"num", update.GameData->RoundNumber}});
  _pointsToWin->SetActive(
      std::ranges::all_of(teams, [targetScore](const auto& team) { return team.Score < targetScore; }));
  int pointsLeft = std::max(targetScore - ownTeam->Score, 0);
  _pointsToWin->SetTextWithPlurals(
      pointsLeft,
      {"ui.game.results_window.points_to_win_one", "ui.game.results_window.points_to_win_few",
       "ui.game.results_window.points_to_win_many", "ui.game.results_window.points_to_win_other"},
      {{"target_score", pointsLeft}});
  for (std::size_t i = 0; i < _rows.size(); ++i) {
    _rows[i]->SetActive(i < teams.size());
    if (i < teams.size()) {
      _rows[i]->UpdateData(update);
    }
  }
}

void RoundResultsTable::ShowResults() {
  _animator->Set("Shown", true);
  _sounds->Play(SoundType::DominoRoundResultsShow);
  _soundDelay = Play().Wait(_winOrLoseSoundDelay).Then([this] {
    if (_hasWon) {
      _sounds->Play(*_hasWon ? SoundType::DominoRoundResultsWin : SoundType::DominoRoundResultsLose);
    }
  });
}

void RoundResultsTable::HideResults() {
  _soundDelay.Kill();
  _animator->Set("Shown", false);
}

}  // namespace client
