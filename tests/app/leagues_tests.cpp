#include "app_test.h"
#include "competitions/leagues/league_player_tile.h"
#include "competitions/leagues/league_reel_popup.h"
#include "competitions/leagues/league_reward_popup.h"
#include "competitions/leagues/league_tab.h"
#include "competitions/leagues/league_widget.h"
#include "net/hubs/social_socket_actions.h"
#include "services/player/player_profile_service.h"
#include "social/mail/leave_game_punishment_popup.h"
#include "social/mail/player_mailbox.h"
#include "social/mail/warning_popup.h"
#include "startup/client_outdated_dialog.h"

namespace client {

namespace {

constexpr const char* Player = R"("playerId":100001)";  // the first who signs in
constexpr const char* PartyOfOne =
    R"({\"isSeasonActive\":true,\"data\":{\"leagueId\":\"gold\",\"isInParty\":true,\"leaderboard\":{\"subgroups\":)"
    R"([{\"action\":\"Stay\",\"members\":[{\"playerId\":100001,\"name\":\"A\",\"score\":12000000}]}]},)"
    R"(\"breakthroughEnabled\":true}})";

class LeaguesAppTest : public AppTest {
 protected:
  void Score(int points, const std::string& more = "") {
    Control("league", std::string("{") + Player + R"(,"amount":)" + std::to_string(points) + more + "}");
  }

  void SendMail(int type, const std::string& payload, const std::string& more = "") {
    Control("mail",
            std::string("{") + Player + R"(,"type":)" + std::to_string(type) + R"(,"payload":)" + payload + more + "}");
  }

  template <class T>
  T* Find() {
    return app->GetStage().Root().FindBelow<T>();
  }

  template <class T>
  bool WaitForNo() {
    for (int i = 0; i < 600 && Find<T>(); ++i) {
      std::this_thread::sleep_for(std::chrono::milliseconds(5));
      visitor->Wait(1 / 60.0);
    }
    return !Find<T>();
  }

  bool SeesSelf() {
    bool isSeen = false;
    app->GetStage().Root().ForEachBelow<LeaguePlayerTile>([&](LeaguePlayerTile& tile) {
      isSeen |= tile.GetNode().IsShown() && tile.GetNode().FindBelow("frame")->IsActive();
    });
    return isSeen;
  }

  void SwipeToNextLeague() {
    visitor->Press(*Find<Pager>());
    visitor->Drag({-400, 0}, 0.2);
    visitor->Release();
  }

  std::int64_t CountChips() {
    return Find<LeagueWidget>()->Home()->Get<PlayerProfileService>().PlayerProfile().Wallet.Chips;
  }
};

TEST_F(LeaguesAppTest, ASeasonIsPlayedToItsEnd) {
  Start().WaitFor("·");
  visitor->SavePicture("pictures/league-unranked.png");
  Score(120, R"(,"multiplier":2)");
  visitor->WaitFor("Your place");
  visitor->Wait(0.8);
  visitor->SavePicture("pictures/league-reel.png");
  visitor->Wait(5);
  EXPECT_TRUE(WaitForNo<LeagueReelPopup>());
  visitor->SavePicture("pictures/league-widget.png");

  visitor->Tap(*Find<LeagueWidget>());
  visitor->WaitFor("Rise to the next league");
  visitor->Wait(1);
  visitor->WaitForPictures();
  visitor->SavePicture("pictures/league-tab.png");
  EXPECT_TRUE(SeesSelf());
  SwipeToNextLeague();
  visitor->WaitFor("Places 1 to");
  visitor->SavePicture("pictures/league-other.png");

  Change(R"({"seasonSeconds":1})");
  visitor->Wait(3);
  visitor->WaitForPictures();
  visitor->WaitForPictures();
  EXPECT_FALSE(Find<LeagueRewardPopup>() && Find<LeagueRewardPopup>()->IsActive());  // while the tab is open
  Change(R"({"seasonSeconds":600})");
  app->OnKey(device::Key::Back, false, false);
  visitor->WaitFor("You rise!");
  visitor->Wait(1.5);
  visitor->SavePicture("pictures/league-season.png");
}

TEST_F(LeaguesAppTest, AnOpenLeagueFollowsTheSeason) {
  Start().WaitFor("·");
  Score(120);
  visitor->WaitFor("Your place");
  visitor->Wait(5);
  EXPECT_TRUE(WaitForNo<LeagueReelPopup>());
  visitor->Tap(*Find<LeagueWidget>());
  visitor->WaitFor("Rise to the next league");
  Change(R"({"seasonSeconds":1})");
  visitor->WaitForPictures();
  visitor->WaitForPictures();
  Change(R"({"seasonSeconds":600})");
  visitor->WaitFor("Play a game to join");  // as nobody has a party in a new season before that
  visitor->Wait(1);
  visitor->SavePicture("pictures/league-new-season.png");
  EXPECT_FALSE(visitor->Sees("Rise to the next league"));
}

TEST_F(LeaguesAppTest, WhoSleepsThroughTwoSeasonsFindsBothInOrder) {
  Start().WaitFor("·");
  End();
  Score(990);
  Change(R"({"seasonSeconds":1})");
  std::this_thread::sleep_for(std::chrono::milliseconds(2500));
  Change(R"({"seasonSeconds":600,"doOffersComeUp":true,"offerPause":0})");  // only after both
  Start().WaitFor("You rise!");
  std::int64_t chips = CountChips();
  visitor->Wait(1.5);
  visitor->SavePicture("pictures/league-rise.png");
  visitor->Tap(visitor->Find("Collect"));
  visitor->WaitFor("This season was tough");
  visitor->Wait(1.5);
  visitor->SavePicture("pictures/league-fall.png");
  visitor->Tap(visitor->Find("OK"));
  visitor->WaitForPictures();
  visitor->Wait(3);
  EXPECT_TRUE(WaitForNo<LeagueRewardPopup>());
  EXPECT_EQ(CountChips(), chips + 2000);
  Start().WaitFor("·");
  visitor->WaitForPictures();
  EXPECT_FALSE(Find<LeagueRewardPopup>());
}

TEST_F(LeaguesAppTest, NoMailHoldsUpAnother) {
  Start().WaitFor("·");
  End();
  SendMail(77, "{}");
  SendMail(0, R"({"action":7})");
  SendMail(4, "[1]");
  SendMail(4, R"({"lostResources":[{"currency":"Chips","amount":500}]})");
  SendMail(5, R"({"header":"<link=a>Happy <b>birthday</b></link>","subHeader":"<link=a>Three years</link>",
                  "body":"<link=a>Thank you.</link>","buttonText":"<link=a>Thanks!</link>",
                  "rewards":[{"currency":"Chips","amount":50},{"currency":"Tickets","amount":2}]})",
           R"(,"rewards":[{"currency":"Chips","amount":50},{"currency":"Tickets","amount":2}])");
  SendMail(2, R"({"place":12,"groupId":"gold","rewards":[{"currency":"Chips","amount":50000}],
                  "profileStatusIdReward":"legend","vipStatusRewardDurationDays":30})");
  Start().WaitFor("You left the table");
  visitor->Wait(1);
  visitor->SavePicture("pictures/mail-loss.png");
  app->OnKey(device::Key::Back, false, false);
  visitor->Wait(1);
  EXPECT_TRUE(Find<LeaveGamePunishmentPopup>());  // it takes some seconds
  for (int i = 0; i < 5; ++i) {
    visitor->WaitForPictures();
  }
  visitor->Tap(visitor->Find("Got it"));
  visitor->WaitFor("Three years");
  visitor->Wait(0.5);
  visitor->SavePicture("pictures/mail-message.png");
  for (const char* words : {"Happy", "Three years", "Thank you.", "Thanks!"}) {
    const Node& text = visitor->Find(words);
    EXPECT_EQ(text.Find<Text>()->LinkAt(text.ToStage()(text.Area().Centre())), "a") << "as its tags are read";
  }
  Change(R"({"faults":[{"path":"/api/v1/social/processMail","status":500,"times":1}]})");
  visitor->Tap(visitor->Find("Thanks!"));
  visitor->WaitForPictures();
  visitor->Tap(visitor->Find("Thanks!"));
  visitor->WaitFor("The season is over!");
  visitor->Wait(1);
  visitor->SavePicture("pictures/mail-grand-end.png");

  // Taken in another window, while a warning comes at once.
  Change(R"({"faults":[{"path":"/api/v1/social/processMail","status":400,"body":"{\"key\":\"mail_does_not_exist\"}",
                        "times":1}]})");
  SendMail(3, R"({"banType":0,"reasonKey":"Insults in the chat;Playing together"})");
  visitor->Tap(visitor->Find("Collect"));
  visitor->WaitFor("2. Playing together");
  visitor->Wait(0.5);
  visitor->SavePicture("pictures/mail-warning.png");
  visitor->Tap(visitor->Find("I understand"));
  EXPECT_TRUE(WaitForNo<WarningPopup>());
  SendMail(5, R"({"header":"Hello"})");
  visitor->WaitFor("Hello");
  visitor->Tap(visitor->Find("OK"));
  SendMail(3, R"({"banType":1,"reasonKey":"Insults"})");
  visitor->WaitFor("Insults");
  visitor->SavePicture("pictures/mail-ban.png");
}

TEST_F(LeaguesAppTest, AMailIsAnsweredOnceAlsoByWhoLeavesMeanwhile) {
  Start().WaitFor("·");
  auto& ui = Find<LeagueWidget>()->Home()->Get<IUIController>();
  SendMail(5, R"({"header":"Hello"})");
  visitor->WaitFor("Hello");
  visitor->Wait(1);
  Change(R"({"faults":[{"path":"/api/v1/social/processMail","delay":1,"times":1}]})");
  visitor->Tap(visitor->Find("OK"));
  visitor->Wait(0.1);
  ui.PopScreen<LobbyScreen>();
  visitor->Wait(3);
  ui.PushScreen<LobbyScreen>();
  visitor->Wait(3);
  EXPECT_FALSE(visitor->Sees("Hello"));
}

/// From one window to the next there is a moment without any.
TEST_F(LeaguesAppTest, NoMailComesUpBetweenTwoWindows) {
  Start().WaitFor("·");
  auto& mailbox = Find<LeagueWidget>()->Home()->Get<PlayerMailbox>();
  mailbox.PauseMailHandling();
  bool hasCome = false;
  mailbox.MailEnqueued.Add(&mailbox, [&] { hasCome = true; });
  SendMail(4, R"({"lostResources":[{"currency":"Chips","amount":500}]})");
  for (int i = 0; i < 600 && !hasCome; ++i) {
    visitor->Wait(0.1);
  }
  ASSERT_TRUE(hasCome);
  mailbox.ResumeMailHandling();
  mailbox.PauseMailHandling();
  visitor->Wait(1);
  EXPECT_FALSE(Find<LeaveGamePunishmentPopup>());
  mailbox.ResumeMailHandling();
  visitor->WaitFor("You left the table");
}

/// Each of these could lock the player out, if its button lay below the screen.
TEST_F(LeaguesAppTest, WhateverTheServiceSaysLeavesTheButtonOnTheScreen) {
  width = 810;
  height = 1080;
  std::string words;
  std::string reasons;
  for (int i = 0; i < 500; ++i) {
    words += "ten words ";
    reasons += "Insults " + std::to_string(i) + ';';
  }
  Start().WaitFor("·");
  End();
  SendMail(5, R"({"header":"Hello","subHeader":")" + words + R"(","body":")" + words + R"(","buttonText":"Thanks!",
                  "rewards":[{"currency":"Chips","amount":50},{"currency":"Tickets","amount":2},
                             {"currency":"Chips","amount":7}]})");
  SendMail(3, R"({"banType":0,"reasonKey":")" + reasons + "\"}");
  Start();
  auto tap = [this](const char* button, const char* name) {
    visitor->WaitFor(button);
    visitor->SavePicture("pictures/long-" + std::string(name) + ".png");
    const Node& node = visitor->Find(button);
    EXPECT_TRUE(app->GetStage().Root().Area().Contains(node.ToStage()(node.Area().Centre()))) << name;
    visitor->Tap(node);
  };
  tap("Thanks!", "mail");
  tap("I understand", "warning");
  EXPECT_TRUE(WaitForNo<WarningPopup>());
  ClientOutdatedDialog::Show(Find<LeagueWidget>()->Home()->Get<IUIController>(),
                             {.Status = data::UpdateClientStatus::SoftUpdate,
                              .Title = words,
                              .Text = words,
                              .Buttons = {{}, {}, {}, {}, {.Text = "Update now"}}},
                             {}, ColoredButtonColor::Green);
  tap("Update now", "outdated");
  SendMail(3, R"({"banType":1,"reasonKey":")" + reasons + "\"}");
  tap("Support", "ban");
}

TEST_F(LeaguesAppTest, AMailThatIsNeverTakenGoesInTheEnd) {
  Start().WaitFor("·");
  End();
  SendMail(3, R"({"banType":0,"reasonKey":"Insults"})");
  Change(R"({"faults":[{"path":"/api/v1/social/processMail","status":400,"body":"{\"key\":\"no\"}"}]})");
  Start().WaitFor("1. Insults");
  visitor->Wait(1);
  for (int i = 0; i < 3; ++i) {
    ASSERT_TRUE(Find<WarningPopup>());
    visitor->Tap(visitor->Find("I understand"));
    visitor->WaitFor("Something went wrong");
    visitor->Wait(3);  // until the toast has gone
  }
  EXPECT_TRUE(WaitForNo<WarningPopup>());
}

/// Soon after each start and each break all is loaded anew.
TEST_F(LeaguesAppTest, WhoLooksAroundInTheLeaguesStaysWhereHeIs) {
  Start().WaitFor("·");
  Score(120);
  visitor->WaitFor("Your place");
  visitor->Wait(5);
  EXPECT_TRUE(WaitForNo<LeagueReelPopup>());
  auto& social = Find<LeagueWidget>()->Home()->Get<SocialSocketActions>();
  WaitForNews(social);
  visitor->Tap(*Find<LeagueWidget>());
  visitor->WaitFor("Rise to the next league");
  visitor->Wait(1);
  auto loadAnew = [&] {
    social.NewsMissed.Raise();
    visitor->Wait(5);
    visitor->WaitForPictures();
  };
  auto& places = *Find<LeagueTab>()->GetNode().FindBelow("leaderboard")->Find<List>();
  float own = places.Before();
  places.ScrollBy(own > 300 ? -own : places.After());
  float seen = places.Before();
  loadAnew();
  EXPECT_NEAR(places.Before(), seen, 1);
  SwipeToNextLeague();
  visitor->WaitFor("Places 1 to");
  loadAnew();
  EXPECT_TRUE(visitor->Sees("Places 1 to"));
  visitor->SavePicture("pictures/league-loaded-anew.png");

  app->OnKey(device::Key::Back, false, false);
  social.NewsMissed.Raise();
  visitor->Wait(1);
  Change(R"({"faults":[{"path":"/api/v1/leagues/getPlayerParty","delay":2}]})");
  visitor->Tap(*Find<LeagueWidget>());
  visitor->Wait(0.5);
  SwipeToNextLeague();
  visitor->WaitFor("Places 1 to");
  visitor->Wait(3);
  EXPECT_TRUE(visitor->Sees("Places 1 to"));
}

/// What is known of before is there at once, and the rest comes a moment later.
TEST_F(LeaguesAppTest, WhoHasFallenMeanwhileSeesHisNewPlace) {
  Start().WaitFor("·");
  Score(400);
  visitor->WaitFor("Your place");
  visitor->Wait(5);
  EXPECT_TRUE(WaitForNo<LeagueReelPopup>());
  visitor->Tap(*Find<LeagueWidget>());
  visitor->WaitFor("Rise to the next league");
  visitor->Wait(1);
  visitor->SavePicture("pictures/league-before-fall.png");
  app->OnKey(device::Key::Back, false, false);
  Score(-399);
  visitor->Wait(130);
  visitor->Tap(*Find<LeagueWidget>());
  visitor->Wait(2);
  visitor->WaitForPictures();
  visitor->SavePicture("pictures/league-after-fall.png");
  EXPECT_TRUE(SeesSelf());
}

/// As the others play on.
TEST_F(LeaguesAppTest, ALeagueThatOpensAgainLaterIsLoadedAnew) {
  Start().WaitFor("·");
  auto open = [this](const char* words) {
    visitor->Tap(*Find<LeagueWidget>());
    visitor->WaitFor(words);
    app->OnKey(device::Key::Back, false, false);
  };
  open("Play a game to join");
  Change(std::string(R"({"faults":[{"path":"/api/v1/leagues/getPlayerParty","status":200,"body":")") + PartyOfOne +
         "\"}]}");
  visitor->Wait(130);
  open("12M");
}

TEST_F(LeaguesAppTest, OddPartiesAreShownAsTheyAre) {
  const std::string season = R"({"path":"/api/v1/leagues/getSeasonStatistics","status":200,"body":"{)"
                             R"(\"isSeasonActive\":true,\"data\":{\"leagueId\":\"gold\",\"place\":3,)"
                             R"(\"subgroupPlayersCount\":{\"Rise\":2147483647,\"Stay\":2147483647}}}"})";
  struct Case {
    const char* name;
    const char* party;
    const char* words;
  };
  for (const Case& each : {
           Case{"one", PartyOfOne, "12M"},
           Case{"over", R"({\"isSeasonActive\":false})", "Play a game to join"},
           Case{"empty", R"({\"isSeasonActive\":true})", "Play a game to join"},
       }) {
    SCOPED_TRACE(each.name);
    Change(std::string(R"({"faults":[{"path":"/api/v1/leagues/getPlayerParty","status":200,"body":")") + each.party +
           "\"}," + season + "]}");
    Start().WaitFor("·");
    visitor->Tap(*Find<LeagueWidget>());
    visitor->WaitFor(each.words);
    visitor->Wait(0.7);
    visitor->SavePicture(std::string("pictures/league-party-") + each.name + ".png");
  }
}

}  // namespace

}  // namespace client
