#pragma once

#include "room/room_data_model.h"
#include "score_table.h"
#include "ui/states/states.h"
#include "ui/widgets/localized_text.h"

namespace client {

/// A team's row in the RoundResultsTable.
class ScoreTableTeamRow : public ScoreTableTeam {
 private:
  void Show(const data::DominoTeamSchema& team, bool isSelfTeam) override;

  Child<Node> _crown{"crown"};
  Child<Text> _roundScore{"roundScore"};
  Child<States> _roundScoreStyle{"roundScoreStyle"};
  Child<Text> _totalScore{"totalScore"};
};

/// Shows the results of a round, and how many points the local player's team still needs to win.
class RoundResultsTable : public Component {
 public:
  void UpdateData(const data::RoomUpdateDataOf<data::DominoGame>& update);
  void ShowResults();
  void HideResults();

 private:
  void ShowPointsToWin(const data::DominoTeamSchema& ownTeam, const std::vector<data::DominoTeamSchema>& teams,
                       int targetScore);
  void PlayWinOrLoseSound();

  Inject<RoomDataModelOf<data::DominoGame>> _room;
  Inject<SoundsAndVibrations> _sounds;
  Child<Animator> _animator{"animator"};
  Child<LocalizedText> _round{"round"};
  Child<LocalizedText> _pointsToWin{"pointsToWin"};
  Children<ScoreTableTeamRow> _rows{"rows"};
  Setting<float> _winOrLoseSoundDelay{"winOrLoseSoundDelay", 0.4f};
  std::optional<bool> _hasOwnTeamWon;  // whether the local player's team won; empty unless exactly one team won
  Motion _soundDelay;
};

}  // namespace client
