/*
 * Checks which hint the notification panel shows at each point of a turn, and when it goes away. A
 * typical test sets the dealer's states, sends an update built from them and then moves the server
 * clock; QuarnHints and TurnReminder, registered in a child scope of the room, react, and HintText
 * reads the result from the panel. The update has to come before the clock moves, because its
 * timer starts at the current server time. One test talks to the scheduler directly, and the last
 * one needs no table.
 */
#include "game/cards/quarn_table_test.h"
#include "game/screens/quarn_hints.h"
#include "game/screens/turn_reminder.h"
#include "game/table/in_game_notifications_controller.h"

namespace client {

namespace {

class HintsTest : public QuarnTableTest {
 protected:
  explicit HintsTest(int seats = 2) : QuarnTableTest(seats) {
    room->CreateChild("hints", [](Scope& inner) {
      inner.Singleton<TurnReminder>();
      inner.Singleton<QuarnHints>();
    });
    notifications = stage->Root().FindInTree<InGameNotificationsController>();
    dealer.Start();
  }

  std::int64_t Now() { return scope->Get<TimeService>().ServerTimestampSeconds(); }

  /// Sends an update. With `hasTime`, the player has a minute left, otherwise there is no time limit.
  void SendUpdate(QuarnDealer::State playerState, bool hasTime = true) {
    dealer.states[0] = playerState;
    // The second seat gets the matching role: Defender when the player attacks, otherwise
    // Attacker, even if the player is taking cards or has finished. A third seat keeps its state.
    dealer.states[1] =
        playerState == QuarnDealer::State::Attacker ? QuarnDealer::State::Defender : QuarnDealer::State::Attacker;
    auto update = dealer.BuildUpdate();
    if (hasTime) {
      // The turn starts over with each timed update, so the waits in a test count from the latest
      // one.
      update->Players[0].Timer = {.StartTime = Now(), .EndTime = Now() + 60};
    }
    RoomFixture::Send(update);
    Run(0.5);
  }

  void AdvanceServerTime(int seconds) {
    // Half a second of frames is enough even for a jump of 30 seconds, because the hints follow
    // the server clock.
    scope->Get<TimeService>().SetServerTimestamp(Now() + seconds);
    Run(0.5);
  }

  std::string HintText() {
    std::string hint;
    // Joins all labels under the panel, so two hints at once would fail a comparison. The result
    // is empty if no label has text.
    notifications->GetNode().ForEachInTree<Text>([&](const Text& label) { hint += label.GetText(); });
    return hint;
  }

  InGameNotificationsController* notifications = nullptr;
};

TEST_F(HintsTest, AppearWhenThePlayerHesitates) {
  SendUpdate(QuarnDealer::State::Attacker);
  AdvanceServerTime(1);
  EXPECT_EQ(HintText(), "");
  AdvanceServerTime(3);
  EXPECT_EQ(HintText(), "Your turn!");
  // About 34 of the 60 seconds are over now, which is more than half, so the reminder takes the
  // place of the hint.
  AdvanceServerTime(30);
  EXPECT_EQ(HintText(), "Your time is running out");

  dealer.PlayCard(1, 1);
  SendUpdate(QuarnDealer::State::Defender);
  EXPECT_EQ(HintText(), "");
  AdvanceServerTime(7);
  EXPECT_EQ(HintText(), "Beat the cards!");
  dealer.PlayCard(1, 0);  // a trump, higher than the player's own
  SendUpdate(QuarnDealer::State::Defender);
  AdvanceServerTime(7);
  EXPECT_EQ(HintText(), "You can't beat this attack");
  AdvanceServerTime(30);
  EXPECT_EQ(HintText(), "Your time is running out");
  SaveScreenshot("hint");
  SendUpdate(QuarnDealer::State::Taker, false);
  EXPECT_EQ(HintText(), "");
  EXPECT_EQ(errors, "");
}

/// Not every update is a move. For example, another player may lose their connection.
TEST_F(HintsTest, NeverReplaceTheReminder) {
  for (auto state : {QuarnDealer::State::Attacker, QuarnDealer::State::Defender}) {
    // Created once for all three updates, whereas SendUpdate would restart the turn. The clock
    // reaches about 28, 40 and 45 seconds, so the reminder is due from the second step on, and the
    // third update must not remove it.
    const data::TimerDataResponse timer{.StartTime = Now(), .EndTime = Now() + 60};
    dealer.states[0] = state;
    for (int secondsToNextUpdate : {28, 12, 5}) {
      auto update = dealer.BuildUpdate();
      update->Players[0].Timer = timer;
      RoomFixture::Send(update);
      Run(0.1);
      AdvanceServerTime(secondsToNextUpdate);
      bool isReminderDue = Now() >= timer.StartTime + 30;
      EXPECT_EQ(HintText() == "Your time is running out", isReminderDue) << HintText();
    }
    dealer.PlayCard(1, 1);
  }
}

TEST_F(HintsTest, SuggestOnlyPossibleActions) {
  using enum data::LobbyRoomPlayerState;
  dealer.room = data::LobbyRoomState::Checking;
  for (auto [state, hint] : {std::pair{Confirmation, "Press Ready to stay"},
                             {RaiseBetConfirmationButReady, "Your time is running out"},
                             {Ready, ""}}) {
    auto update = dealer.BuildUpdate();
    update->Players[0].State = state;
    update->Players[0].Timer = {.StartTime = Now(), .EndTime = Now() + 20};
    RoomFixture::Send(update);
    Run(0.5);
    // 11 of 20 seconds is past the half, so a reminder could be due in all three cases, but a
    // player who must still confirm is told how, and a ready one sees nothing.
    AdvanceServerTime(11);
    EXPECT_EQ(HintText(), hint);
  }
}

class ThreePlayerHintsTest : public HintsTest {
 protected:
  ThreePlayerHintsTest() : HintsTest(3) {}
};

TEST_F(ThreePlayerHintsTest, TellFinishedPlayersTheyMayLeave) {
  // The second pass repeats the update, and the hint must stay.
  for (int i = 0; i < 2; ++i) {
    SendUpdate(QuarnDealer::State::Finisher, false);
    EXPECT_EQ(HintText(), "You're safe! You can leave, and your chips will follow");
  }
  SaveScreenshot("hint-out");
  dealer.states[2] = QuarnDealer::State::Finisher;  // the game is about to end
  SendUpdate(QuarnDealer::State::Finisher, false);
  EXPECT_EQ(HintText(), "");
  EXPECT_EQ(errors, "");
}

TEST_F(HintsTest, AppearInThePanelWithTheHighestPriority) {
  using enum InGameNotificationType;
  const std::string first = "ui.game_table.bubble.your_turn", second = "ui.game_table.bubble.turn_timeout";
  auto& scheduler = room->Get<InGameNotificationsScheduler>();
  scheduler.ScheduleInGameNotification({GameAdvice, second}, 0);
  scheduler.ScheduleInGameNotification({GameAdvice, first}, 0);  // replaces the one before
  Run(0.5);
  // This type covers the advice instead of replacing it: the advice is back 1.5 seconds later,
  // when this notification has expired.
  scheduler.ScheduleInGameNotification({FirstMove, second, 1}, 0);
  Run(0.5);
  EXPECT_EQ(HintText(), "Your time is running out");
  Run(1);
  EXPECT_EQ(HintText(), "Your turn!");

  Write("panel", R"(<Use template="InGameNotificationsController" priority="2"/>)");
  Node& panel = MakeNode(*room, "Panel", GetStageRoot(*room));
  Run(0.5);
  // The hint has moved to the new panel. HintText reads only the first panel, while Find still
  // sees the text. Destroying the new panel brings the hint back to the first.
  EXPECT_EQ(HintText(), "");
  EXPECT_TRUE(Find("Your turn!"));
  panel.Destroy();
  Run(0.5);
  EXPECT_EQ(HintText(), "Your turn!");
  scheduler.HideNotifications(GameAdvice);
  Run(0.5);
  EXPECT_FALSE(Find("Your turn!"));
  EXPECT_EQ(errors, "");
}

TEST(HintTimes, AreAFractionOfTheTurn) {
  struct Case {
    std::int64_t start, end;
    double fraction;
    std::int64_t time;
  };
  // Seconds go in and milliseconds come out: 100 + 0.5 * 60 = 130 seconds gives 130000. The odd
  // duration keeps its half second, and half a millisecond becomes 0, not 1.
  for (const Case& each : {Case{100, 160, 0.5, 130000}, {0, 61, 0.5, 30500}, {0, 1, 0.0005, 0}}) {
    EXPECT_EQ(CalculateNotificationShowTime({.StartTime = each.start, .EndTime = each.end}, each.fraction), each.time);
  }
}

}  // namespace

}  // namespace client
