/*
 * Checks where the client goes when the player opens a push notification, both while it runs and
 * while it is starting. A fake messaging service takes the place of the device's one in the
 * client's scope, and OpenPush raises its Received event with the type, the sender and the room.
 * The tests then poll the stage for the chat, tab or table that should have opened.
 * StartWithPushes has to run before OpenPush, which looks up the fake in that scope.
 */
#include "app_test.h"
#include "engine/device/store_services.h"
#include "runtime/igame_room_actions.h"
#include "runtime/iui_controller.h"
#include "social/friends/social_service.h"
#include "social/social_tab.h"

namespace client {

class SettingsDialog;

namespace {

/// Lets tests trigger push notifications.
struct FakePushMessaging : Service, device::PushMessaging {
  Task<std::string> GetToken() override { co_return "token"; }
  Task<> RequestPermission() override { co_return; }
};

class PushesTest : public AppTest {
 protected:
  PushesTest() { ConfigureService(R"({"opponentDelay":0,"opponentWhims":0,"tableChanges":0,"readyTime":300})"); }

  void StartWithPushes() {
    // Registered under the interface for the client, while OpenPush still gets it by its concrete
    // type.
    Start([](Scope& scope) { scope.Singleton<FakePushMessaging>().As<device::PushMessaging>(); });
  }

  /// Simulates the player opening a push notification.
  void OpenPush(const std::string& type, int playerId, const std::string& roomId = "") {
    // The notification is JSON inside a string, so even the numeric id travels as text. Type
    // NewMessage from player 42 gives
    // {"NotificationTypeId":"NewMessage","FromPlayerId":"42","RoomId":""}.
    app->GetScope().Get<FakePushMessaging>().Received.Raise(
        {.isOpened = true,
         .data = {{"notificationData", R"({"NotificationTypeId":")" + type + R"(","FromPlayerId":")" +
                                           std::to_string(playerId) + R"(","RoomId":")" + roomId + "\"}"}}});
    driver->WaitForPictures();
  }

  // Null while no social tab is in the tree, for example at a table.
  SocialTab* Tab() { return app->GetStage().Root().FindInTree<SocialTab>(); }

  /// Makes a bot interact with the player. The available actions are in service/social_bots.cpp.
  void PerformBotAction(const std::string& action) {
    Control("acquaintance", R"({"from":42,"playerId":100001,"what":")" + action + "\"}");
  }

  void WaitUntil(const std::function<bool()>& isDone) {
    // The limit of 100 rounds makes a condition that never holds fail the test instead of hanging
    // it. The assertion leaves only this helper, so the calling test still goes on.
    for (int i = 0; i < 100 && !isDone(); ++i) {
      driver->WaitForPictures();
    }
    ASSERT_TRUE(isDone());
  }
};

TEST_F(PushesTest, OpenTheirTargetsButNeverLeaveATable) {
  StartWithPushes();
  OpenPush("NewMessage", 42);  // the push that has started the client
  WaitUntil([this] { return Tab() && Tab()->IsChatOpenWithPlayer(42); });
  driver->SaveScreenshot("pictures/push-to-a-chat.png");
  // The dialog covers the tab, so the next push has to close it to show its target.
  Tab()->GetScope()->Get<IUIController>().PushScreen<SettingsDialog>();
  driver->WaitFor("Vibration");
  OpenPush("FriendInvite", 42);
  WaitUntil([this] { return Tab()->IsChatListOpen(); });
  EXPECT_FALSE(driver->IsVisible("Vibration"));
  OpenPush("RoomInvite", 42, "gone");
  WaitUntil([this] { return Tab()->IsTableInvitesTabOpen(); });
  driver->SaveScreenshot("pictures/push-to-a-room-that-is-gone.png");
  // Neither a room that is gone nor an unknown type may move the player away from the tab that is
  // already open.
  for (const char* type : {"RoomReady", "SomethingNew"}) {
    OpenPush(type, 42, "gone");
    EXPECT_TRUE(Tab()->IsTableInvitesTabOpen()) << type;
  }
  OpenPush("NewMessage", 999999);  // there is no such player
  EXPECT_TRUE(Tab()->IsTableInvitesTabOpen());

  PerformBotAction("ask");
  data::PlayerPublic bot;
  bot.Id = 42;
  auto acceptTask = Tab()->GetScope()->Get<SocialService>().AcceptFriendship(bot);
  WaitUntil([&] { return acceptTask.IsDone(); });
  PerformBotAction("invite");
  auto& invites = Tab()->GetScope()->Get<TableInvitesService>();
  WaitUntil([&] { return !invites.GetTableInvitesHistory().empty(); });
  // Unlike "gone" above, this id belongs to a real invitation, so the push has a table to open.
  OpenPush("RoomInvite", 42, invites.GetTableInvitesHistory().front()->LastInvite->RoomId);
  auto& roomActions = invites.GetScope()->Get<IGameRoomActions>();
  WaitUntil([&] { return roomActions.IsInGame(); });
  OpenPush("NewMessage", 42);
  EXPECT_TRUE(roomActions.IsInGame());
  EXPECT_FALSE(Tab());
  driver->SaveScreenshot("pictures/push-to-a-table.png");
}

TEST_F(PushesTest, ThatStartTheClientFallBackToTheLobby) {
  ConfigureService(R"({"faults":[{"path":"/api/v1/player/profile/999999","delay":5}]})");
  for (const char* type : {"RoomReady", "RoomInvite", "NewMessage"}) {
    SCOPED_TRACE(type);
    StartWithPushes();
    OpenPush(type, 999999, "gone");
    driver->WaitFor("Tournaments");
    EXPECT_FALSE(driver->IsVisible("Terms of use")) << "the loading screen must have closed";
    driver->WaitFor("·");
  }
}

/// Opening a chat closes all views over the lobby, but this offer must stay.
TEST_F(PushesTest, ThatStartTheClientKeepTheOfferToRejoinTheTable) {
  Start().WaitFor("·");
  driver->Tap(driver->Find("Play"));
  driver->WaitFor("Ready!");
  // The client ends while the player is seated, so the next start has a table to return to.
  End();
  WriteFile(folder / "client" / game / "data" / "unfinished-starts", "2");  // so that the client asks before rejoining
  ConfigureService(R"({"faults":[{"path":"/api/v1/player/profile/42","delay":1}]})");
  StartWithPushes();
  OpenPush("NewMessage", 42);
  WaitUntil([this] { return Tab() && Tab()->IsChatOpenWithPlayer(42); });
  // Gives the opening chat time to close the offer by mistake before the check.
  driver->Wait(1);
  driver->WaitFor("Your game is still on");
}

}  // namespace

}  // namespace client
