#pragma once

#include "players/badge/player_info_component.h"
#include "room/room_data_model.h"
#include "score_animation.h"

namespace client {

/// A member of a team. `seatOrder` tells who: 0 is this player, 1 the next one around the table.
class ScoreTablePlayer : public Component {
 public:
  int SeatOrder() const { return _seatOrder; }
  void Show(const data::RoomUpdatePlayerData& player) { _player->TryUpdatePlayer(player); }

 private:
  Child<PlayerInfoComponent> _player{"player"};
  Setting<int> _seatOrder{"seatOrder"};
};

/// A team and its score, in one of the tables.
class ScoreTableTeam : public Component {
 public:
  int TeamNumber() const { return _team.TeamNumber; }

  /// Takes what an update says of the team that sits there, or hides it if there is none.
  void UpdateData(const data::RoomUpdateDataOf<data::DominoGame>& update);

 protected:
  virtual void Show(const data::DominoTeamSchema& team, bool isSelfTeam) = 0;

  Inject<RoomDataModelOf<data::DominoGame>> _room;

 private:
  Children<ScoreTablePlayer> _players{"players"};
  Child<Text> _targetScore{"targetScore"};
  data::DominoTeamSchema _team;
};

/// A team on the board that is always there.
class ScoreTableTeamLine : public ScoreTableTeam {
 public:
  ScoreAnimation& Score() const { return *_scoreAnimation; }

 private:
  void Show(const data::DominoTeamSchema& team, bool isSelfTeam) override;

  Child<ScoreAnimation> _scoreAnimation{"scoreAnimation"};
};

/// The board with the scores of all teams. A tap opens it, to show who plays with whom. It lies under the tiles until
/// then, so the table has to tell it of fingers.
class ScoreTable : public Component {
 public:
  Event<> OpenChanged;

  /// Minds only a finger that is on it.
  void Touch(Point finger);

  void UpdateData(const data::RoomUpdateDataOf<data::DominoGame>& update);
  void SetScore(const std::vector<data::DominoTeamSchema>& teams);
  void AddScore(int score, int teamNumber, bool roundEnded, std::optional<int> syncScore);
  void SkipScoreAnimation();
  void Hide() { SetOpen(false); }
  void ForceHide();

 private:
  void SetOpen(bool isOpen);

  Child<Animator> _animator{"animator"};
  Child<Node> _board{"lines"};
  Children<ScoreTableTeamLine> _lines{"lines"};
};

}  // namespace client
