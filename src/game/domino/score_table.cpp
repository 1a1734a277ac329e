#include "score_table.h"

namespace client {

namespace {

using Update = data::RoomUpdateDataOf<data::DominoGame>;

using Player = data::RoomUpdatePlayerDataOf<data::DominoGame>;

bool IsInTeam(const Player* player, int teamNumber) {
  return player && player->GameData && player->GameData->TeamNumber == teamNumber;
}

}  // namespace

void ScoreTableTeam::UpdateData(const Update& update) {
  const data::RoomUpdatePlayerData* self = update.GetPlayerRoomDataById(_room->SelfPlayerId());
  const data::DominoSettings* settings = _room->GameSettings();
  if (!self || !self->SeatIndex || !settings || settings->Seats < 1 || !update.GameData ||
      update.GameData->Teams.empty()) {
    return;
  }
  std::vector<const Player*> players = update.GetSpecificPlayers();
  int firstTeamNumber = update.GameData->Teams.front().TeamNumber;
  auto isInFirstTeam = [firstTeamNumber](const Player* player) { return IsInTeam(player, firstTeamNumber); };
  std::size_t teamSize = std::ranges::count_if(players, isInFirstTeam) < 2 ? 1 : 2;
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

void ScoreTable::HandleTouch(Point stagePoint) {
  bool isInsideTable = GetNode().Area().Contains(GetNode().ToStage().Inverse()(stagePoint));
  if (isInsideTable && _board->Area().Contains(_board->ToStage().Inverse()(stagePoint))) {
    SetOpen(!_animator->IsOn("ShowAvatars"));
  }
}

void ScoreTable::SetOpen(bool isOpen) {
  if (_animator->IsOn("ShowAvatars") != isOpen) {
    _animator->Set("ShowAvatars", isOpen);
    OpenChanged.Raise();
  }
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

void ScoreTable::AddScore(int score, int teamNumber, bool roundEnded, std::optional<int> serverTotal) {
  for (const ScoreTableTeamLine* line : _lines) {
    if (line->TeamNumber() == teamNumber && line->GetNode().IsShown()) {
      line->Score().AddScore(score, roundEnded, serverTotal);
    }
  }
}

void ScoreTable::ForceHide() {
  Hide();
  _animator->Fire("ForceHide");
}

void ScoreTable::SkipScoreAnimation() {
  for (const ScoreTableTeamLine* line : _lines) {
    line->Score().SkipScoreAnimation();
  }
}

}  // namespace client
