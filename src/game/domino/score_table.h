#pragma once

#include "players/badge/player_info_component.h"
#include "room/room_data_model.h"
#include "score_animation.h"

namespace client {

/// Shows a member of a team. `seatOrder` is 0 for the local player, 1 for the next player around the table, and so on.
class ScoreTablePlayer : public Component {
 public:
  int SeatOrder() const { return _seatOrder; }
  void Show(const data::RoomUpdatePlayerData& player) { _player->TryUpdatePlayer(player); }

 private:
  Child<PlayerInfoComponent> _player{"player"};
  Setting<int> _seatOrder{"seatOrder"};
};

/// Base class of the components that show a team and its score.
class ScoreTableTeam : public Component {
 public:
  int TeamNumber() const { return _team.TeamNumber; }

  /// Shows the team whose players sit in this component's seats. Hides the component if there is no such team.
  void UpdateData(const data::RoomUpdateDataOf<data::DominoGame>& update);

 protected:
  virtual void Show(const data::DominoTeamSchema& team, bool isSelfTeam) = 0;

  Inject<RoomDataModelOf<data::DominoGame>> _room;

 private:
  const data::DominoTeamSchema* ShowPlayersAndFindTeam(const data::RoomUpdateDataOf<data::DominoGame>& update,
                                                       int selfSeat, int seatCount);

  Children<ScoreTablePlayer> _players{"players"};
  Child<Text> _targetScore{"targetScore"};
  data::DominoTeamSchema _team;
};

/// A team in the ScoreTable.
class ScoreTableTeamLine : public ScoreTableTeam {
 public:
  ScoreAnimation& Score() const { return *_scoreAnimation; }

 private:
  void Show(const data::DominoTeamSchema& team, bool isSelfTeam) override;

  Child<ScoreAnimation> _scoreAnimation{"scoreAnimation"};
};

/// Shows the scores of all teams during a game. A tap opens it to show the team members. While it is closed, tiles are
/// drawn above it, so the table has to forward touches to HandleTouch.
class ScoreTable : public Component {
 public:
  Event<> OpenChanged;

  /// Opens the score table if it is closed, and closes it if it is open. Ignores touches outside it.
  void HandleTouch(Point stagePoint);

  void UpdateData(const data::RoomUpdateDataOf<data::DominoGame>& update);
  void SetScore(const std::vector<data::DominoTeamSchema>& teams);
  void AddScore(int score, int teamNumber, bool roundEnded, std::optional<int> serverTotal);
  void SkipScoreAnimation();
  void Hide() { SetOpen(false); }

  /// Closes the score table and fades it in.
  void ForceHide();

 private:
  void SetOpen(bool isOpen);

  Child<Animator> _animator{"animator"};
  Child<Node> _board{"lines"};
  Children<ScoreTableTeamLine> _lines{"lines"};
};

}  // namespace client
