#include "app_test.h"
#include "services/player/player_profile_service.h"
#include "social/friends/social_service.h"
#include "social/social_tab.h"

namespace client {

namespace {

class FriendsTest : public AppTest {
 protected:
  FriendsTest() { Change(R"({"opponentDelay":0,"opponentWhims":0,"tableChanges":0})"); }

  std::int64_t Self() {
    return app->GetStage().Root().FindBelow<LobbyTab>()->Home()->Get<PlayerProfileService>().PlayerProfile().Id;
  }

  /// What somebody who is made up does to this player.
  void Let(int acquaintance, const std::string& what) {
    Control("acquaintance", R"({"from":)" + std::to_string(acquaintance) + R"(,"playerId":)" + std::to_string(Self()) +
                                R"(,"what":")" + what + "\"}");
  }
};

TEST_F(FriendsTest, SomebodyAsksAndInvites) {
  Start().WaitFor("Friends");
  visitor->Wait(1);
  Let(42, "ask");
  visitor->WaitFor("Wants to be your friend");
  visitor->WaitForPictures();
  visitor->SavePicture("pictures/friends-asked.png");
  visitor->Tap(visitor->Find("Wants to be your friend").Whole().FindBelow("accept")[0]);
  visitor->Wait(1);
  Let(42, "invite");
  visitor->WaitFor("36");
  visitor->SavePicture("pictures/friends-invited.png");
  visitor->Tap(visitor->Find("Friends"));
  visitor->Wait(1);
  visitor->WaitForPictures();
  visitor->SavePicture("pictures/friends-invites.png");
}

}  // namespace

}  // namespace client
