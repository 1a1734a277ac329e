#include "app_test.h"
#include "profile/dialogs/public_profile_dialog.h"

namespace client {

namespace {

class ProfilesTest : public AppTest {
 protected:
  Node& Find(std::string_view id) { return *app->GetStage().Root().FindBelow(id); }
};

TEST_F(ProfilesTest, OpenFromTheLobby) {
  Start().WaitFor("Collections");
  visitor->Tap(Find("openProfile"));
  visitor->WaitFor("games won");
  visitor->WaitForPictures();
  visitor->SavePicture("pictures/profile-own.png");
}

}  // namespace

}  // namespace client
