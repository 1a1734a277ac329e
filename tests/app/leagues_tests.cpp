/*
 * Plays leagues and mails through the client's own screens and judges the outcome by the texts,
 * popups and tiles that appear. A test starts the client, changes the service's state through
 * Control or ConfigureService, and lets the driver pass time until the client has reacted. Some
 * tests call End first, so that points, seasons or mails pile up while the client is closed and
 * are met at the next Start. Views are looked up in the stage when they are needed, so a test has
 * to wait for a view's text before it uses that view.
 */
#include "app_test.h"
#include "competitions/leagues/league_player_tile.h"
#include "competitions/leagues/league_reel_popup.h"
#include "competitions/leagues/league_reward_popup.h"
#include "competitions/leagues/league_tab.h"
#include "competitions/leagues/league_widget.h"
#include "net/hubs/social_socket_actions.h"
#include "net/rest/methods/mails_server_methods.h"
#include "services/player/player_profile_service.h"
#include "social/mail/leave_game_punishment_popup.h"
#include "social/mail/player_mailbox.h"
#include "social/mail/warning_popup.h"
#include "startup/client_outdated_dialog.h"

namespace client {

namespace {

// A bare member without braces, which the helpers put first in a JSON object before they append
// others.
constexpr const char* PlayerIdJson = R"("playerId":100001)";  // the first player who signs in
// The quotes stay escaped because this text is pasted into the "body" string of a fault, which is
// JSON inside JSON. The score of 12000000 is what the tests below recognise on the screen as
// "12M".
constexpr const char* PartyOfOne =
    R"({\"isSeasonActive\":true,\"data\":{\"leagueId\":\"gold\",\"isInParty\":true,\"leaderboard\":{\"subgroups\":)"
    R"([{\"action\":\"Stay\",\"members\":[{\"playerId\":100001,\"name\":\"A\",\"score\":12000000}]}]},)"
    R"(\"breakthroughEnabled\":true}})";

class LeaguesAppTest : public AppTest {
 protected:
  // The extra members follow the amount directly, so they must begin with a comma: 120 and
  // ,"multiplier":2 give {"playerId":100001,"amount":120,"multiplier":2}.
  void AddLeaguePoints(int points, const std::string& extraMembers = "") {
    Control("league", std::string("{") + PlayerIdJson + R"(,"amount":)" + std::to_string(points) + extraMembers + "}");
  }

  // The payload is inserted as it is and not as a quoted string, so it must be a complete JSON
  // value. Extra members land beside the payload, not inside it, and must begin with a comma.
  void SendMail(int type, const std::string& payload, const std::string& extraMembers = "") {
    Control("mail", std::string("{") + PlayerIdJson + R"(,"type":)" + std::to_string(type) + R"(,"payload":)" +
                        payload + extraMembers + "}");
  }

  // Gives null when the tree holds no T. WaitUntilClosed depends on that, while callers that
  // dereference the result must first make sure that the view is there.
  template <class T>
  T* Find() {
    return app->GetStage().Root().FindInTree<T>();
  }

  // Steps frame by frame and stops at the first frame without a T, or after 600 frames, which are
  // ten seconds.
  template <class T>
  bool WaitUntilClosed() {
    for (int i = 0; i < 600 && Find<T>(); ++i) {
      driver->Wait(1 / 60.0);
    }
    // The loop also ends when the time is up, so the tree has to be searched once more to tell the
    // two outcomes apart.
    return !Find<T>();
  }

  // The player's own tile is the one whose "frame" node is active. The tile must be shown as well,
  // because the tree also holds tiles that are not on display; one match is enough.
  bool IsOwnTileVisible() {
    bool isVisible = false;
    app->GetStage().Root().ForEachInTree<LeaguePlayerTile>([&](LeaguePlayerTile& tile) {
      isVisible |= tile.GetNode().IsShown() && tile.GetNode().FindInTree("frame")->IsActive();
    });
    return isVisible;
  }

  // Returns as soon as the finger is up, when the pager may still be moving, so callers wait for a
  // text of the next page.
  void SwipeToNextLeague() {
    driver->Press(*Find<Pager>());
    driver->Drag({-400, 0}, 0.2);
    driver->Release();
  }

  // Reads the balance from the profile service and not from a label. It needs an open lobby,
  // because the scope is reached through the league widget.
  std::int64_t CountChips() {
    return Find<LeagueWidget>()->GetScope()->Get<PlayerProfileService>().PlayerProfile().Wallet.Chips;
  }
};

TEST_F(LeaguesAppTest, ASeasonIsPlayedToItsEnd) {
  Start().WaitFor("·");
  driver->SaveScreenshot("pictures/league-unranked.png");
  AddLeaguePoints(120, R"(,"multiplier":2)");
  driver->WaitFor("Your league rank");
  // Long enough for the reel to be under way, and short enough for the picture to show it before
  // it ends.
  driver->Wait(0.8);
  driver->SaveScreenshot("pictures/league-reel.png");
  driver->Wait(5);
  EXPECT_TRUE(WaitUntilClosed<LeagueReelPopup>());
  driver->SaveScreenshot("pictures/league-widget.png");

  driver->Tap(*Find<LeagueWidget>());
  driver->WaitFor("Move up to the next league");
  driver->Wait(1);
  driver->WaitForPictures();
  driver->SaveScreenshot("pictures/league-tab.png");
  EXPECT_TRUE(IsOwnTileVisible());
  SwipeToNextLeague();
  driver->WaitFor("Ranks 1 to");
  driver->SaveScreenshot("pictures/league-other.png");

  // Seasons of one second make the current one end during the next waits, while the tab is still
  // open.
  ConfigureService(R"({"seasonSeconds":1})");
  driver->Wait(3);
  driver->WaitForPictures();
  driver->WaitForPictures();
  // The popup may already exist as long as it is inactive, so both its absence and its waiting
  // state pass.
  EXPECT_FALSE(Find<LeagueRewardPopup>() && Find<LeagueRewardPopup>()->IsActive());  // not while the tab is open
  // A long season again, so that no further result arrives while this one is on display. Back then
  // closes the tab, which lets the held popup appear.
  ConfigureService(R"({"seasonSeconds":600})");
  app->OnKey(device::Key::Back, false, false);
  driver->WaitFor("Promoted!");
  driver->Wait(1.5);
  driver->SaveScreenshot("pictures/league-season.png");
}

// Unlike the test above, this one leaves the tab open across the change of season and expects its
// content to be replaced in place.
TEST_F(LeaguesAppTest, AnOpenLeagueUpdatesWithTheSeason) {
  Start().WaitFor("·");
  AddLeaguePoints(120);
  driver->WaitFor("Your league rank");
  driver->Wait(5);
  EXPECT_TRUE(WaitUntilClosed<LeagueReelPopup>());
  driver->Tap(*Find<LeagueWidget>());
  driver->WaitFor("Move up to the next league");
  ConfigureService(R"({"seasonSeconds":1})");
  driver->WaitForPictures();
  driver->WaitForPictures();
  ConfigureService(R"({"seasonSeconds":600})");
  driver->WaitFor("Play a game to join");  // players have no party in a new season until they play
  driver->Wait(1);
  driver->SaveScreenshot("pictures/league-new-season.png");
  EXPECT_FALSE(driver->IsVisible("Move up to the next league"));
}

/// The service notifies all clients at the same moment.
TEST_F(LeaguesAppTest, ANewSeasonDoesNotFloodTheService) {
  Start().WaitFor("·");
  // The resync after the start sends requests of its own, which would be counted below if it were
  // still to come.
  WaitForResync(Find<LeagueWidget>()->GetScope()->Get<SocialSocketActions>());
  std::map<std::string, int> requestCounts;
  LogListener log([&](LogLevel, std::string_view line) {
    for (const char* path : {"/leagues/getSeasonStatistics", "/social/mails", "/player/profile/?"}) {
      // Any log line creates the entries of all three paths, adding 0 or 1 to each, so a path that
      // is not requested still takes part in the checks below with a count of 0.
      requestCounts[path] += line.starts_with("Request") && line.find(path) != line.npos;
    }
  });
  for (const char* method : {"League_SeasonStarted", "Social_NewMail", "GrandTournament_SeasonRotated"}) {
    Control("hub", std::string(R"({"hub":"/social","arguments":[{}],"method":")") + method + R"("})");
  }
  // The client has to put off its requests: none in the first 0.9 seconds, and exactly one for
  // each path after 4.9 seconds. The exact count rules out a forgotten reload as well as a
  // repeated one.
  driver->Wait(0.9);
  for (const auto& [path, count] : requestCounts) {
    EXPECT_EQ(count, 0) << path;
  }
  driver->Wait(4);
  for (const auto& [path, count] : requestCounts) {
    EXPECT_EQ(count, 1) << path;
  }
}

TEST_F(LeaguesAppTest, ShowTheResultsOfTwoMissedSeasonsInOrder) {
  Start().WaitFor("·");
  // With the client closed, the points count and the seasons end without anyone seeing the
  // results.
  End();
  AddLeaguePoints(990);
  ConfigureService(R"({"seasonSeconds":1})");
  // With seasons of one second, 2.5 seconds are enough for two results: first the rise, then the
  // fall.
  network.Advance(2.5);
  ConfigureService(R"({"seasonSeconds":600,"doOffersComeUp":true,"offerPause":0})");  // offers wait for both results
  Start().WaitFor("Promoted!");
  // Taken before "Collect" is tapped, so that the reward is not yet included; the balance must be
  // 2000 higher after both dialogs.
  std::int64_t chips = CountChips();
  driver->Wait(1.5);
  driver->SaveScreenshot("pictures/league-rise.png");
  driver->Tap(driver->Find("Collect"));
  driver->WaitFor("This season was tough");
  driver->Wait(1.5);
  driver->SaveScreenshot("pictures/league-fall.png");
  driver->Tap(driver->Find("OK"));
  driver->WaitForPictures();
  driver->Wait(3);
  EXPECT_TRUE(WaitUntilClosed<LeagueRewardPopup>());
  EXPECT_EQ(CountChips(), chips + 2000);
  // A fresh start asks the service again, so this shows that the results were confirmed there and
  // not just hidden in the client.
  Start().WaitFor("·");
  driver->WaitForPictures();
  EXPECT_FALSE(Find<LeagueRewardPopup>());
}

TEST_F(LeaguesAppTest, AnInvalidMailDoesNotBlockTheNext) {
  Start().WaitFor("·");
  End();
  // The first three mails can't be shown: an unknown type, an unknown action, and an array in
  // place of an object. The loss mail sent after them must still appear at the next start.
  SendMail(77, "{}");
  SendMail(0, R"({"action":7})");
  SendMail(4, "[1]");
  SendMail(4, R"({"lostResources":[{"currency":"Chips","amount":500}]})");
  // Every text is wrapped in a link named "a". The loop further down looks for that link at the
  // centre of each text, which fails if the tags were left as plain characters.
  SendMail(5, R"({"header":"<link=a>Happy <b>birthday</b></link>","subHeader":"<link=a>Three years</link>",
                  "body":"<link=a>Thank you.</link>","buttonText":"<link=a>Thanks!</link>",
                  "rewards":[{"currency":"Chips","amount":50},{"currency":"Tickets","amount":2}]})",
           R"(,"rewards":[{"currency":"Chips","amount":50},{"currency":"Tickets","amount":2}])");
  SendMail(2, R"({"place":12,"groupId":"gold","rewards":[{"currency":"Chips","amount":50000}],
                  "profileStatusIdReward":"legend","vipStatusRewardDurationDays":30})");
  Start().WaitFor("You left the table");
  driver->Wait(1);
  driver->SaveScreenshot("pictures/mail-loss.png");
  app->OnKey(device::Key::Back, false, false);
  driver->Wait(1);
  EXPECT_TRUE(Find<LeaveGamePunishmentPopup>());  // it takes a few seconds to close
  // Had Back closed the popup, it would be gone after these rounds, and Find would throw. So this
  // mail has to be dismissed with its button.
  for (int i = 0; i < 5; ++i) {
    driver->WaitForPictures();
  }
  driver->Tap(driver->Find("Got it"));
  driver->WaitFor("Three years");
  driver->Wait(0.5);
  driver->SaveScreenshot("pictures/mail-message.png");
  for (const char* words : {"Happy", "Three years", "Thank you.", "Thanks!"}) {
    const Node& text = driver->Find(words);
    EXPECT_EQ(text.Find<Text>()->LinkAt(text.ToStage()(text.Area().Centre())), "a")
        << "the tags in the text must be parsed";
  }
  // The first confirmation fails once with a 500. The mail must stay open with a working button,
  // so that the second tap gets through and the next mail follows.
  ConfigureService(R"({"faults":[{"path":"/api/v1/social/processMail","status":500,"times":1}]})");
  driver->Tap(driver->Find("Thanks!"));
  driver->WaitForPictures();
  driver->Tap(driver->Find("Thanks!"));
  driver->WaitFor("The season is over!");
  driver->Wait(1);
  driver->SaveScreenshot("pictures/mail-grand-end.png");

  // The mail was claimed on another device, and a warning arrives at the same time.
  ConfigureService(
      R"({"faults":[{"path":"/api/v1/social/processMail","status":400,"body":"{\"key\":\"mail_does_not_exist\"}",
                        "times":1}]})");
  // Semicolons separate the reasons, and the popup numbers them, hence "2. Playing together". The
  // mail is sent before the tap, so that it arrives while the claim is being refused.
  SendMail(3, R"({"banType":0,"reasonKey":"Insults in the chat;Playing together"})");
  driver->Tap(driver->Find("Collect"));
  driver->WaitFor("2. Playing together");
  driver->Wait(0.5);
  driver->SaveScreenshot("pictures/mail-warning.png");
  driver->Tap(driver->Find("I understand"));
  EXPECT_TRUE(WaitUntilClosed<WarningPopup>());
  // A mail without "buttonText" gets a button that says "OK".
  SendMail(5, R"({"header":"Hello"})");
  driver->WaitFor("Hello");
  driver->Tap(driver->Find("OK"));
  SendMail(3, R"({"banType":1,"reasonKey":"Insults"})");
  driver->WaitFor("Insults");
  driver->SaveScreenshot("pictures/mail-ban.png");
}

TEST_F(LeaguesAppTest, AMailIsConfirmedOnceEvenIfTheLobbyCloses) {
  Start().WaitFor("·");
  // Taken while the lobby is open, since the widget that leads to it disappears with the lobby.
  auto& ui = Find<LeagueWidget>()->GetScope()->Get<IUIController>();
  SendMail(5, R"({"header":"Hello"})");
  driver->WaitFor("Hello");
  driver->Wait(1);
  // The delay of one second keeps the confirmation under way when the lobby is closed 0.1 seconds
  // after the tap. The wait of three seconds then lets it finish before the lobby opens again.
  ConfigureService(R"({"faults":[{"path":"/api/v1/social/processMail","delay":1,"times":1}]})");
  driver->Tap(driver->Find("OK"));
  driver->Wait(0.1);
  ui.PopScreen<LobbyScreen>();
  driver->Wait(3);
  ui.PushScreen<LobbyScreen>();
  driver->Wait(3);
  EXPECT_FALSE(driver->IsVisible("Hello"));
}

/// Both games can be open at the same time, with the same account.
TEST_F(LeaguesAppTest, AMailCollectedInTheOtherGameIsNotShown) {
  Start().WaitFor("·");
  Scope& scope = *Find<LeagueWidget>()->GetScope();
  auto& mailbox = scope.Get<PlayerMailbox>();
  auto& server = scope.Get<MailsServerMethods>();
  // The driver has to keep the client running until the task is done, so the test can't simply
  // block on it. Result then hands over the value.
  auto await = [this](auto task) {
    EXPECT_TRUE(driver->WaitUntil([&task] { return task.IsDone(); }));
    return task.Result();
  };
  mailbox.PauseMailHandling();  // as if the player were at a table
  SendMail(5, R"({"header":"Hello"})");
  SendMail(5, R"({"header":"Goodbye"})");
  driver->Wait(3);
  // Calls the service directly and past the mailbox, which therefore doesn't learn that "Hello" is
  // gone until it loads the mails again.
  await(server.ProcessMail(await(server.GetMails()).Item.Mails.front().Id));
  core::Start(mailbox.LoadNewMails());
  driver->Wait(1);
  mailbox.ResumeMailHandling();
  // Nobody taps "Hello" here, so if it were still shown, it would hold up "Goodbye" and this wait
  // would fail.
  driver->WaitFor("Goodbye");
}

/// There is a moment between the two dialogs when none is open.
TEST_F(LeaguesAppTest, NoMailPopsUpBetweenTwoDialogs) {
  Start().WaitFor("·");
  auto& mailbox = Find<LeagueWidget>()->GetScope()->Get<PlayerMailbox>();
  mailbox.PauseMailHandling();
  bool isMailEnqueued = false;
  mailbox.MailEnqueued.Add(&mailbox, [&] { isMailEnqueued = true; });
  SendMail(4, R"({"lostResources":[{"currency":"Chips","amount":500}]})");
  // Waits up to 60 seconds for the mail to be queued. Without a queued mail the check below would
  // pass for the wrong reason, hence the assertion after the loop.
  for (int i = 0; i < 600 && !isMailEnqueued; ++i) {
    driver->Wait(0.1);
  }
  ASSERT_TRUE(isMailEnqueued);
  // No frame passes between the two calls, which imitates the short gap. Resuming must therefore
  // not commit the mailbox to showing the mail later without looking at the pause again.
  mailbox.ResumeMailHandling();
  mailbox.PauseMailHandling();
  driver->Wait(1);
  EXPECT_FALSE(Find<LeaveGamePunishmentPopup>());
  mailbox.ResumeMailHandling();
  driver->WaitFor("You left the table");
}

/// These mails block the lobby until the player taps their button, so it must always be on the screen.
TEST_F(LeaguesAppTest, ALongMailKeepsItsButtonOnTheScreen) {
  // A 3:4 screen is short for its width and leaves little height for texts, pictures and buttons
  // together.
  width = 810;
  height = 1080;
  std::string longText;
  std::string reasons;
  // Gives a text of 1000 words and a list of 500 reasons, far more than fits on the screen.
  for (int i = 0; i < 500; ++i) {
    longText += "ten words ";
    reasons += "Insults " + std::to_string(i) + ';';
  }
  Start().WaitFor("·");
  End();
  SendMail(5,
           R"({"header":"Hello","subHeader":")" + longText + R"(","body":")" + longText + R"(","buttonText":"Thanks!",
                  "rewards":[{"currency":"Chips","amount":50},{"currency":"Tickets","amount":2},
                             {"currency":"Chips","amount":7}]})");
  SendMail(3, R"({"banType":0,"reasonKey":")" + reasons + "\"}");
  Start();
  // Finding the button doesn't prove that it is in view, so its centre is also checked against the
  // area of the stage before the tap.
  auto tap = [this](const char* button, const char* name) {
    driver->WaitFor(button);
    driver->SaveScreenshot("pictures/long-" + std::string(name) + ".png");
    const Node& node = driver->Find(button);
    EXPECT_TRUE(app->GetStage().Root().Area().Contains(node.ToStage()(node.Area().Centre()))) << name;
    driver->Tap(node);
  };
  tap("Thanks!", "mail");
  tap("I understand", "warning");
  EXPECT_TRUE(WaitUntilClosed<WarningPopup>());
  // Opened directly, without the service. The buttons are told apart by their position: four empty
  // entries come before the fifth, the one with a text.
  ClientOutdatedDialog::Show(Find<LeagueWidget>()->GetScope()->Get<IUIController>(),
                             {.Status = data::UpdateClientStatus::SoftUpdate,
                              .Title = longText,
                              .Text = longText,
                              .Buttons = {{}, {}, {}, {}, {.Text = "Update now"}}},
                             {}, ColoredButtonColor::Green);
  tap("Update now", "outdated");
  SendMail(3, R"({"banType":1,"reasonKey":")" + reasons + "\"}");
  tap("Support", "ban");
}

TEST_F(LeaguesAppTest, AMailThatCannotBeConfirmedClosesEventually) {
  Start().WaitFor("·");
  End();
  SendMail(3, R"({"banType":0,"reasonKey":"Insults"})");
  // Without "times" the fault applies to each attempt, so no confirmation can succeed.
  ConfigureService(R"({"faults":[{"path":"/api/v1/social/processMail","status":400,"body":"{\"key\":\"no\"}"}]})");
  Start().WaitFor("1. Insults");
  driver->Wait(1);
  // The popup must survive the first two failures and give up after the third; otherwise the
  // player could not get past it.
  for (int i = 0; i < 3; ++i) {
    ASSERT_TRUE(Find<WarningPopup>());
    driver->Tap(driver->Find("I understand"));
    driver->WaitFor("Something went wrong");
    driver->Wait(3);  // until the toast has closed
  }
  EXPECT_TRUE(WaitUntilClosed<WarningPopup>());
}

/// The client reloads the league soon after each start and reconnect.
TEST_F(LeaguesAppTest, KeepTheScrollPositionWhenReloaded) {
  Start().WaitFor("·");
  AddLeaguePoints(120);
  driver->WaitFor("Your league rank");
  driver->Wait(5);
  EXPECT_TRUE(WaitUntilClosed<LeagueReelPopup>());
  auto& social = Find<LeagueWidget>()->GetScope()->Get<SocialSocketActions>();
  // Lets the resync after the start pass, so that the reloads below happen when the test asks for
  // them.
  WaitForResync(social);
  driver->Tap(*Find<LeagueWidget>());
  driver->WaitFor("Move up to the next league");
  driver->Wait(1);
  auto reload = [&] {
    social.ResyncNeeded.Raise();
    driver->Wait(5);
    driver->WaitForPictures();
  };
  auto& leaderboard = *Find<LeagueTab>()->GetNode().FindInTree("leaderboard")->Find<List>();
  float ownPosition = leaderboard.DistanceToStart();
  // Moves well away from the place where the tab opened, so that a jump back would be noticed.
  // From 350 it scrolls to the start, from 100 to the end.
  leaderboard.ScrollBy(ownPosition > 300 ? -ownPosition : leaderboard.DistanceToEnd());
  // Read back instead of calculated, because the list may stop at its edge.
  float scrollPosition = leaderboard.DistanceToStart();
  reload();
  EXPECT_NEAR(leaderboard.DistanceToStart(), scrollPosition, 1);
  SwipeToNextLeague();
  driver->WaitFor("Ranks 1 to");
  reload();
  EXPECT_TRUE(driver->IsVisible("Ranks 1 to"));
  driver->SaveScreenshot("pictures/league-reloaded.png");

  app->OnKey(device::Key::Back, false, false);
  social.ResyncNeeded.Raise();
  driver->Wait(1);
  // The tab now opens with a reload pending, and its answer takes two seconds. The swipe comes
  // after half a second, so the late answer must not throw the player back to the own league.
  ConfigureService(R"({"faults":[{"path":"/api/v1/leagues/getPlayerParty","delay":2}]})");
  driver->Tap(*Find<LeagueWidget>());
  driver->Wait(0.5);
  SwipeToNextLeague();
  driver->WaitFor("Ranks 1 to");
  driver->Wait(3);
  EXPECT_TRUE(driver->IsVisible("Ranks 1 to"));
}

/// The tab first shows the cached leaderboard and then updates it.
TEST_F(LeaguesAppTest, ShowThePlayersPlaceAfterADrop) {
  Start().WaitFor("·");
  AddLeaguePoints(400);
  driver->WaitFor("Your league rank");
  driver->Wait(5);
  EXPECT_TRUE(WaitUntilClosed<LeagueReelPopup>());
  driver->Tap(*Find<LeagueWidget>());
  driver->WaitFor("Move up to the next league");
  driver->Wait(1);
  driver->SaveScreenshot("pictures/league-before-fall.png");
  app->OnKey(device::Key::Back, false, false);
  // Leaves 1 of the 400 points, which moves the player far from the place in the cached
  // leaderboard.
  AddLeaguePoints(-399);
  // After this time a reopened tab loads the party again, which ReloadWhenReopenedLater checks
  // with the same wait.
  driver->Wait(130);
  driver->Tap(*Find<LeagueWidget>());
  driver->Wait(2);
  driver->WaitForPictures();
  driver->SaveScreenshot("pictures/league-after-fall.png");
  EXPECT_TRUE(IsOwnTileVisible());
}

/// The scores of the other players change in the meantime.
TEST_F(LeaguesAppTest, ReloadWhenReopenedLater) {
  Start().WaitFor("·");
  auto open = [this](const char* text) {
    driver->Tap(*Find<LeagueWidget>());
    driver->WaitFor(text);
    app->OnKey(device::Key::Back, false, false);
  };
  // The first visit leaves a result without a party in the client. Only a new request can replace
  // it with the party that is configured next.
  open("Play a game to join");
  ConfigureService(std::string(R"({"faults":[{"path":"/api/v1/leagues/getPlayerParty","status":200,"body":")") +
                   PartyOfOne + "\"}]}");
  driver->Wait(130);
  open("12M");
}

TEST_F(LeaguesAppTest, ShowEmptyAndSinglePlayerParties) {
  // Both counts are the largest 32-bit integer, so their sum of 4294967294 does not fit into an
  // int. The tab has to open all the same.
  const std::string season = R"({"path":"/api/v1/leagues/getSeasonStatistics","status":200,"body":"{)"
                             R"(\"isSeasonActive\":true,\"data\":{\"leagueId\":\"gold\",\"place\":3,)"
                             R"(\"subgroupPlayersCount\":{\"Rise\":2147483647,\"Stay\":2147483647}}}"})";
  struct Case {
    const char* name;
    const char* party;
    const char* expectedText;
  };
  // A season that is over and one without any data must lead to the same text, while a party of
  // one is shown as a normal leaderboard.
  for (const Case& each : {
           Case{"one", PartyOfOne, "12M"},
           Case{"over", R"({\"isSeasonActive\":false})", "Play a game to join"},
           Case{"empty", R"({\"isSeasonActive\":true})", "Play a game to join"},
       }) {
    SCOPED_TRACE(each.name);
    ConfigureService(std::string(R"({"faults":[{"path":"/api/v1/leagues/getPlayerParty","status":200,"body":")") +
                     each.party + "\"}," + season + "]}");
    Start().WaitFor("·");
    driver->Tap(*Find<LeagueWidget>());
    driver->WaitFor(each.expectedText);
    driver->Wait(0.7);
    driver->SaveScreenshot(std::string("pictures/league-party-") + each.name + ".png");
  }
}

}  // namespace

}  // namespace client
