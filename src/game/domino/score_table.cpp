#include "score_table.h"

#include "services/sounds/sounds_and_vibrations.h"

namespace client {

namespace {

using Update = data::RoomUpdateDataOf<data::DominoGame>;
using Player = data::RoomUpdatePlayerDataOf<data::DominoGame>;

bool HasWonRound(const data::DominoTeamSchema& team, int targetScore) {
  using enum data::DominoRoomTeamGameplayState;
  return team.State == RoundWinners || (team.State == Gameplay && team.Score >= targetScore);
}

bool IsInTeam(const Player* player, int teamNumber) {
  return player && player->GameData && player->GameData->TeamNumber == teamNumber;
}

}  // namespace

void ScoreTableTeam::UpdateData(const Update& update) {
  const data::RoomUpdatePlayerData* self = update.GetPlayerRoomDataById(_room->SelfPlayerId());
  const data::DominoSettings* settings = _room->GameSettings();
  if (!self || !self->SeatIndex || !settings || !update.GameData || update.GameData->Teams.empty()) {
    return;
  }
  std::vector<const Player*> players = update.GetSpecificPlayers();
  int firstTeam = update.GameData->Teams.front().TeamNumber;
  auto isInFirst = [firstTeam](const Player* player) { return IsInTeam(player, firstTeam); };
  std::size_t teamSize = std::ranges::count_if(players, isInFirst) < 2 ? 1 : 2;
  const data::DominoTeamSchema* team = nullptr;
  for (std::size_t i = 0; i < _players.size(); ++i) {
    ScoreTablePlayer& slot = *_players[i];
    auto seat = std::optional((*self->SeatIndex + slot.SeatOrder()) % settings->Seats);
    auto player = std::ranges::find(players, seat, &Player::SeatIndex);
    bool isShown = i < teamSize && player != players.end() && (*player)->GameData;
    slot.SetActive(isShown);
    if (isShown) {
      slot.Show(**player);
      team = update.GameData->GetTeam((*player)->GameData->TeamNumber);
    }
  }
  SetActive(team != nullptr);
  if (team) {
    _team = *team;
    _targetScore->SetText("/" + std::to_string(settings->TargetScore));
    Show(_team, IsInTeam(static_cast<const Player*>(self), _team.TeamNumber));
  }
}

void ScoreTableTeamLine::Show(const data::DominoTeamSchema& team, bool isSelfTeam) {
  _scoreAnimation->UpdateScore(team.Score);
  _scoreAnimation->SetTeam(isSelfTeam);
}

ScoreTable::ScoreTable() {
  Child<Button>("open")->Clicked.Add(this, [this] { _animator->Set("ShowAvatars", !_animator->IsOn("ShowAvatars")); });
}

void ScoreTable::UpdateData(const Update& update) {
  std::size_t count = update.GameData ? update.GameData->Teams.size() : 0;
  for (std::size_t i = 0; i < _lines.size() && count > 0; ++i) {
    _lines[i]->SetActive(i < count);
    if (i < count) {
      _lines[i]->UpdateData(update);
    }
  }
}

void ScoreTable::SetScore(const std::vector<data::DominoTeamSchema>& teams) {
  for (const ScoreTableTeamLine* line : _lines) {
    auto team = std::ranges::find(teams, line->TeamNumber(), &data::DominoTeamSchema::TeamNumber);
    if (team != teams.end()) {
      line->Score().SetScore(team->Score);
    }
  }
}

void ScoreTable::AddScore(int score, int teamNumber, bool roundEnded, std::optional<int> syncScore) {
  for (const ScoreTableTeamLine* line : _lines) {
    if (line->TeamNumber() == teamNumber && line->GetNode().IsShown()) {
      line->Score().AddScore(score, roundEnded, syncScore);
    }
  }
}

void ScoreTable::ForceHide() {
  Hide();
  _animator->Pull("ForceHide");
}

void ScoreTable::SkipScoreAnimation() {
  for (const ScoreTableTeamLine* line : _lines) {
    line->Score().SkipScoreAnimation();
  }
}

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
  const data::DominoTeamSchema* own = update.GameData && self ? update.GameData->GetTeam(self->TeamNumber) : nullptr;
  if (!own || !settings) {
    return;
  }
  const std::vector<data::DominoTeamSchema>& teams = update.GameData->Teams;
  int target = settings->TargetScore;
  auto hasWon = [target](const data::DominoTeamSchema& team) { return HasWonRound(team, target); };
  if (std::ranges::count_if(teams, hasWon) == 1) {
    _hasWon = hasWon(*own);
  }
  _round->SetText("ui.game.results_window.round_number", {{"num", update.GameData->RoundNumber}});
  _pointsToWin->SetActive(std::ranges::all_of(teams, [target](const auto& team) { return team.Score < target; }));
  int left = std::max(target - own->Score, 0);
  _pointsToWin->SetTextWithPlurals(
      left,
      {"ui.game.results_window.points_to_win_one", "ui.game.results_window.points_to_win_few",
       "ui.game.results_window.points_to_win_many", "ui.game.results_window.points_to_win_other"},
      {{"target_score", left}});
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
  _sound = Play().Wait(_winOrLoseSoundDelay).Then([this] {
    if (_hasWon) {
      _sounds->Play(*_hasWon ? SoundType::DominoRoundResultsWin : SoundType::DominoRoundResultsLose);
    }
  });
}

void RoundResultsTable::HideResults() {
  _sound.Kill();
  _animator->Set("Shown", false);
}

}  // namespace client
