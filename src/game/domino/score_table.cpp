/*
 * Finds out which team each score component stands for and shows its members and score. A
 * component has no fixed team: it looks at the seats it covers, counted from the local player, and
 * takes the team of whoever sits there. ScoreTable hands updates to its lines, and each line
 * remembers its team. SetScore and AddScore find lines by that remembered team, so UpdateData has
 * to come before them.
 */
#include "score_table.h"

namespace client {

namespace {

using Update = data::RoomUpdateDataOf<data::DominoGame>;

using Player = data::RoomUpdatePlayerDataOf<data::DominoGame>;

// Requires a player with GameData, which callers check first.
int GetTeamNumber(const Player& player) { return player.GameData->TeamNumber; }

/// Returns the player in a seat. Returns null if the seat is empty, or if its player is not in the game.
const Player* FindPlayerInGame(const std::vector<const Player*>& players, int seat) {
  // The seat is compared as an optional, so a player without a seat never matches.
  auto player = std::ranges::find(players, std::optional(seat), &Player::SeatIndex);
  return player != players.end() && (*player)->GameData ? *player : nullptr;
}

/// Returns 1 or 2.
std::size_t GetTeamSize(const std::vector<const Player*>& players, int teamNumber) {
  // Players without GameData are skipped. A team with no member found still counts as size 1.
  auto isInTeam = [&](const Player* player) { return player->GameData && GetTeamNumber(*player) == teamNumber; };
  return std::ranges::count_if(players, isInTeam) > 1 ? 2 : 1;
}

}  // namespace

void ScoreTableTeam::UpdateData(const Update& update) {
  auto* self = static_cast<const Player*>(update.GetPlayerRoomDataById(_room->SelfPlayerId()));
  const data::DominoSettings* settings = _room->GameSettings();
  // Seats are counted from the local player's, so nothing can be placed without it. A seat count
  // of zero would break the modulo in ShowPlayersAndFindTeam.
  bool hasSeat = self && self->SeatIndex && settings && settings->Seats > 0;
  bool hasTeams = update.GameData && !update.GameData->Teams.empty();
  // What was shown before stays unchanged.
  if (!hasSeat || !hasTeams) {
    return;
  }
  const data::DominoTeamSchema* team = ShowPlayersAndFindTeam(update, *self->SeatIndex, settings->Seats);
  SetActive(team != nullptr);
  if (team) {
    // A copy, because TeamNumber is asked for long after this update.
    _team = *team;
    _targetScore->SetText("/" + std::to_string(settings->TargetScore));
    bool isSelfTeam = self->GameData && GetTeamNumber(*self) == _team.TeamNumber;
    Show(_team, isSelfTeam);
  }
}

/// Shows the players who sit in this component's seats. Returns their team, or null if all of these seats are empty.
const data::DominoTeamSchema* ScoreTableTeam::ShowPlayersAndFindTeam(const Update& update, int selfSeat,
                                                                     int seatCount) {
  std::vector<const Player*> players = update.GetSpecificPlayers();
  std::size_t teamSize = GetTeamSize(players, update.GameData->Teams.front().TeamNumber);  // the same for all teams
  const Player* teamMember = nullptr;
  for (std::size_t i = 0; i < _players.size(); ++i) {
    ScoreTablePlayer& slot = *_players[i];
    // With 4 seats and the local player in seat 3, order 2 gives (3 + 2) % 4 = 1, the seat
    // opposite.
    int seat = (selfSeat + slot.SeatOrder()) % seatCount;
    bool isSeatOfTeam = i < teamSize;  // if everybody plays alone, an opponent can sit in the second seat
    const Player* player = isSeatOfTeam ? FindPlayerInGame(players, seat) : nullptr;
    slot.SetActive(player != nullptr);
    if (player) {
      slot.Show(*player);
      teamMember = player;
    }
  }
  // With two members found, the last one decides, which is enough as partners share a team number.
  return teamMember ? update.GameData->GetTeam(GetTeamNumber(*teamMember)) : nullptr;
}

void ScoreTableTeamLine::Show(const data::DominoTeamSchema& team, bool isSelfTeam) {
  // UpdateScore leaves a higher score to AddScore, so the points are not shown before they fly in.
  _scoreAnimation->UpdateScore(team.Score);
  _scoreAnimation->SetTeam(isSelfTeam);
}

void ScoreTable::HandleTouch(Point stagePoint) {
  auto contains = [&](const Node& node) {
    // Area is in the node's own coordinates, so the touch has to be converted for each node
    // separately.
    draw::Transform stageToNode = node.ToStage().Inverse();
    return node.Area().Contains(stageToNode(stagePoint));
  };
  bool isOnVisiblePart = contains(GetNode()) && contains(*_board);  // the node clips the board while it is closed
  if (isOnVisiblePart) {
    bool isOpen = _animator->IsOn("ShowAvatars");
    SetOpen(!isOpen);
  }
}

void ScoreTable::SetOpen(bool isOpen) {
  bool wasOpen = _animator->IsOn("ShowAvatars");
  // Listeners hear only of real changes: hiding a closed table raises nothing.
  if (isOpen != wasOpen) {
    _animator->Set("ShowAvatars", isOpen);
    OpenChanged.Raise();
  }
}

void ScoreTable::UpdateData(const Update& update) {
  if (!update.GameData || update.GameData->Teams.empty()) {
    return;
  }
  for (std::size_t i = 0; i < _lines.size(); ++i) {
    bool hasTeam = i < update.GameData->Teams.size();
    // This goes by the number of teams alone. The line's own UpdateData runs afterwards, because
    // it may hide the line again if its seats are empty.
    _lines[i]->SetActive(hasTeam);
    if (hasTeam) {
      _lines[i]->UpdateData(update);
    }
  }
}

void ScoreTable::SetScore(const std::vector<data::DominoTeamSchema>& teams) {
  for (const ScoreTableTeamLine* line : _lines) {
    auto team = std::ranges::find(teams, line->TeamNumber(), &data::DominoTeamSchema::TeamNumber);
    // A line whose team is not in the list keeps its score.
    if (team != teams.end()) {
      line->Score().SetScore(team->Score);
    }
  }
}

void ScoreTable::AddScore(int score, int teamNumber, bool roundEnded, std::optional<int> serverTotal) {
  for (const ScoreTableTeamLine* line : _lines) {
    // A hidden line can still remember a team from an earlier update, so the number alone is not
    // enough.
    if (line->TeamNumber() == teamNumber && line->GetNode().IsShown()) {
      line->Score().AddScore(score, roundEnded, serverTotal);
    }
  }
}

void ScoreTable::ForceHide() {
  // Goes through Hide so that OpenChanged is raised if the table was open.
  Hide();
  _animator->Fire("ForceHide");
}

void ScoreTable::SkipScoreAnimation() {
  for (const ScoreTableTeamLine* line : _lines) {
    line->Score().SkipScoreAnimation();
  }
}

}  // namespace client
