#include "app_test.h"
#include "engine/device/store_services.h"
#include "runtime/igame_room_actions.h"
#include "runtime/iui_controller.h"
#include "social/friends/social_service.h"
#include "social/social_tab.h"

namespace client {

class SettingsDialog;

namespace {

/// Brings what a test pushes.
struct Messages : Service, device::StoreMessages {
  Task<std::string> GetToken() override { co_return "token"; }
  Task<> RequestPermission() override { co_return; }
};

class PushesTest : public AppTest {
 protected:
  PushesTest() { Change(R"({"opponentDelay":0,"opponentWhims":0,"tableChanges":0,"readyTime":300})"); }

  void StartWithPushes() {
    Start([](Scope& scope) { scope.Singleton<Messages>().As<device::StoreMessages>(); });
  }

  /// The player opens a push.
  void Open(const std::string& type, int playerId, const std::string& room = "") {
    app->GetScope().Get<Messages>().Received.Raise(
        {.isOpened = true,
         .data = {{"notificationData", R"({"NotificationTypeId":")" + type + R"(","FromPlayerId":")" +
                                           std::to_string(playerId) + R"(","RoomId":")" + room + "\"}"}}});
    visitor->WaitForPictures();
  }

  SocialTab* Tab() { return app->GetStage().Root().FindBelow<SocialTab>(); }

  /// What somebody who is made up does to the player.
  void Let(const std::string& what) {
    Control("acquaintance", R"({"from":42,"playerId":100001,"what":")" + what + "\"}");
  }

  void WaitUntil(const std::function<bool()>& isDone) {
    for (int i = 0; i < 100 && !isDone(); ++i) {
      visitor->WaitForPictures();
    }
    ASSERT_TRUE(isDone());
  }
};

TEST_F(PushesTest, LeadToTheirPlacesButNeverAwayFromATable) {
  StartWithPushes();
  Open("NewMessage", 42);  // which has started the client
  WaitUntil([this] { return Tab() && Tab()->IsChatOpenWithPlayer(42); });
  visitor->SavePicture("pictures/push-to-a-chat.png");
  Tab()->Home()->Get<IUIController>().PushScreen<SettingsDialog>();
  visitor->WaitFor("Vibration");
  Open("FriendInvite", 42);
  WaitUntil([this] { return Tab()->IsChatListOpen(); });
  EXPECT_FALSE(visitor->Sees("Vibration"));
  Open("RoomInvite", 42, "gone");
  WaitUntil([this] { return Tab()->IsTableInvitesTabOpen(); });
  visitor->SavePicture("pictures/push-to-a-room-that-is-gone.png");
  for (const char* type : {"RoomReady", "SomethingNew"}) {
    Open(type, 42, "gone");
    EXPECT_TRUE(Tab()->IsTableInvitesTabOpen()) << type;
  }
  Open("NewMessage", 999999);  // who is nobody
  EXPECT_TRUE(Tab()->IsTableInvitesTabOpen());

  Let("ask");
  data::PlayerPublic acquaintance;
  acquaintance.Id = 42;
  auto accepted = Tab()->Home()->Get<SocialService>().AcceptFriendship(acquaintance);
  WaitUntil([&] { return accepted.IsDone(); });
  Let("invite");
  auto& invites = Tab()->Home()->Get<TableInvitesService>();
  WaitUntil([&] { return !invites.GetTableInvitesHistory().empty(); });
  Open("RoomInvite", 42, invites.GetTableInvitesHistory().front()->LastInvite->RoomId);
  auto& room = invites.Home()->Get<IGameRoomActions>();
  WaitUntil([&] { return room.IsInGame(); });
  Open("NewMessage", 42);
  EXPECT_TRUE(room.IsInGame());
  EXPECT_FALSE(Tab());
  visitor->SavePicture("pictures/push-to-a-table.png");
}

TEST_F(PushesTest, ThatStartTheClientEndInTheLobbyAtLeast) {
  Change(R"({"faults":[{"path":"/api/v1/player/profile/999999","delay":5}]})");
  for (const char* type : {"RoomReady", "RoomInvite", "NewMessage"}) {
    SCOPED_TRACE(type);
    StartWithPushes();
    Open(type, 999999, "gone");
    visitor->WaitFor("Tournaments");
    EXPECT_FALSE(visitor->Sees("Terms of use")) << "the loading screen";
    visitor->WaitFor("·");
  }
}

/// Though a chat closes whatever lies over the lobby.
TEST_F(PushesTest, ThatStartTheClientLeaveTheWayBackToTheTable) {
  Start().WaitFor("·");
  visitor->Tap(visitor->Find("Play"));
  visitor->WaitFor("Ready!");
  End();
  WriteFile(folder / "client" / game / "data" / "unfinished-starts", "2");  // so that the player is asked first
  Change(R"({"faults":[{"path":"/api/v1/player/profile/42","delay":1}]})");
  StartWithPushes();
  Open("NewMessage", 42);
  WaitUntil([this] { return Tab() && Tab()->IsChatOpenWithPlayer(42); });
  visitor->Wait(1);
  visitor->WaitFor("Your game goes on");
}

}  // namespace

}  // namespace client
