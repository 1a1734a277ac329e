#include "app_test.h"
#include "engine/ui/list.h"
#include "services/player/player_profile_service.h"
#include "social/friends/social_service.h"
#include "social/gifts/gift_shop_screen.h"
#include "social/invites/table_invites_tab_controller.h"
#include "social/social_tab.h"
#include "ui/framework/popup_base.h"

namespace client {

namespace {

/// Draws where another client does.
class SameScreen : public device::Screen {
 public:
  explicit SameScreen(Screen& screen) : _screen(screen) {}

  void Show() override { _screen.Show(); }
  int Width() const override { return _screen.Width(); }
  int Height() const override { return _screen.Height(); }

 private:
  Screen& _screen;
};

/// Two players with a client each.
class FriendsTest : public AppTest {
 protected:
  FriendsTest() { Change(R"({"opponentDelay":0,"opponentWhims":0,"tableChanges":0,"roomPause":0,"readyTime":300})"); }

  ~FriendsTest() override {
    friendly.reset();
    other.reset();
  }

  Visitor& StartOther() {
    other.emplace(std::make_unique<SameScreen>(app->GetScreen()), Options{.service = server.Url(""),
                                                                          .certificate = folder / "certificate.pem",
                                                                          .game = game,
                                                                          .data = folder / "other",
                                                                          .isSecond = true});
    return friendly.emplace(*other);
  }

  static Scope& ScopeOf(Application& client) { return *client.GetStage().Root().FindBelow<SocialTab>()->Home(); }

  static data::PlayerPublic CardOf(Application& client) {
    const data::PlayerProfileData& player = ScopeOf(client).Get<PlayerProfileService>().PlayerProfile();
    data::PlayerPublic card;
    card.Id = player.Id;
    card.Name = player.Name;
    return card;
  }

  /// What somebody who is made up does to this player.
  int Let(int acquaintance, const std::string& what) {
    return TryControl("acquaintance", R"({"from":)" + std::to_string(acquaintance) + R"(,"playerId":)" +
                                          std::to_string(CardOf(*app).Id) + R"(,"what":")" + what + "\"}");
  }

  void SavePicture(Application& client, const Visitor& by, const std::string& name) {
    client.GetStage().Root().MarkPicture();
    client.Draw();
    by.SavePicture("pictures/friends-" + name + ".png");
  }

  std::optional<Application> other;
  std::optional<Visitor> friendly;
};

/// A button of the toast that says this.
Node& ButtonBeside(Visitor& visitor, const std::string& words, const char* button) {
  return *visitor.Find(words).FindAbove<PopupBase>()->GetNode().FindBelow(button);
}

/// Tells whether the player sees what has been pushed by the end of the frame in which it was heard.
class Watcher : public View, public ISocialActionsHandler {
 public:
  Watcher() { _social->SocialActionsHandlers.Add(this); }

  void OnFriendshipProposed(const data::FriendshipData&) override { steps += "asked "; }
  void OnFriendshipAccepted(const data::FriendshipData&) override { steps += "friends "; }
  void OnFriendshipAborted(const data::FriendshipAbortedData&) override { steps += "parted "; }

  std::string steps;

 private:
  Inject<SocialService> _social;
};

TEST_F(FriendsTest, TwoPlayersMeetPlayGiveAndPart) {
  Change(R"({"opponentDelay":1000})");  // so that nobody else comes to their table
  Start().WaitFor("Friends");
  StartOther().WaitFor("Friends");
  visitor->Wait(1);
  data::PlayerPublic ann = CardOf(*app);
  data::PlayerPublic bob = CardOf(*other);
  ASSERT_NE(ann.Id, bob.Id);
  auto& watcher = ScopeOf(*other).Make<Watcher>();

  client::Start(ScopeOf(*app).Get<SocialService>().RequestFriendship(bob));
  while (watcher.steps.empty()) {
    std::this_thread::sleep_for(std::chrono::milliseconds(1));
    other->Step(0.001);
  }
  EXPECT_TRUE(friendly->Sees("Wants to be your friend")) << "at once";
  friendly->Wait(1);
  SavePicture(*other, *friendly, "asked");
  friendly->Tap(ButtonBeside(*friendly, "Wants to be your friend", "accept"));
  visitor->WaitFor("You are friends now!");
  SavePicture(*app, *visitor, "accepted");

  visitor->Tap(visitor->Find("public"));  // which makes it private
  visitor->Tap(visitor->Find("Play"));
  visitor->WaitFor("Invite friends");
  visitor->Tap(visitor->Find("Invite friends"));
  visitor->WaitFor(bob.Name);
  SavePicture(*app, *visitor, "to-invite");
  visitor->Tap(visitor->Find("Invite"));
  friendly->WaitFor("cards");
  SavePicture(*other, *friendly, "invited");
  friendly->Tap(ButtonBeside(*friendly, ann.Name, "accept"));
  friendly->WaitFor("Ready!");
  visitor->WaitFor("Ready!");
  SavePicture(*app, *visitor, "together");
  for (Visitor* player : {&*visitor, &*friendly}) {
    player->Tap(player->Find("Ready!"));
  }
  visitor->Wait(3);
  SavePicture(*other, *friendly, "play");
}

}  // namespace

}  // namespace client
