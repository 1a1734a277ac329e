#include "app_test.h"
#include "engine/ui/list.h"
#include "lobby/lobby_screen.h"
#include "net/hubs/social_socket_actions.h"
#include "other_player.h"
#include "players/badge/player_info_component_with_profile_button.h"
#include "services/player/player_profile_service.h"
#include "social/friends/public_profile_friendship_buttons.h"
#include "social/friends/social_service.h"
#include "social/invites/table_invitation_dialog.h"
#include "social/toasts/friend_invite_proposed_social_notification_popup.h"
#include "social/toasts/table_invite_social_notification_popup.h"

namespace client {

namespace {

class FriendsTest : public AppTest {
 protected:
  /// Those who are made up do nothing by themselves.
  FriendsTest() {
    Change(R"({"opponentDelay":1000,"opponentWhims":0,"tableChanges":0,"roomPause":0,"readyTime":300})");
  }

  template <class T>
  static T& Get(Stage& stage) {
    return stage.Root().FindBelow<LobbyScreen>()->Home()->template Get<T>();
  }

  data::PlayerPublic CardOf(Stage& stage) { return Get<PlayerProfileService>(stage).GetPlayerPublic(); }

  /// What somebody who is made up does to this player.
  void Let(int acquaintance, const std::string& what) {
    Control("acquaintance", R"({"from":)" + std::to_string(acquaintance) + R"(,"playerId":)" +
                                std::to_string(CardOf(app->GetStage()).Id) + R"(,"what":")" + what + "\"}");
  }

  void SavePicture(const std::string& name) {
    visitor->WaitForPictures();
    visitor->SavePicture("pictures/friends-" + name + ".png");
  }

  /// Lets time pass until a toast of this class is there, and touches one of its buttons.
  template <class Toast>
  void Answer(Visitor& whose, Stage& stage, const char* button) {
    constexpr int Patience = 3000;
    for (int i = 0; i < Patience && !stage.Root().FindBelow<Toast>(); ++i) {
      visitor->Wait(0.02);
    }
    auto* toast = stage.Root().FindBelow<Toast>();
    ASSERT_TRUE(toast);
    visitor->Wait(0.5);
    whose.Tap(*toast->GetNode().FindBelow(button));
  }

  /// Does something that is told to a player, who has to see these words at the end of the frame in which it comes.
  template <class... Args>
  void ExpectSeenAtOnce(Event<Args...>& news, const Visitor& whose, std::string_view words,
                        const std::function<void()>& action) {
    std::optional<bool> isSeen;
    news.Add(app->GetStage().Root().Lifetime().End(),
             [&] { Loop::Current().AtFrameEnd([&] { isSeen = whose.Sees(words); }); });
    action();
    for (int i = 0; i < 3000 && !isSeen; ++i) {
      visitor->Wait(0.02);
    }
    EXPECT_TRUE(isSeen && *isSeen) << words;
    news.Remove(&app->GetStage().Root());
  }
};

TEST_F(FriendsTest, TwoPlayersMeetGivePlayAndPart) {
  Start().WaitFor("Friends");
  OtherPlayer other(*app, folder / "other");
  Visitor friendly(*app, other.GetStage());
  friendly.WaitFor("Friends");
  visitor->Wait(1);
  data::PlayerPublic ann = CardOf(app->GetStage());
  data::PlayerPublic bob = CardOf(other.GetStage());
  ASSERT_NE(ann.Id, bob.Id);
  Control("pay", R"({"playerId":)" + std::to_string(ann.Id) + R"(,"currency":"Tickets","amount":100})");

  Get<IProfileDialogs>(app->GetStage()).OpenProfile(bob.Id);
  visitor->WaitFor("Add friend");
  SavePicture("stranger");
  ExpectSeenAtOnce(Get<SocialSocketActions>(other.GetStage()).FriendshipProposed, friendly, "Wants to be your friend",
                   [this] { visitor->Tap(visitor->Find("Add friend")); });
  visitor->WaitFor("Request sent");
  ExpectSeenAtOnce(Get<SocialSocketActions>(app->GetStage()).FriendshipAccepted, *visitor, "Message",
                   [&] { Answer<FriendInviteProposedSocialNotificationPopup>(friendly, other.GetStage(), "accept"); });
  visitor->WaitFor("You are friends now!");
  SavePicture("friend");

  visitor->Tap(*app->GetStage().Root().FindBelow("openGiftShop"));
  visitor->WaitFor("Send a gift");
  SavePicture("gift-shop");
  visitor->Tap(*app->GetStage().Root().FindBelow("buy"));
  friendly.WaitFor("A gift for you!");
  visitor->WaitFor("Message");
  SavePicture("gift-sent");
  app->OnKey(device::Key::Back, false, false);
  app->OnKey(device::Key::Back, false, false);
  visitor->Wait(1);

  visitor->Tap(visitor->Find("public"));  // which makes it private
  visitor->Tap(visitor->Find("Play"));
  visitor->WaitFor("Invite friends");
  visitor->Tap(visitor->Find("Invite friends"));
  visitor->WaitFor(bob.Name);
  SavePicture("to-invite");
  visitor->Tap(visitor->Find("Invite"));
  visitor->WaitFor("Invited…");
  Answer<TableInviteSocialNotificationPopup>(friendly, other.GetStage(), "accept");
  friendly.WaitFor("Ready!");
  visitor->WaitFor("Ready!");
  EXPECT_FALSE(app->GetStage().Root().FindBelow<TableInvitationDialog>()) << "as there is nobody to wait for";
  Control("table", R"({"playerId":)" + std::to_string(ann.Id) + R"(,"kick":"PlayerIsAfk"})");
  Control("table", R"({"playerId":)" + std::to_string(bob.Id) + R"(,"kick":"PlayerIsAfk"})");
  visitor->WaitFor("Collections");
  friendly.WaitFor("Collections");

  Get<IProfileDialogs>(other.GetStage()).OpenProfile(ann.Id);
  friendly.WaitFor("Message");
  ExpectSeenAtOnce(Get<SocialSocketActions>(other.GetStage()).FriendshipAborted, friendly, "Add friend",
                   [&] { core::Start(Get<SocialService>(app->GetStage()).AbortFriendship(bob.Id)); });
  EXPECT_FALSE(friendly.Sees("Message"));
}

/// It says what makes no sense, or can't be reached for a moment.
TEST_F(FriendsTest, NothingBreaksWithTheService) {
  Start().WaitFor("Friends");
  visitor->Wait(1);
  Control("hub", R"({"hub":"/social","method":"Social_FriendshipProposed","arguments":[{"cooldownSeconds":5}]})");
  Control("hub", R"({"hub":"/social","method":"Social_FriendshipAborted","arguments":[{"playerId":9000000000}]})");
  Control("hub", R"({"hub":"/social","method":"Social_TableInviteOutdated","arguments":[9000000000]})");
  visitor->Wait(0.5);
  EXPECT_FALSE(visitor->Sees("Wants to be your friend")) << "from nobody";

  Get<IProfileDialogs>(app->GetStage()).OpenProfile(42);
  visitor->WaitFor("Add friend");
  Change(R"({"faults":[{"path":"/api/v1/friends","status":503,"times":1}]})");
  visitor->Tap(visitor->Find("Add friend"));
  visitor->Wait(1);
  EXPECT_TRUE(visitor->Sees("Add friend")) << "can be tried again";
  visitor->Tap(visitor->Find("Add friend"));
  visitor->WaitFor("Request sent");
  Let(42, "accept");
  visitor->WaitFor("You are friends now!");
  Get<IProfileDialogs>(app->GetStage()).CloseProfile();
  visitor->Wait(6);  // until the toast has gone

  Let(42, "invite");
  Change(R"({"faults":[{"path":"/api/v1/lobby","status":400,"times":1,"body":"{\"key\":\"room_is_filled\"}"}]})");
  Answer<TableInviteSocialNotificationPopup>(*visitor, app->GetStage(), "accept");
  visitor->WaitFor("Collections");
}

/// Toasts come one after another, and some are of no use any more when it is their turn.
TEST_F(FriendsTest, NobodyIsToldTwice) {
  Start().WaitFor("Friends");
  visitor->Wait(1);
  Let(5, "ask");
  Let(6, "ask");
  Let(7, "ask");
  visitor->WaitFor("Wants to be your friend");
  for (std::int64_t id : {5, 6}) {
    core::Start(Get<SocialService>(app->GetStage()).AcceptFriendship({.Id = id, .Name = "Friend"}));
  }
  Let(7, "cancel");
  visitor->Wait(7);  // until the first toast has gone
  EXPECT_FALSE(visitor->Sees("Wants to be your friend"));

  Let(5, "gift");
  Let(5, "gift");
  visitor->WaitFor("A gift for you!");
  visitor->Wait(1);
  visitor->Tap(visitor->Find("A gift for you!"));
  visitor->WaitFor("Until ");
  visitor->Wait(1);
  EXPECT_FALSE(visitor->Sees("A gift for you!"));

  Let(5, "part");
  visitor->WaitFor("Search");
  visitor->Wait(1);
  EXPECT_FALSE(visitor->Sees("A gift for you!")) << "in the list that has just been loaded";
}

}  // namespace

}  // namespace client
