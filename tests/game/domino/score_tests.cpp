/*
 * Checks how points reach the score table and the round results of a domino room with three seats.
 * The fixture fills a simulated dealer and sends its state, while the tests also call the table's
 * handlers directly and let time run to look at the screen in the middle of an animation. The
 * amounts of time passed to Run are therefore part of what is tested.
 */
#include "domino_room.h"
#include "engine/scene/recorder.h"
#include "ui/framework/configurable_dialog.h"
#include "ui/view_test.h"

namespace client {

namespace {

class DominoScoresTest : public ViewTest, public DominoRoom {
 protected:
  DominoScoresTest() : ViewTest(Game::Domino), DominoRoom(*scope, 3) {
    dealer.settings.TargetScore = 101;
    SetSettings();
    Send();
    Run(0.2);
  }

  ScoreTableTeamLine& LineOf(int team) {
    ScoreTableTeamLine* found = nullptr;
    stage->Root().ForEachInTree<ScoreTableTeamLine>([&](ScoreTableTeamLine& line) {
      found = line.GetNode().IsShown() && line.TeamNumber() == team ? &line : found;
    });
    return *found;
  }

  std::string ScoreOf(int team) { return LineOf(team).GetNode().FindInTree("targetScore")->Find<Text>()->GetText(); }
};

TEST_F(DominoScoresTest, PointsFlyToTheTeamsAndAreSummedUpAfterARound) {
  dealer.room = data::LobbyRoomState::Gameplay;
  dealer.table.Teams[1].Score = 20;
  Send();
  Run(2);
  EXPECT_EQ(ScoreOf(0) + " " + ScoreOf(1) + " " + ScoreOf(2), "0 20 0");
  auto* table = stage->Root().FindInTree<GameTable_Domino>();
  table->OnTeamScored(15, 0, false, {});
  Run(1);
  SaveScreenshot("domino-scored");
  EXPECT_EQ(ScoreOf(0), "0");  // the points are still flying
  Run(1.5);
  EXPECT_EQ(ScoreOf(0), "15");
  // Adding 10 to 15 would give 25, but the total of 30 that comes with the call is shown.
  table->OnTeamScored(10, 0, false, 30);  // the total of the server takes precedence
  LineOf(0).Score().SkipScoreAnimation();
  EXPECT_EQ(ScoreOf(0), "30");

  dealer.table.Teams[0] = {
      .TeamNumber = 0, .Score = 50, .RoundScore = 15, .State = data::DominoRoomTeamGameplayState::RoundWinners};
  table->OnScoreResultsUpdated(dealer.BuildUpdate());
  ConfigurableDialog::Show(*ui, {.HeaderText = "Rules", .Buttons = {{.TextKey = "close"}}});
  table->OnScoreResultsShown();
  Run(1);
  EXPECT_FALSE(Find("Rules")) << "a dialog covers the results";
  // The target is 101 and the team has 50, which leaves 51.
  EXPECT_TRUE(Find("51 more points to win"));
  SaveScreenshot("domino-round");
  Run(1.5);
  // The text may remain in the tree after the results have faded out, so either sign of their end
  // is enough.
  EXPECT_FALSE(Find("51 more points to win") &&
               stage->Root().FindInTree<RoundResultsTable>()->GetNode().Get(Property::Opacity) > 0);
}

TEST_F(DominoScoresTest, PointsFlyBehindDialogs) {
  // What is drawn last lies in front, so this returns the recording from its last text onwards.
  auto findLastDrawnText = [this] {
    scene::Recorder recorder;
    stage->Draw(recorder);
    std::string drawing = recorder.Take();
    return drawing.substr(drawing.rfind("text"));
  };
  dealer.room = data::LobbyRoomState::Gameplay;
  Send();
  Run(2);
  stage->Root().FindInTree<GameTable_Domino>()->OnTeamScored(15, 0, false, {});
  ConfigurableDialog::Show(*ui, {.HeaderText = "Rules", .Buttons = {{.TextKey = "close"}}});
  Run(1);
  // The points are in flight now and gone three seconds later. If they were drawn above the
  // dialog, the two texts would differ.
  std::string lastText = findLastDrawnText();
  Run(3);
  EXPECT_EQ(lastText, findLastDrawnText());
}

}  // namespace

}  // namespace client
