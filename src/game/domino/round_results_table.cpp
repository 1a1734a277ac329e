#include "round_results_table.h"

#include "services/sounds/sound_type.h"
#include "services/sounds/sounds_and_vibrations.h"

namespace client {

namespace {

using Update = data::RoomUpdateDataOf<data::DominoGame>;

/// Also true if the team has ended the game in the middle of the round. In All Fives, moves score, too.
bool HasWonRound(const data::DominoTeamSchema& team, int targetScore) {
  using enum data::DominoRoomTeamGameplayState;
  bool hasEndedGameWithMove = team.State == Gameplay && team.Score >= targetScore;
  return team.State == RoundWinners || hasEndedGameWithMove;
}

}  // namespace

void ScoreTableTeamRow::Show(const data::DominoTeamSchema& team, bool isSelfTeam) {
  bool hasWon = HasWonRound(team, _room->GameSettings()->TargetScore);
  _crown->SetActive(hasWon);
  bool hasWonPoints = hasWon && team.RoundScore > 0;
  if (hasWonPoints) {
    _roundScoreStyle->ApplyItems(isSelfTeam ? "Self" : "Other");
  } else {
    _roundScoreStyle->ApplyItems("Lose");
  }
  _roundScore->SetText(std::to_string(team.RoundScore));
  _totalScore->SetText(std::to_string(team.Score));
}

void RoundResultsTable::UpdateData(const Update& update) {
  _hasOwnTeamWon.reset();
  const data::DominoRoomPlayerGameData* self = update.GetPlayerGameDataById(_room->SelfPlayerId());
  const data::DominoSettings* settings = _room->GameSettings();
  const data::DominoTeamSchema* ownTeam =
      update.GameData && self ? update.GameData->GetTeam(self->TeamNumber) : nullptr;
  if (!ownTeam || !settings) {
    return;
  }
  const std::vector<data::DominoTeamSchema>& teams = update.GameData->Teams;
  // A team also wins the round if it reaches the target score with a move, because that ends the game.
  auto hasWon = [settings](const data::DominoTeamSchema& team) { return HasWonRound(team, settings->TargetScore); };
  bool hasOneWinner = std::ranges::count_if(teams, hasWon) == 1;
  if (hasOneWinner) {  // a draw has several winners, and no sound for winning or losing
    _hasOwnTeamWon = hasWon(*ownTeam);
  }
  _round->SetText("ui.game.results_window.round_number", {{"num", update.GameData->RoundNumber}});
  ShowPointsToWin(*ownTeam, teams, settings->TargetScore);
  for (std::size_t i = 0; i < _rows.size(); ++i) {
    bool hasTeam = i < teams.size();
    _rows[i]->SetActive(hasTeam);
    if (hasTeam) {
      _rows[i]->UpdateData(update);
    }
  }
}

void RoundResultsTable::ShowPointsToWin(const data::DominoTeamSchema& ownTeam,
                                        const std::vector<data::DominoTeamSchema>& teams, int targetScore) {
  bool isGameOver = std::ranges::any_of(teams, [&](const auto& team) { return team.Score >= targetScore; });
  _pointsToWin->SetActive(!isGameOver);
  int pointsLeft = std::max(targetScore - ownTeam.Score, 0);
  _pointsToWin->SetTextWithPlurals(
      pointsLeft,
      {"ui.game.results_window.points_to_win_one", "ui.game.results_window.points_to_win_few",
       "ui.game.results_window.points_to_win_many", "ui.game.results_window.points_to_win_other"},
      {{"target_score", pointsLeft}});  // the name of this parameter in the texts
}

void RoundResultsTable::ShowResults() {
  _animator->Set("Shown", true);
  _sounds->Play(SoundType::DominoRoundResultsShow);
  _soundDelay = Play().Wait(_winOrLoseSoundDelay).Then([this] { PlayWinOrLoseSound(); });
}

void RoundResultsTable::PlayWinOrLoseSound() {
  if (_hasOwnTeamWon) {
    _sounds->Play(*_hasOwnTeamWon ? SoundType::DominoRoundResultsWin : SoundType::DominoRoundResultsLose);
  }
}

void RoundResultsTable::HideResults() {
  _soundDelay.Kill();
  _animator->Set("Shown", false);
}

}  // namespace client
