#include "game/cards/table_test.h"
#include "game/screens/quarn_hints.h"
#include "game/screens/turn_reminder.h"
#include "game/table/in_game_notifications_controller.h"

namespace client {

namespace {

class HintsTest : public TableTest {
 protected:
  explicit HintsTest(int seats = 2) : TableTest(seats) {
    room->Child("hints", [](Scope& inner) {
      inner.Singleton<TurnReminder>();
      inner.Singleton<QuarnHints>();
    });
    place = stage->Root().FindBelow<InGameNotificationsController>();
    dealer.Start();
  }

  std::int64_t Now() { return scope->Get<TimeService>().ServerTimestampSeconds(); }

  /// Lets the server tell how things stand. The player has a minute, if he has a time at all.
  void Tell(Dealer::State self, bool hasTime = true) {
    dealer.states[0] = self;
    dealer.states[1] = self == Dealer::State::Attacker ? Dealer::State::Defender : Dealer::State::Attacker;
    auto update = dealer.Tell();
    if (hasTime) {
      update->Players[0].Timer = {.StartTime = Now(), .EndTime = Now() + 60};
    }
    TableRoom::Send(update);
    Run(0.5);
  }

  /// As fast as the server's clock may jump.
  void Pass(int seconds) {
    scope->Get<TimeService>().SetServerTimestamp(Now() + seconds);
    Run(0.5);
  }

  std::string Hint() {
    std::string hint;
    place->GetNode().ForEachBelow<Text>([&](const Text& label) { hint += label.GetText(); });
    return hint;
  }

  InGameNotificationsController* place = nullptr;
};

TEST_F(HintsTest, ComeWhenThePlayerHesitates) {
  Tell(Dealer::State::Attacker);
  Pass(1);
  EXPECT_EQ(Hint(), "");
  Pass(3);
  EXPECT_EQ(Hint(), "Your turn!");
  Pass(30);
  EXPECT_EQ(Hint(), "Your time is running out");

  dealer.Lay(1, 1);
  Tell(Dealer::State::Defender);
  EXPECT_EQ(Hint(), "");
  Pass(7);
  EXPECT_EQ(Hint(), "Beat the cards!");
  dealer.Lay(1, 0);  // a trump, higher than the player's own
  Tell(Dealer::State::Defender);
  Pass(7);
  EXPECT_EQ(Hint(), "None of your cards beats these");
  Pass(30);
  EXPECT_EQ(Hint(), "Your time is running out");
  Photograph("hint");
  Tell(Dealer::State::Taker, false);
  EXPECT_EQ(Hint(), "");
  EXPECT_EQ(errors, "");
}

TEST_F(HintsTest, AskOnlyForWhatCanBeDone) {
  using enum data::LobbyRoomPlayerState;
  dealer.room = data::LobbyRoomState::Checking;
  for (auto [state, hint] : {std::pair{Confirmation, "Press Ready to stay"},
                             {RaiseBetConfirmationButReady, "Your time is running out"},
                             {Ready, ""}}) {
    auto update = dealer.Tell();
    update->Players[0].State = state;
    update->Players[0].Timer = {.StartTime = Now(), .EndTime = Now() + 20};
    TableRoom::Send(update);
    Run(0.5);
    Pass(11);
    EXPECT_EQ(Hint(), hint);
  }
}

class HintsOfThreeTest : public HintsTest {
 protected:
  HintsOfThreeTest() : HintsTest(3) {}
};

TEST_F(HintsOfThreeTest, SayWhoMayGo) {
  for (int i = 0; i < 2; ++i) {
    Tell(Dealer::State::Finisher, false);
    EXPECT_EQ(Hint(), "You are out! You may go, your chips will come");
  }
  Photograph("hint-out");
  dealer.states[2] = Dealer::State::Finisher;  // and the game is about to end
  Tell(Dealer::State::Finisher, false);
  EXPECT_EQ(Hint(), "");
  EXPECT_EQ(errors, "");
}

TEST_F(HintsTest, StandWhereTheyMatterMost) {
  using enum InGameNotificationType;
  const std::string first = "ui.game_table.bubble.your_turn", second = "ui.game_table.bubble.turn_timeout";
  auto& scheduler = room->Get<InGameNotificationsScheduler>();
  scheduler.ScheduleInGameNotification({GameAdvice, second}, 0);
  scheduler.ScheduleInGameNotification({GameAdvice, first}, 0);  // in its place
  Run(0.5);
  scheduler.ScheduleInGameNotification({FirstMove, second, 1}, 0);
  Run(0.5);
  EXPECT_EQ(Hint(), "Your time is running out");
  Run(1);
  EXPECT_EQ(Hint(), "Your turn!");

  Write("panel", R"(<Use template="InGameNotificationsController" priority="2"/>)");
  Node& panel = MakeNode(*room, "Panel", RootOf(*room));
  Run(0.5);
  EXPECT_EQ(Hint(), "");
  EXPECT_TRUE(Find("Your turn!"));
  panel.Destroy();
  Run(0.5);
  EXPECT_EQ(Hint(), "Your turn!");
  scheduler.HideNotifications(GameAdvice);
  Run(0.5);
  EXPECT_FALSE(Find("Your turn!"));
  EXPECT_EQ(errors, "");
}

TEST(HintTimes, AreAShareOfTheTurn) {
  struct Case {
    std::int64_t start, end;
    double share;
    std::int64_t time;
  };
  for (const Case& each : {Case{100, 160, 0.5, 130000}, {0, 61, 0.5, 30500}, {0, 1, 0.0005, 0}}) {
    EXPECT_EQ(CalculateNotificationShowTime({.StartTime = each.start, .EndTime = each.end}, each.share), each.time);
  }
}

}  // namespace

}  // namespace client
