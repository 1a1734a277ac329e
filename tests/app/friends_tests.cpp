#include <SDL2/SDL_mixer.h>

#include "app_test.h"
#include "economy/vip/vip_application_service.h"
#include "engine/ui/list.h"
#include "lobby/lobby_screen.h"
#include "net/hubs/social_socket_actions.h"
#include "other_player.h"
#include "players/badge/player_info_component_with_profile_button.h"
#include "runtime/ishop_doors.h"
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

class GameReadinessKickPopup;
class SettingsDialog;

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

  Mix_AllocateChannels(0);  // which forgets what has been played
  Mix_AllocateChannels(2);
  visitor->Tap(*app->GetStage().Root().FindBelow("openGiftShop"));
  EXPECT_FALSE(Mix_GetChunk(1)) << "as one hears the button";
  visitor->WaitFor("For 7 days");
  EXPECT_FALSE(visitor->Sees("one more message")) << "as friends write without a limit";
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
  Get<IProfileDialogs>(other.GetStage()).OpenProfile(ann.Id);
  friendly.WaitFor("👥 ");
  Answer<TableInviteSocialNotificationPopup>(friendly, other.GetStage(), "accept");
  friendly.WaitFor("Ready!");
  EXPECT_FALSE(friendly.Sees("Message")) << "as what was open in the lobby would lie over the table";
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
  core::Start(Get<SocialService>(app->GetStage()).RequestFriendship({.Id = 42, .Name = "Friend"}));
  visitor->Wait(1);
  EXPECT_FALSE(visitor->Sees("Request sent")) << "to a friend, who may have become one on another device";
  Get<IProfileDialogs>(app->GetStage()).CloseProfile();
  visitor->Wait(6);  // until the toast has gone

  Let(42, "invite");
  Change(R"({"faults":[{"path":"/api/v1/lobby","status":400,"times":1,"body":"{\"key\":\"room_is_filled\"}"}]})");
  Answer<TableInviteSocialNotificationPopup>(*visitor, app->GetStage(), "accept");
  visitor->WaitFor("Collections");
}

TEST_F(FriendsTest, InvitationsStayInTheirPlacesUntilTheirTablesAreGone) {
  Start().WaitFor("Friends");
  auto& actions = Get<SocialSocketActionsOf<data::QuarnGame>>(app->GetStage());
  WaitForNews(actions);  // from then on, nobody asks the service, which knows of no invitation
  auto& invites = Get<TableInvitesService>(app->GetStage());
  auto invite = [&, time = Get<TimeService>(app->GetStage()).ServerTimestampMs()](int from, int bet = 100) {
    data::TableInviteDataOf<data::QuarnGame> data;
    data.FromPlayerId = from;
    data.RoomId = "gone";
    data.CreateDate = time + from;
    data.PlayerPublic = {.Id = from, .Name = "Friend " + std::to_string(from)};
    data.RoomSettings.Bet = bet;
    actions.TableInviteReceived.Raise(data);
  };
  visitor->Tap(visitor->Find("Friends"));
  visitor->Tap(*app->GetStage().Root().FindBelow("invitesToggle"));
  visitor->WaitForPictures();
  visitor->Wait(1);  // until the tab has loaded, too
  Change(R"({"faults":[{"path":"/api/v1/tableInvites/getTableInvites","delay":1,"times":1}]})");
  Task<bool> load = invites.LoadTableInvitesHistory();
  for (int from = 1; from <= 30; ++from) {
    invite(from);
  }
  while (!load.IsDone()) {
    visitor->Wait(0.02);
  }
  EXPECT_EQ(invites.GetTableInvitesHistory().size(), 30) << "that have come while the list was loaded";

  auto& list = *app->GetStage().Root().FindBelow<TableInvitesTabController>()->GetNode().FindBelow<List>();
  list.ScrollBy(1000);
  visitor->Wait(1.5);  // until they are read
  float place = visitor->Find("Friend 18").ToStage()({}).y;
  invite(31);
  visitor->Wait(0.5);
  EXPECT_EQ(visitor->Find("Friend 18").ToStage()({}).y, place);
  SavePicture("invitations");
  visitor->Tap(*list.Find<TableInviteHistoryListItem>(15)->GetNode().FindBelow("accept"));
  EXPECT_TRUE(visitor->WaitUntil([this] {
    EXPECT_FALSE(visitor->Sees("Something went wrong"));
    return visitor->Sees("This table is gone");
  }));
  for (const auto& item : invites.GetTableInvitesHistory()) {
    EXPECT_FALSE(item->IsActive()) << "as all were to that table";
  }

  app->OnKey(device::Key::Back, false, false);
  visitor->Wait(3);                       // until the toast has gone
  visitor->Tap(visitor->Find("public"));  // which makes it private, so that nobody else comes
  visitor->Tap(visitor->Find("Play"));
  visitor->WaitFor("Invite friends");
  invite(32);
  Answer<TableInviteSocialNotificationPopup>(*visitor, app->GetStage(), "accept");
  visitor->WaitFor("This table is gone");
  EXPECT_TRUE(visitor->Sees("Invite friends")) << "who has a seat keeps it";

  visitor->Wait(3);
  Change(R"({"faults":[{"path":"/api/v1/tableInvites/getTableInvites","status":503}]})");  // so it may be there
  invite(33, 1'000'000);
  Answer<TableInviteSocialNotificationPopup>(*visitor, app->GetStage(), "accept");
  visitor->WaitFor("To the shop");  // where the chips are that he lacks
  visitor->Tap(visitor->Find("To the shop"));
  visitor->WaitFor("99 RUB");
}

TEST_F(FriendsTest, AToastLeadsOutOfWhateverIsOpen) {
  Start().WaitFor("Friends");
  visitor->Wait(1);
  Let(5, "ask");
  core::Start(Get<SocialService>(app->GetStage()).AcceptFriendship({.Id = 5, .Name = "Friend"}));
  auto expectWay = [this](const char* from, const char* toast, const char* to) {
    visitor->WaitFor(toast);
    visitor->Wait(1);
    visitor->Tap(visitor->Find(toast));
    visitor->WaitFor(to);
    visitor->Wait(0.5);
    EXPECT_FALSE(visitor->Sees(from));
  };
  Get<IUIController>(app->GetStage()).PushScreen<SettingsDialog>();
  visitor->WaitFor("Vibration");
  Let(5, "gift");
  expectWay("Vibration", "A gift for you!", "Until ");
  Get<IProfileDialogs>(app->GetStage()).OpenProfile(77);
  visitor->WaitFor("Add friend");
  Let(5, "invite");
  expectWay("Add friend", "Come and play with me!", "Today");
  Get<VipApplicationService>(app->GetStage()).OpenManualVipOffer();
  visitor->WaitFor("VIP status");
  Let(5, "gift");
  expectWay("VIP status", "A gift for you!", "Until ");
  for (int i = 0; i < 2; ++i) {  // of which one waits for the other
    Get<IShopDoors>(app->GetStage()).ShowNotEnough(data::Currency::Chips, 1'000'000'000);
  }
  visitor->WaitFor("To the shop");
  Get<IUIController>(app->GetStage()).EnqueuePopup<GameReadinessKickPopup>({.queue = PopupsQueueType::KickReason});
  visitor->WaitFor("Time is up");
  Let(5, "invite");
  visitor->WaitFor("Come and play with me!");
  Answer<TableInviteSocialNotificationPopup>(*visitor, app->GetStage(), "accept");
  visitor->WaitFor("Waiting for players");
  visitor->Wait(1);
  EXPECT_FALSE(visitor->Sees("To the shop"));
  EXPECT_FALSE(visitor->Sees("Time is up")) << "as that was at the table before";
}

TEST_F(FriendsTest, ARequestIsDeclinedAlsoBeforeItsAnswerComes) {
  Start().WaitFor("Friends");
  WaitForNews(Get<SocialSocketActions>(app->GetStage()));  // after which nobody asks how things stand
  Get<IProfileDialogs>(app->GetStage()).OpenProfile(7);
  visitor->WaitFor("Add friend");
  Change(R"({"faults":[{"path":"/api/v1/friends/requestFriendship","delay":2}]})");
  visitor->Tap(visitor->Find("Add friend"));
  visitor->Wait(1);
  Let(7, "reject");
  visitor->Wait(3);
  EXPECT_FALSE(visitor->Sees("Request sent"));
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

  Let(5, "invite");
  Let(6, "invite");
  visitor->WaitFor("Come and play with me!");
  Get<SocialSocketActions>(app->GetStage()).TableInviteOutdated.Raise(6);
  visitor->Wait(11);  // until the first toast has gone
  EXPECT_FALSE(visitor->Sees("Come and play with me!")) << "to a table that is gone";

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

  app->OnKey(device::Key::Back, false, false);
  data::ChatMessageSchema message{.FromId = 6,
                                  .Type = data::ChatMessageType::Text,
                                  .Timestamp = Get<TimeService>(app->GetStage()).ServerTimestampMs()};
  auto say = [&] {
    Get<SocialSocketActions>(app->GetStage())
        .ChatMessageReceived.Raise(
            {.PlayerId = 6, .PlayerPublic = data::PlayerPublic{.Id = 6}, .LastMessage = message});
  };
  for (int i = 0; i < 10; ++i) {
    message.Timestamp += 1;
    say();
  }
  visitor->WaitFor("New message");
  visitor->Wait(7);
  EXPECT_FALSE(visitor->Sees("New message")) << "once for all of them";
  say();
  visitor->Wait(1);
  EXPECT_FALSE(visitor->Sees("New message")) << "that was told before";
}

}  // namespace

}  // namespace client
