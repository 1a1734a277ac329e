/*
 * Tests friendships, gifts, table invitations and their toasts, with bots or a second client as
 * the other side. Actions of others reach the client as control commands to the service, as hub
 * events sent through it, or as events raised directly on the socket actions of the lobby's scope.
 * The tests then look at the texts on the stage or at the state of the social and invitation
 * services. Many depend on timing: faults delay or fail a request so that an event arrives in
 * between, and waits outlast a toast so that the next one in the queue would get its turn.
 */
#include <SDL2/SDL_mixer.h>

#include "app_test.h"
#include "economy/vip/vip_application_service.h"
#include "engine/ui/list.h"
#include "lobby/lobby_screen.h"
#include "net/hubs/social_socket_actions.h"
#include "other_player.h"
#include "players/badge/player_info_component_with_profile_button.h"
#include "runtime/ishop_navigator.h"
#include "runtime/iui_controller.h"
#include "runtime/time_service.h"
#include "services/player/player_profile_service.h"
#include "social/friends/public_profile_friendship_buttons.h"
#include "social/friends/social_service.h"
#include "social/invites/table_invitation_dialog.h"
#include "social/invites/table_invite_history_list_item.h"
#include "social/invites/table_invites_tab_controller.h"
#include "social/toasts/friend_invite_proposed_social_notification_popup.h"
#include "social/toasts/table_invite_social_notification_popup.h"

namespace client {

// Declarations are enough here, since the tests use these classes only as template arguments when
// they open a screen or a popup.
class GameReadinessKickPopup;
class SettingsDialog;

namespace {

class FriendsTest : public AppTest {
 protected:
  /// Keeps the bots from doing anything on their own.
  FriendsTest() {
    ConfigureService(R"({"opponentDelay":1000,"opponentWhims":0,"tableChanges":0,"roomPause":0,"readyTime":300})");
  }

  // Takes the stage as a parameter so that it works for either player. A lobby must be in that
  // stage's tree, as the result of the search is dereferenced.
  template <class T>
  static T& Get(Stage& stage) {
    return stage.Root().FindInTree<LobbyScreen>()->GetScope()->template Get<T>();
  }

  data::PlayerPublic GetPlayerOf(Stage& stage) { return Get<PlayerProfileService>(stage).GetPlayerPublic(); }

  /// Makes a bot interact with the player. The available actions are in service/social_bots.cpp.
  void PerformBotAction(int botId, const std::string& action) {
    // For bot 5 and player 100001, the action "ask" becomes
    // {"from":5,"playerId":100001,"what":"ask"}. The id is read at the time of the call, so the
    // lobby must be open.
    Control("acquaintance", R"({"from":)" + std::to_string(botId) + R"(,"playerId":)" +
                                std::to_string(GetPlayerOf(app->GetStage()).Id) + R"(,"what":")" + action + "\"}");
  }

  void SaveScreenshot(const std::string& name) {
    driver->WaitForPictures();
    driver->SaveScreenshot("pictures/friends-" + name + ".png");
  }

  /// Waits for a toast of this class and taps one of its buttons.
  template <class Toast>
  void TapToastButton(UiDriver& playerDriver, Stage& stage, const char* button) {
    // With 0.02 seconds per step, this gives the toast up to 60 seconds to appear. The main driver
    // does the waiting even if the toast is on the other player's stage.
    constexpr int MaxSteps = 3000;
    for (int i = 0; i < MaxSteps && !stage.Root().FindInTree<Toast>(); ++i) {
      driver->Wait(0.02);
    }
    auto* toast = stage.Root().FindInTree<Toast>();
    // A failed assertion leaves only this helper, not the test that called it.
    ASSERT_TRUE(toast);
    // The pointer is used again after this wait, so the toast has to stay open for at least that
    // half second.
    driver->Wait(0.5);
    playerDriver.Tap(*toast->GetNode().FindInTree(button));
  }

  /// Performs an action that raises `event`, and expects `text` to be visible at the end of the same frame.
  template <class... Args>
  void ExpectShownImmediately(Event<Args...>& event, const UiDriver& playerDriver, std::string_view text,
                              const std::function<void()>& action) {
    // Stays empty until the event has been raised, which tells an event that never came from one
    // that came without showing the text.
    std::optional<bool> isVisible;
    // The check is put off to the end of the frame because other handlers of the same event may
    // run after this one and still have to update the screen. Waiting any longer would hide an
    // update that comes late.
    event.Add(app->GetStage().Root().Lifetime().EndGate(),
              [&] { Loop::Current().RunAtFrameEnd([&] { isVisible = playerDriver.IsVisible(text); }); });
    action();
    for (int i = 0; i < 3000 && !isVisible; ++i) {
      driver->Wait(0.02);
    }
    EXPECT_TRUE(isVisible && *isVisible) << text;
    // The handler refers to local variables of this method, so it must be gone before the method
    // returns.
    event.Remove(&app->GetStage().Root());
  }
};

TEST_F(FriendsTest, TwoPlayersCanBefriendInviteAndUnfriendEachOther) {
  Start().WaitFor("Friends");
  // The second client has its own folder and stage but belongs to the same app, so waiting with
  // one driver also lets the other player's client go on.
  OtherPlayer other(*app, folder / "other");
  UiDriver otherDriver(*app, other.GetStage());
  otherDriver.WaitFor("Friends");
  driver->Wait(1);
  data::PlayerPublic ann = GetPlayerOf(app->GetStage());
  data::PlayerPublic bob = GetPlayerOf(other.GetStage());
  ASSERT_NE(ann.Id, bob.Id);
  Control("pay", R"({"playerId":)" + std::to_string(ann.Id) + R"(,"currency":"Tickets","amount":100})");

  Get<IProfileDialogs>(app->GetStage()).OpenProfile(bob.Id);
  driver->WaitFor("Add friend");
  SaveScreenshot("stranger");
  ExpectShownImmediately(Get<SocialSocketActions>(other.GetStage()).FriendshipProposed, otherDriver,
                         "Wants to be your friend", [this] { driver->Tap(driver->Find("Add friend")); });
  driver->WaitFor("Request sent");
  // The action takes place on Bob's stage, while the event and the text are expected on Ann's: her
  // open profile of Bob must offer "Message" as soon as he accepts.
  ExpectShownImmediately(Get<SocialSocketActions>(app->GetStage()).FriendshipAccepted, *driver, "Message", [&] {
    TapToastButton<FriendInviteProposedSocialNotificationPopup>(otherDriver, other.GetStage(), "accept");
  });
  driver->WaitFor("You're friends now!");
  SaveScreenshot("friend");

  Mix_AllocateChannels(0);  // clears the list of played sounds
  Mix_AllocateChannels(2);
  driver->Tap(*app->GetStage().Root().FindInTree("openGiftShop"));
  // The sound of the button takes channel 0, so a chunk on channel 1 would mean that a second
  // sound was played.
  EXPECT_FALSE(Mix_GetChunk(1)) << "only the button must make a sound";
  driver->WaitFor("For 7 days");
  EXPECT_FALSE(driver->IsVisible("an extra message")) << "friends can write without a limit";
  SaveScreenshot("gift-shop");
  driver->Tap(*app->GetStage().Root().FindInTree("buy"));
  otherDriver.WaitFor("A gift for you!");
  driver->WaitFor("Message");
  SaveScreenshot("gift-sent");
  app->OnKey(device::Key::Back, false, false);
  app->OnKey(device::Key::Back, false, false);
  driver->Wait(1);

  driver->Tap(driver->Find("public"));  // makes the table private
  driver->Tap(driver->Find("Play"));
  driver->WaitFor("Invite friends");
  driver->Tap(driver->Find("Invite friends"));
  driver->WaitFor(bob.Name);
  SaveScreenshot("to-invite");
  driver->Tap(driver->Find("Invite"));
  driver->WaitFor("Invited…");
  // Gives Bob an open profile at the moment he accepts, to check that going to the table closes
  // it.
  Get<IProfileDialogs>(other.GetStage()).OpenProfile(ann.Id);
  otherDriver.WaitFor("👥 ");
  TapToastButton<TableInviteSocialNotificationPopup>(otherDriver, other.GetStage(), "accept");
  otherDriver.WaitFor("Ready!");
  EXPECT_FALSE(otherDriver.IsVisible("Message")) << "the profile must close, or it would cover the table";
  driver->WaitFor("Ready!");
  EXPECT_FALSE(app->GetStage().Root().FindInTree<TableInvitationDialog>()) << "the invited player has arrived";
  // Takes both players back to the lobby, as the last part needs Bob to look at Ann's profile
  // there.
  Control("table", R"({"playerId":)" + std::to_string(ann.Id) + R"(,"kick":"PlayerIsAfk"})");
  Control("table", R"({"playerId":)" + std::to_string(bob.Id) + R"(,"kick":"PlayerIsAfk"})");
  driver->WaitFor("Collections");
  otherDriver.WaitFor("Collections");

  Get<IProfileDialogs>(other.GetStage()).OpenProfile(ann.Id);
  otherDriver.WaitFor("Message");
  // Ann ends the friendship through the service, without her UI. Bob's open profile must go back
  // to "Add friend" in the frame in which he receives the event.
  ExpectShownImmediately(Get<SocialSocketActions>(other.GetStage()).FriendshipAborted, otherDriver, "Add friend",
                         [&] { core::Start(Get<SocialService>(app->GetStage()).AbortFriendship(bob.Id)); });
  EXPECT_FALSE(otherDriver.IsVisible("Message"));
}

TEST_F(FriendsTest, SurviveInvalidEventsAndFailedRequests) {
  Start().WaitFor("Friends");
  driver->Wait(1);
  // The first event lacks a player, and the other two carry an id that doesn't fit into 32 bits.
  // None of them may stop the client or show a toast.
  Control("hub", R"({"hub":"/social","method":"Social_FriendshipProposed","arguments":[{"cooldownSeconds":5}]})");
  Control("hub", R"({"hub":"/social","method":"Social_FriendshipAborted","arguments":[{"playerId":9000000000}]})");
  Control("hub", R"({"hub":"/social","method":"Social_TableInviteOutdated","arguments":[9000000000]})");
  driver->Wait(0.5);
  EXPECT_FALSE(driver->IsVisible("Wants to be your friend")) << "the event names no player";

  Get<IProfileDialogs>(app->GetStage()).OpenProfile(42);
  driver->WaitFor("Add friend");
  // The fault applies once, so the first tap fails and the second one gets through.
  ConfigureService(R"({"faults":[{"path":"/api/v1/friends","status":503,"times":1}]})");
  driver->Tap(driver->Find("Add friend"));
  driver->Wait(1);
  EXPECT_TRUE(driver->IsVisible("Add friend")) << "the player must be able to try again";
  driver->Tap(driver->Find("Add friend"));
  driver->WaitFor("Request sent");
  PerformBotAction(42, "accept");
  driver->WaitFor("You're friends now!");
  // Skips the UI, which no longer offers this request for a friend. The profile is still open and
  // must not fall back to a pending request.
  core::Start(Get<SocialService>(app->GetStage()).RequestFriendship({.Id = 42, .Name = "Friend"}));
  driver->Wait(1);
  EXPECT_FALSE(driver->IsVisible("Request sent")) << "the player is already a friend, perhaps through another device";
  Get<IProfileDialogs>(app->GetStage()).CloseProfile();
  driver->Wait(6);  // until the toast has closed

  PerformBotAction(42, "invite");
  // The table fills up between the invitation and its acceptance, so the player has to end up in
  // the lobby.
  ConfigureService(
      R"({"faults":[{"path":"/api/v1/lobby","status":400,"times":1,"body":"{\"key\":\"room_is_filled\"}"}]})");
  TapToastButton<TableInviteSocialNotificationPopup>(*driver, app->GetStage(), "accept");
  driver->WaitFor("Collections");
}

TEST_F(FriendsTest, InvitationsKeepTheirOrderUntilTheirTablesClose) {
  Start().WaitFor("Friends");
  auto& actions = Get<SocialSocketActionsOf<data::QuarnGame>>(app->GetStage());
  WaitForResync(actions);  // a later resync would remove the invitations faked below
  auto& invites = Get<TableInvitesService>(app->GetStage());
  // The time is captured once, and the sender's number is added to it. Invitation 31 is therefore
  // 13 ms newer than 18, whenever they are raised. All of them name the same table, which doesn't
  // exist.
  auto receiveInvite = [&, time = Get<TimeService>(app->GetStage()).ServerTimestampMs()](int from, int bet = 100) {
    data::TableInviteDataOf<data::QuarnGame> data;
    data.FromPlayerId = from;
    data.RoomId = "gone";
    data.CreateDate = time + from;
    data.PlayerPublic = {.Id = from, .Name = "Friend " + std::to_string(from)};
    data.RoomSettings.Bet = bet;
    actions.TableInviteReceived.Raise(data);
  };
  driver->Tap(driver->Find("Friends"));
  driver->Tap(*app->GetStage().Root().FindInTree("invitesToggle"));
  driver->WaitForPictures();
  driver->Wait(1);  // until the tab has loaded as well
  // Holds back the response for a second, so that the 30 invitations below arrive while the
  // history is still loading.
  ConfigureService(R"({"faults":[{"path":"/api/v1/tableInvites/getTableInvites","delay":1,"times":1}]})");
  Task<bool> load = invites.LoadTableInvitesHistory();
  for (int from = 1; from <= 30; ++from) {
    receiveInvite(from);
  }
  while (!load.IsDone()) {
    driver->Wait(0.02);
  }
  EXPECT_EQ(invites.GetTableInvitesHistory().size(), 30)
      << "invitations that arrive while the list is loading must not be lost";

  auto& list = *app->GetStage().Root().FindInTree<TableInvitesTabController>()->GetNode().FindInTree<List>();
  // Leaves the top of the list, so that a new invitation is added outside the visible part. The
  // items in view must then keep their place on the screen.
  list.ScrollBy(1000);
  driver->Wait(1.5);  // until they are marked as read
  float itemY = driver->Find("Friend 18").ToStage()({}).y;
  receiveInvite(31);
  driver->Wait(0.5);
  EXPECT_EQ(driver->Find("Friend 18").ToStage()({}).y, itemY);
  SaveScreenshot("invitations");
  driver->Tap(*list.Find<TableInviteHistoryListItem>(15)->GetNode().FindInTree("accept"));
  // The inner check runs on every poll, so it also catches an error message that is shown briefly
  // and has gone by the end.
  EXPECT_TRUE(driver->WaitUntil([this] {
    EXPECT_FALSE(driver->IsVisible("Something went wrong"));
    return driver->IsVisible("This table is gone");
  }));
  // Only one invitation was accepted, but they share a table, so the answer that it is gone has to
  // close them all.
  for (const auto& item : invites.GetTableInvitesHistory()) {
    EXPECT_FALSE(item->IsActive()) << "all invitations were for the table that has gone";
  }

  app->OnKey(device::Key::Back, false, false);
  driver->Wait(3);                      // until the toast has closed
  driver->Tap(driver->Find("public"));  // makes the table private, so that nobody else joins
  driver->Tap(driver->Find("Play"));
  driver->WaitFor("Invite friends");
  receiveInvite(32);
  TapToastButton<TableInviteSocialNotificationPopup>(*driver, app->GetStage(), "accept");
  driver->WaitFor("This table is gone");
  EXPECT_TRUE(driver->IsVisible("Invite friends")) << "the player must keep their seat";

  driver->Wait(3);
  // This fault has no "times", so it isn't used up by the first request. Without an answer about
  // the table, the client must go on to compare the bet with the player's chips.
  ConfigureService(
      R"({"faults":[{"path":"/api/v1/tableInvites/getTableInvites","status":503}]})");  // the table may still exist
  receiveInvite(33, 1'000'000);
  TapToastButton<TableInviteSocialNotificationPopup>(*driver, app->GetStage(), "accept");
  driver->WaitFor("Go to shop");  // the player has too few chips for this bet
  driver->Tap(driver->Find("Go to shop"));
  driver->WaitFor("99 RUB");
}

/// A friend invites the player to a card table, then to a Domino table.
TEST_F(FriendsTest, AnInvitationOutlivesTheTableOfTheOtherGame) {
  Start().WaitFor("Friends");
  driver->Wait(1);
  PerformBotAction(5, "ask");
  core::Start(Get<SocialService>(app->GetStage()).AcceptFriendship({.Id = 5, .Name = "Friend"}));
  driver->Wait(1);
  PerformBotAction(5, "invite");
  driver->WaitFor("Come and play with me!");
  driver->Wait(20);
  game = "domino";
  Start().WaitFor("Friends");
  driver->Wait(1);
  PerformBotAction(5, "invite");
  driver->WaitFor("Come and play with me!");
  // Together with the 20 seconds before the restart this makes 65, enough for the friend to leave
  // the card table, while the Domino invitation is only about 45 seconds old and must stay active.
  driver->Wait(45);  // after a minute, the friend leaves the card table
  EXPECT_TRUE(Get<TableInvitesService>(app->GetStage()).GetTableInvitesHistory().at(0)->IsActive());
}

TEST_F(FriendsTest, AnInvitationToPlayInPairsCountsThePlayersOnce) {
  game = "domino";
  Start().WaitFor("Friends");
  data::TableInviteDataOf<data::DominoGame> invite;
  invite.RoomId = "1";
  invite.RoomSettings.SpecificGameSettings.Seats = 4;
  invite.RoomSettings.SpecificGameSettings.TeamSize = data::TeamSize::Duo;
  Get<SocialSocketActionsOf<data::DominoGame>>(app->GetStage()).TableInviteReceived.Raise(invite);
  driver->WaitFor("Come and play with me!");
  // Checked only after the toast has appeared, because without a toast the text would be missing
  // anyway.
  EXPECT_FALSE(driver->IsVisible("👥 4"));
}

TEST_F(FriendsTest, AToastNavigatesFromAnyOpenView) {
  Start().WaitFor("Friends");
  driver->Wait(1);
  PerformBotAction(5, "ask");
  core::Start(Get<SocialService>(app->GetStage()).AcceptFriendship({.Id = 5, .Name = "Friend"}));
  // The caller must have waited for the old text before, or its absence at the end would prove
  // nothing. The toast is tapped on its text, not on a button, and the extra half second lets the
  // old view close.
  auto expectNavigation = [this](const char* oldText, const char* toastText, const char* newText) {
    driver->WaitFor(toastText);
    driver->Wait(1);
    driver->Tap(driver->Find(toastText));
    driver->WaitFor(newText);
    driver->Wait(0.5);
    EXPECT_FALSE(driver->IsVisible(oldText));
  };
  Get<IUIController>(app->GetStage()).PushScreen<SettingsDialog>();
  driver->WaitFor("Vibration");
  PerformBotAction(5, "gift");
  expectNavigation("Vibration", "A gift for you!", "Until ");
  Get<IProfileDialogs>(app->GetStage()).OpenProfile(77);
  driver->WaitFor("Add friend");
  PerformBotAction(5, "invite");
  expectNavigation("Add friend", "Come and play with me!", "Today");
  Get<VipApplicationService>(app->GetStage()).OpenManualVipOffer();
  driver->WaitFor("VIP status");
  PerformBotAction(5, "gift");
  expectNavigation("VIP status", "A gift for you!", "Until ");
  for (int i = 0; i < 2; ++i) {  // the second one waits for the first
    Get<IShopNavigator>(app->GetStage()).ShowNotEnoughResource(data::Currency::Chips, 1'000'000'000);
  }
  driver->WaitFor("Go to shop");
  // Has to appear although the "Go to shop" popups are still waiting to be closed. Accepting the
  // invitation must then clear away all of them.
  Get<IUIController>(app->GetStage()).EnqueuePopup<GameReadinessKickPopup>({.queue = PopupsQueueType::KickReason});
  driver->WaitFor("Time's up");
  PerformBotAction(5, "invite");
  driver->WaitFor("Come and play with me!");
  TapToastButton<TableInviteSocialNotificationPopup>(*driver, app->GetStage(), "accept");
  driver->WaitFor("🚪");
  driver->Wait(1);
  EXPECT_FALSE(driver->IsVisible("Go to shop"));
  EXPECT_FALSE(driver->IsVisible("Time's up")) << "the popup belongs to the previous table";
}

TEST_F(FriendsTest, AMissedInvitationCountsUntilTheFriendshipEnds) {
  Start().WaitFor("Friends");
  driver->Wait(1);
  auto& social = Get<SocialService>(app->GetStage());
  auto& invites = Get<TableInvitesService>(app->GetStage());
  for (int id : {5, 6}) {
    PerformBotAction(id, "ask");
    core::Start(social.AcceptFriendship({.Id = id, .Name = "Friend"}));
    driver->Wait(1);
  }
  PerformBotAction(5, "invite");
  EXPECT_TRUE(driver->WaitUntil([&] { return invites.IsAnyInviteUnread(); }));
  core::Start(invites.ReadAllTableInvites());
  EXPECT_TRUE(driver->WaitUntil([&] { return !invites.IsAnyInviteUnread(); }));
  // The request to mark everything as read takes a second, and the new invitation comes after half
  // of it. When the response arrives, it may only cover the invitations that were there when the
  // request was sent.
  ConfigureService(R"({"faults":[{"path":"/api/v1/tableInvites/readTableInvites","delay":1,"times":1}]})");
  core::Start(invites.ReadAllTableInvites());
  driver->Wait(0.5);
  PerformBotAction(5, "invite");
  driver->Wait(1);
  EXPECT_TRUE(invites.IsAnyInviteUnread()) << "the invitation arrived after the others had been read";
  core::Start(invites.ReadAllTableInvites());
  EXPECT_TRUE(driver->WaitUntil([&] { return !invites.IsAnyInviteUnread(); }));
  // From here on, the invitation has to be found through the resync raised below.
  Control("hub", R"({"hub":"/social","method":"hush"})");
  PerformBotAction(6, "invite");
  Get<SocialSocketActions>(app->GetStage()).ResyncNeeded.Raise();  // simulates a reconnect
  EXPECT_TRUE(driver->WaitUntil([&] { return invites.IsAnyInviteActiveAndUnread(); }));
  // The invitations of friend 5 have been read by now, so the one from 6 is the only unread one,
  // and it must go away together with the friendship.
  core::Start(social.AbortFriendship(6));
  EXPECT_TRUE(driver->WaitUntil([&] { return !invites.IsAnyInviteUnread(); }))
      << "there must be no red dot without an invitation";
}

TEST_F(FriendsTest, ARequestCanBeDeclinedBeforeItsResponseArrives) {
  Start().WaitFor("Friends");
  WaitForResync(Get<SocialSocketActions>(app->GetStage()));  // a later resync would update the status
  Get<IProfileDialogs>(app->GetStage()).OpenProfile(7);
  driver->WaitFor("Add friend");
  // The rejection comes about one second after the tap and the response about one second later.
  // The late response must not overwrite the newer state with "Request sent".
  ConfigureService(R"({"faults":[{"path":"/api/v1/friends/requestFriendship","delay":2}]})");
  driver->Tap(driver->Find("Add friend"));
  driver->Wait(1);
  PerformBotAction(7, "reject");
  driver->Wait(3);
  EXPECT_FALSE(driver->IsVisible("Request sent"));
}

/// Toasts are queued, so some are outdated by the time they would be shown.
TEST_F(FriendsTest, OutdatedToastsAreSkipped) {
  Start().WaitFor("Friends");
  driver->Wait(1);
  PerformBotAction(5, "ask");
  PerformBotAction(6, "ask");
  PerformBotAction(7, "ask");
  driver->WaitFor("Wants to be your friend");
  // The toast of 5 is already on the screen and closes by itself. Those of 6 and 7 are still
  // queued, and each loses its reason in a different way: one request is accepted, the other is
  // withdrawn.
  for (std::int64_t id : {5, 6}) {
    core::Start(Get<SocialService>(app->GetStage()).AcceptFriendship({.Id = id, .Name = "Friend"}));
  }
  PerformBotAction(7, "cancel");
  driver->Wait(7);  // until the first toast has closed
  EXPECT_FALSE(driver->IsVisible("Wants to be your friend"));

  PerformBotAction(5, "invite");
  PerformBotAction(6, "invite");
  driver->WaitFor("Come and play with me!");
  // The invitation of 6 waits behind the toast of 5 when its table goes away.
  Get<SocialSocketActions>(app->GetStage()).TableInviteOutdated.Raise(6);
  driver->Wait(11);  // until the first toast has closed
  EXPECT_FALSE(driver->IsVisible("Come and play with me!")) << "the table no longer exists";

  // Two gifts queue two toasts for the same chat. Opening the chat from the first one makes the
  // second superfluous.
  PerformBotAction(5, "gift");
  PerformBotAction(5, "gift");
  driver->WaitFor("A gift for you!");
  driver->Wait(1);
  driver->Tap(driver->Find("A gift for you!"));
  driver->WaitFor("Until ");
  driver->Wait(1);
  EXPECT_FALSE(driver->IsVisible("A gift for you!"));

  // The friendship ends while its chat is open, so the player must be taken back to the list of
  // chats.
  PerformBotAction(5, "part");
  driver->WaitFor("Search");
  driver->Wait(1);
  EXPECT_FALSE(driver->IsVisible("A gift for you!")) << "the chat with the gift must be gone from the reloaded list";

  app->OnKey(device::Key::Back, false, false);
  data::ChatMessageSchema message{.FromId = 6,
                                  .Type = data::ChatMessageType::Text,
                                  .Timestamp = Get<TimeService>(app->GetStage()).ServerTimestampMs()};
  auto receiveMessage = [&] {
    Get<SocialSocketActions>(app->GetStage())
        .ChatMessageReceived.Raise(
            {.PlayerId = 6, .PlayerPublic = data::PlayerPublic{.Id = 6}, .LastMessage = message});
  };
  for (int i = 0; i < 10; ++i) {
    // The lambda refers to this message, so each call sends the new timestamp. One more
    // millisecond is enough to make it a newer message.
    message.Timestamp += 1;
    receiveMessage();
  }
  driver->WaitFor("New message");
  driver->Wait(7);
  EXPECT_FALSE(driver->IsVisible("New message")) << "all messages together must show only one toast";
  // Sends the last message again with an unchanged timestamp, as a repeated event would.
  receiveMessage();
  driver->Wait(1);
  EXPECT_FALSE(driver->IsVisible("New message")) << "the message has already been shown";
}

}  // namespace

}  // namespace client
