/*
 * Drives a whole client against a test service to check profiles, photos, avatars, likes and name
 * changes. A test first starts the client with a fake file picker, then tells the service which
 * requests to fail or delay, acts through taps, fingers and keys, and reads the outcome from the
 * nodes on the stage. The client must be started before anything touches the stage, and faults
 * must be set before the action they should hit. Many checks happen while a response is still
 * pending, so the short waits and the delays in the fault rules belong together and can't be
 * changed separately.
 */
#include <SDL2/SDL_mixer.h>

#include "app_test.h"
#include "data/player_profile_data.h"
#include "data/tournaments.h"
#include "engine/core/random.h"
#include "fake_file_picker.h"
#include "net/hubs/social_socket_actions.h"
#include "net/rest/methods/social_server_methods.h"
#include "players/badge/player_info_component_with_profile_button.h"
#include "profile/dialogs/private_profile_dialog.h"
#include "profile/dialogs/profile_comparison_block.h"
#include "profile/dialogs/public_profile_dialog.h"
#include "profile/photos/avatar_service.h"
#include "profile/photos/photo_like_player_tile.h"
#include "profile/photos/photo_tile_component.h"
#include "profile/photos/photo_view_item.h"
#include "profile/photos/photo_view_screen.h"
#include "profile/photos/photos_service.h"
#include "services/player/player_profile_service.h"
#include "ui/widgets/quarn_mobile_input.h"
#include "util/data_pipe.h"

namespace client {

namespace {

// Holds the photo that the picker hands out and swaps client folders, so that one test can play
// several players in turn.
class ProfilesTest : public AppTest {
 protected:
  // The member initializers have run by now, so the path is already set when the picture is
  // written to it.
  ProfilesTest() { FakeFilePicker::SavePhoto(photoPath); }

  // The id must be in the tree at this moment, because the result is dereferenced at once. Wait
  // for a dialog to appear before asking for its nodes.
  Node& Get(std::string_view id) { return *app->GetStage().Root().FindInTree(id); }
  void Tap(std::string_view id) { driver->Tap(Get(id)); }

  template <class T>
  T& Get() {
    // Suits types with one instance on the stage, or tests where it doesn't matter which one is
    // found. To pick a certain photo among several tiles, use FindAll.
    return *app->GetStage().Find<T>();
  }

  /// Starts as a separate player for each name, with their own client data.
  void StartAs(const std::string& name) {
    // The running client has to end before its folder is renamed below.
    End();
    std::filesystem::path clientFolder = folder / "client";
    // Empty only before the first start, when there is no earlier player whose folder must be put
    // aside.
    if (!playerName.empty()) {
      std::filesystem::rename(clientFolder, folder / playerName);
    }
    // This comes after the rename above, which frees the name "client". With Ann, Bob, Ann: the
    // second call parks Ann's folder and finds none for Bob, so he starts as a new player; the
    // third parks Bob's and brings Ann's back, so she is the same player as before. Starting the
    // same name twice in a row moves the folder away and back.
    if (std::filesystem::exists(folder / name)) {
      std::filesystem::rename(folder / name, clientFolder);
    }
    // Records who owns the client folder now, for the next call to park it under the right name.
    playerName = name;
    Start([this](Scope& scope) {
      scope.Singleton<FakeFilePicker>(photoPath).As<device::FilePicker>();
    }).WaitFor("Collections");
  }

  // Waits for the statistics and then for the pictures, so that later taps and screenshots meet a
  // loaded dialog.
  void OpenOwnProfile() {
    Tap("openProfile");
    driver->WaitFor("games won");
    driver->WaitForPictures();
  }

  /// The first photo of a player becomes their avatar.
  void StartWithPhoto() {
    // Ends scrolled to the photo tiles, with one photo that is also the avatar. Tests that need
    // the profile's own menu scroll back with JumpTo(0). The toast about the new picture may still
    // be open, hence the waits of 3 seconds after many calls.
    StartAs("Ann");
    OpenOwnProfile();
    Tap("addPhoto");
    driver->WaitFor("Which part shall we show?");
    driver->Wait(0.5);
    Tap("done");
    driver->WaitFor("Profile picture changed");
    driver->WaitForPictures();
    Get("profile").FindInTree<ScrollView>()->JumpTo(1);
  }

  // Asks the dialog service from the badge's scope directly, so a test can open any player by id
  // without a link to tap.
  void OpenProfile(std::int64_t id) {
    Get<PlayerInfoComponentWithProfileButton>().GetScope()->Get<IProfileDialogs>().OpenProfile(id);
    driver->WaitFor("games won");
    driver->WaitForPictures();
  }

  /// Double-taps the middle of the screen.
  void DoubleTap() {
    // Four steps of 0.02 seconds make 0.08 seconds in all. Each phase gets its own step, so the
    // client handles it before the next one arrives.
    for (auto phase :
         {device::FingerPhase::Down, device::FingerPhase::Up, device::FingerPhase::Down, device::FingerPhase::Up}) {
      app->OnFinger(phase, 0, 0.5f, 0.5f);
      app->Step(0.02);
    }
  }

  // Counts what the gallery shows, which can differ from what the service has stored while a
  // change is pending.
  std::size_t CountTiles() { return app->GetStage().FindAll<PhotoTileComponent>().size(); }

  // Searches inside the viewer, because the profile below it has nodes with the same ids, such as
  // "openMenu" and "changeAvatar". The last wait is short on purpose: callers check what is shown
  // before a delayed response arrives.
  void ChooseInPhotoMenu(std::string_view id) {
    Node& viewer = Get<PhotoViewScreen>();
    driver->Tap(*viewer.FindInTree("openMenu"));
    driver->Wait(0.5);
    driver->Tap(*viewer.FindInTree(id));
    driver->Wait(0.1);
  }

  // Tests may overwrite or remove this file between two picks to change what the player chooses.
  std::string photoPath = folder / "photo.png";
  // The player whose data is in the client folder, or empty before the first StartAs.
  std::string playerName;
};

// VIP status raises the limit from 5 to 10 photos, which makes a successful reload visible. While
// reloads fail, the old "0/5" must stay; once they work again, "0/10" must appear without any
// action by the player.
TEST_F(ProfilesTest, KeepOldDataUntilAReloadSucceeds) {
  StartAs("Ann");
  OpenOwnProfile();
  ConfigureService(R"({"faults":[{"path":"/api/v1/player/profile","status":500}]})");
  Control("vip", R"({"playerId":100001,"seconds":100000})");  // VIPs can have more photos
  for (int i = 0; i < 5; ++i) {
    driver->WaitForPictures();
  }
  EXPECT_TRUE(driver->IsVisible("0/5"));
  driver->SaveScreenshot("pictures/profile-after-failed-reload.png");
  ConfigureService(R"({"faults":[]})");
  driver->WaitFor("0/10");
}

/// The file dialog may be behind the game, where the player forgets it.
struct ForgottenFileDialog : device::FilePicker {
  // Never picks a file. It looks at the token once per frame and finishes only after a
  // cancellation, so a caller that doesn't cancel would wait forever.
  Task<std::string> Choose(device::FileType, CancellationToken token) override {
    while (!token.IsCancelled()) {
      co_await NextFrame();
    }
    co_return "";
  }
};

// The second round asks for a file while the first dialog is still unanswered. It must not be
// turned away as if a change were being saved. This starts the client directly, because StartAs
// would register the picker that answers.
TEST_F(ProfilesTest, AForgottenFileDialogDoesNotBlockTheAvatar) {
  Start([](Scope& scope) { scope.Singleton<ForgottenFileDialog>().As<device::FilePicker>(); }).WaitFor("Collections");
  OpenOwnProfile();
  for (int i = 0; i < 2; ++i) {
    Tap("openMenu");
    driver->Wait(0.5);
    Tap("changeAvatar");
    driver->Wait(1);
  }
  EXPECT_FALSE(driver->IsVisible("Your last change is still being saved"));
}

TEST_F(ProfilesTest, AComparisonClosesBeforeOrWithItsProfile) {
  StartAs("Ann");
  OpenProfile(42);
  auto& profile = Get<PublicProfileDialog>();
  // Both references are taken before the comparison opens, so the test can watch the same nodes
  // while they fade.
  const Node& comparison = Get<ProfileComparisonBlock>();
  Tap("compare");
  driver->Wait(0.5);
  app->OnKey(device::Key::Back, false, false);
  driver->Wait(0.5);
  // Going back once closes only the comparison: it is fully transparent, while the profile below
  // stays open.
  EXPECT_EQ(comparison.Get(Property::Opacity), 0);
  EXPECT_FALSE(profile.IsClosing());
  Tap("compare");
  driver->Wait(0.5);
  profile.Close();  // as the table does when a game begins
  driver->Wait(0.2);
  // Only 0.2 seconds have passed, so the fade may not have finished. An upper bound is checked
  // instead of exactly 0.
  EXPECT_LT(comparison.Get(Property::Opacity), 0.2f);
}

// Plays Ann, then Bob, then Ann again. Ann adds two photos, Bob likes one, and Ann must see the
// like without it counting as her own.
TEST_F(ProfilesTest, APhotoIsLikedByAnotherPlayer) {
  StartAs("Ann");
  OpenOwnProfile();
  driver->SaveScreenshot("pictures/profile-own.png");
  Tap("addPhoto");  // the first one becomes the avatar
  driver->WaitFor("Which part shall we show?");
  driver->Wait(0.5);
  driver->SaveScreenshot("pictures/profile-crop.png");
  app->OnKey(device::Key::Back, false, false);
  driver->Wait(0.5);
  EXPECT_FALSE(driver->IsVisible("Which part shall we show?"));
  // Going back from the crop has added nothing, so this is still the first photo and the crop is
  // offered again. The next addPhoto below goes straight to "Photo added", since an avatar exists
  // by then.
  Tap("addPhoto");
  driver->WaitFor("Which part shall we show?");
  Tap("done");
  driver->WaitFor("Profile picture changed");
  driver->WaitForPictures();
  Get("profile").FindInTree<ScrollView>()->JumpTo(1);
  driver->Wait(0.1);
  Tap("addPhoto");
  driver->WaitFor("Photo added");
  driver->WaitForPictures();
  driver->SaveScreenshot("pictures/profile-photos.png");

  StartAs("Bob");
  // Ann is player 100001, the first one this service has registered.
  OpenProfile(100001);
  driver->SaveScreenshot("pictures/profile-other.png");
  Tap("compare");
  driver->WaitForPictures();
  driver->SaveScreenshot("pictures/profile-compare.png");
  Tap("background");
  driver->Wait(0.5);
  Get("profile").FindInTree<ScrollView>()->JumpTo(1);
  ConfigureService(R"({"faults": [{"path": "/pictures/", "status": 404}]})");
  driver->Tap(*Get<PhotoTileComponent>().GetNode().FindInTree("openPhoto"));
  driver->WaitFor("We can't show this photo");  // as if its owner had just deleted it
  // A photo that can't be shown must not be likeable, neither by the hidden button nor by this
  // gesture.
  DoubleTap();
  EXPECT_FALSE(Get<PhotoViewScreen>().GetNode().FindInTree("like")->IsShown());
  EXPECT_EQ(Get<PhotoTileComponent>().Photo()->Likes, 0);
  driver->SaveScreenshot("pictures/photo-missing.png");
  Mix_AllocateChannels(0);  // clears the list of played sounds
  // Channel 0 is new and has no chunk yet. As it is the only channel, a sound has to play on it,
  // so a chunk found there after going back proves that closing made a sound.
  Mix_AllocateChannels(1);
  app->OnKey(device::Key::Back, false, false);
  EXPECT_TRUE(Mix_GetChunk(0)) << "a photo must close with a sound, like a dialog";
  driver->Wait(1);
  ConfigureService(R"({"faults": []})");
  driver->Tap(*Get<PhotoTileComponent>().GetNode().FindInTree("openPhoto"));
  driver->WaitForPictures();
  driver->SaveScreenshot("pictures/photo.png");
  DoubleTap();
  driver->Wait(0.3);
  driver->SaveScreenshot("pictures/photo-liked.png");
  // Gives the like time to reach the service before the next StartAs ends Bob's client.
  driver->WaitForPictures();

  StartAs("Ann");
  OpenOwnProfile();
  EXPECT_EQ(Get<PhotoTileComponent>().Photo()->Likes, 1);
  EXPECT_FALSE(Get<PhotoTileComponent>().Photo()->IsLiked);
}

// The own profile is opened and closed first, so the client already holds older numbers. The
// service then changes the count to 777, which the comparison can show only if it loads the
// player's data again.
TEST_F(ProfilesTest, AComparisonIncludesThePlayersLatestGames) {
  StartAs("Ann");
  OpenOwnProfile();
  app->OnKey(device::Key::Back, false, false);
  driver->Wait(1);
  Control("games", R"({"playerId":100001,"won":777})");
  OpenProfile(7);
  Tap("compare");
  driver->WaitFor("777");
}

// Checks that changes appear at once and are undone only if the service has refused them. It goes
// through adding, liking, paging, deleting and removing the avatar in one session, and each
// section relies on the photos that the previous one left.
TEST_F(ProfilesTest, RevertOnlyWhatTheServiceRejects) {
  StartWithPhoto();
  driver->Wait(0.1);
  // Kept to restore the file after it has been replaced by unusable content.
  std::string photoData = *ReadFile(photoPath);
  std::filesystem::remove(photoPath);
  std::filesystem::create_directory(photoPath);  // cannot be read, like a file without permission
  Tap("addPhoto");
  driver->WaitFor("We can't open this picture");
  std::filesystem::remove(photoPath);
  // The same message is awaited again below, so the first toast has to be gone, or the second
  // WaitFor would be satisfied by it.
  driver->Wait(3);
  WriteFile(photoPath, "no picture");
  Tap("addPhoto");
  driver->WaitFor("We can't open this picture");
  WriteFile(photoPath, photoData);
  ConfigureService(R"({"faults": [{"path": "/api/v1/avatars/addPhoto", "times": 1, "isCut": true}]})");
  Tap("addPhoto");
  driver->WaitFor("Photo added");  // the service has stored it, although the response was lost
  driver->WaitForPictures();
  // One photo from the start and one from the cut request. A third tile would mean that the photo
  // was added twice.
  EXPECT_EQ(CountTiles(), 2);

  driver->Tap(*Get<PhotoTileComponent>().GetNode().FindInTree("openPhoto"));
  driver->WaitForPictures();
  ConfigureService(R"({"faults": [{"path": "/api/v1/avatars/likes/set", "status": 500, "delay": 0.5}]})");
  // Shares ownership of the photo, so the like count can be read while the viewer and the tiles
  // change.
  SharedPhoto likedPhoto = Get<PhotoTileComponent>().Photo();
  DoubleTap();
  // The like shows before the service answers. The answer is an error after 0.5 seconds, so the
  // count goes from 0 to 1 and back to 0.
  EXPECT_EQ(likedPhoto->Likes, 1);
  driver->WaitForPictures();
  EXPECT_EQ(likedPhoto->Likes, 0);

  // Only the first of the requests fails. The calls ask for liked, not liked, liked, so undoing
  // the first one must not overwrite the last wish, and the count has to end at 1.
  ConfigureService(R"({"faults": [{"path": "/api/v1/avatars/likes/set", "times": 1, "status": 500, "delay": 0.5}]})");
  for (bool isLiked : {true, false, true}) {  // as if the player reopened the photo quickly
    core::Start(Get<PhotoViewScreen>().GetScope()->Get<PhotosService>().SetLiked(likedPhoto, isLiked));
  }
  driver->WaitForPictures();
  EXPECT_EQ(likedPhoto->Likes, 1) << "the last tap must count, even if the first request failed";

  for (Point offset : {Point{-500, 20}, {15, 20}}) {  // a swipe, and a tap with a finger that slips
    driver->Press(Get("next"));
    driver->Drag(offset, 0.2);
    driver->Release();
    driver->Wait(1);
    EXPECT_TRUE(driver->IsVisible("Photo 2/2"));
    // Returns to the first photo, so that both gestures start from "Photo 1/2".
    app->OnKey(device::Key::Left, true, false);
    driver->Wait(1);
    EXPECT_TRUE(driver->IsVisible("Photo 1/2"));
  }
  driver->Press(Get("next"));
  driver->Drag({0, -100}, 0.1);  // neither a tap nor a swipe, and too short to close the viewer
  driver->Release();
  driver->Wait(1);
  EXPECT_TRUE(driver->IsVisible("Photo 1/2"));

  // The photo disappears at once and returns when the error arrives 2 seconds later. The rule
  // applies once, so the second deletion below succeeds.
  ConfigureService(R"({"faults": [{"path": "/api/v1/avatars/deletePhoto", "times": 1, "status": 500, "delay": 2}]})");
  ChooseInPhotoMenu("deletePhoto");
  EXPECT_TRUE(driver->IsVisible("Photo 1/1"));
  driver->WaitFor("Photo 1/2");
  driver->Wait(3);  // until the toast has closed
  driver->SaveScreenshot("pictures/photo-own.png");
  ChooseInPhotoMenu("deletePhoto");
  driver->WaitFor("Photo deleted");
  EXPECT_TRUE(driver->IsVisible("Photo 1/1"));
  driver->Wait(3);
  ChooseInPhotoMenu("removeAvatar");
  driver->WaitFor("Profile picture removed");
  driver->Wait(1);
  // Removing the avatar keeps the photo in the gallery, so one tile remains, but the viewer
  // closes.
  EXPECT_EQ(CountTiles(), 1);
  EXPECT_FALSE(app->GetStage().Find<PhotoViewScreen>());

  DoubleClick(*Get<PhotoTileComponent>().GetNode().FindInTree("openPhoto"));
  driver->Wait(1);
  ASSERT_TRUE(app->GetStage().Find<PhotoViewScreen>()) << "a double click must open the photo and do nothing else";
  // The second click lands after the viewer has been asked to open, and must not count as part of
  // a double tap that likes the photo.
  EXPECT_EQ(Get<PhotoTileComponent>().Photo()->Likes, 0);
  driver->Press(Get<PhotoPointerController>());
  driver->Drag({10, 300}, 0.4);
  driver->Wait(0.1);
  driver->SaveScreenshot("pictures/photo-pulled.png");
  // Continues the same drag: 300 and then 400 make a pull of 700 downwards, which dismisses the
  // photo on release. The drag of 100 earlier was too short for that.
  driver->Drag({0, 400}, 0.4);
  driver->Release();
  driver->Wait(1);
  EXPECT_FALSE(app->GetStage().Find<PhotoViewScreen>());
}

// The profile is reloaded while a deletion is pending, when the service still lists the photo. If
// the reload has already brought the tile back, the failed deletion must not add it a second time.
TEST_F(ProfilesTest, APhotoThatCannotBeDeletedAppearsOnceDespiteAReload) {
  StartWithPhoto();
  driver->Tap(*Get<PhotoTileComponent>().GetNode().FindInTree("openPhoto"));
  driver->Wait(3);
  ConfigureService(R"({"faults": [{"path": "/api/v1/avatars/deletePhoto", "times": 1, "status": 500, "delay": 2}]})");
  ChooseInPhotoMenu("deletePhoto");
  EXPECT_EQ(CountTiles(), 0);
  Get<PrivateProfileDialog>().ReloadProfile();
  EXPECT_TRUE(driver->WaitUntil([this] { return CountTiles() == 1; }));
  ConfigureService(R"({"faults": [{"path": "/api/v1/player/profile", "delay": 3}]})");  // or another reload follows
  driver->WaitFor("The server isn't responding");
  // By now the failed deletion has been reported, so a duplicate tile would be visible here.
  driver->Wait(0.5);
  EXPECT_EQ(CountTiles(), 1);
}

// Opens the same failing profile three times, twice by tap and once by keyboard. Each attempt must
// load again and report its own error, and no attempt may leave the button blocked.
TEST_F(ProfilesTest, ReportEachFailedLoad) {
  StartAs("Ann");
  auto& badge = Get<PlayerInfoComponentWithProfileButton>();
  WaitForResync(badge.GetScope()->Get<SocialSocketActions>());  // a later resync would reset the badge
  ConfigureService(R"({"faults": [{"path": "/api/v1/player/profile/100002", "status": 503}]})");
  Node& button = *badge.GetNode().FindInTree("openProfile");
  for (bool usesKeyboard : {false, false, true}) {
    badge.SetPlayer({.Id = 100002, .Name = "Somebody"});
    if (usesKeyboard) {
      // Enter acts on the focused button, so the focus has to be set first.
      badge.GetScope()->Get<Keyboard>().Focus(button.Find<Button>());
      app->OnKey(device::Key::Enter, true, false);
    } else {
      driver->Tap(button);
    }
    driver->WaitFor("The server isn't responding");
    driver->Wait(2.5);  // until the toast has closed
    EXPECT_FALSE(driver->IsVisible("The server isn't responding"));
  }
}

/// The profile is closed during the upload, and the first download of the picture fails.
TEST_F(ProfilesTest, PhotosAppearOnceUploaded) {
  StartWithPhoto();
  driver->Wait(3);
  ConfigureService(R"({"faults": [{"path": "/api/v1/avatars/addPhoto", "way": 4}]})");
  Tap("addPhoto");
  driver->Wait(1);
  app->OnKey(device::Key::Back, false, false);
  driver->Wait(0.5);
  Tap("openProfile");
  driver->WaitFor("games won");
  // The reopened profile still shows only the first photo, because the upload is running.
  EXPECT_EQ(CountTiles(), 1);
  EXPECT_FALSE(Get("addPhoto").Find<Button>()->IsInteractable()) << "the player could add the same photo again";
  driver->WaitFor("Photo added");
  EXPECT_TRUE(driver->WaitUntil([this] { return CountTiles() == 2; }));

  Get("profile").FindInTree<ScrollView>()->JumpTo(1);
  driver->WaitForPictures();
  ConfigureService(R"({"faults": [{"path": "/pictures/", "status": 503}]})");
  driver->Tap(*Get<PhotoTileComponent>().GetNode().FindInTree("openPhoto"));
  driver->Wait(2);
  // Unlike a 404, a 503 doesn't mean that the photo is gone. The viewer must keep trying without
  // this message, and show the picture by itself once the faults are cleared.
  EXPECT_FALSE(driver->IsVisible("We can't show this photo"));
  ConfigureService(R"({"faults": []})");
  EXPECT_TRUE(driver->WaitUntil([this] { return Get<PhotoViewItem>().Image().GetPicture() != nullptr; }));
}

// The old photo's deletion is requested first but answered last, after 5.5 seconds, when a new
// avatar is already set. That late answer must not clear the new avatar.
TEST_F(ProfilesTest, ANewAvatarSurvivesTheLateDeletionOfTheOldPhoto) {
  StartWithPhoto();
  driver->Tap(*Get<PhotoTileComponent>().GetNode().FindInTree("openPhoto"));
  driver->Wait(3);
  ConfigureService(R"({"faults": [{"path": "/api/v1/avatars/deletePhoto", "delay": 5.5},)"
                   R"({"path": "/api/v1/avatars/changeAvatar", "way": 1.5}]})");
  ChooseInPhotoMenu("deletePhoto");
  app->OnKey(device::Key::Back, false, false);
  driver->Wait(0.5);
  Tap("addPhoto");
  driver->WaitFor("Which part shall we show?");
  Tap("done");
  driver->Wait(0.5);
  app->OnKey(device::Key::Back, false, false);
  driver->WaitFor("Profile picture changed");  // even though the profile is closed
  driver->WaitFor("Photo deleted");
  // Reads the avatar from the service behind the badge, because the profile dialog is closed.
  const Node& badge = Get<PlayerInfoComponentWithProfileButton>();
  EXPECT_FALSE(badge.GetScope()->Get<PlayerProfileService>().PlayerProfile().Avatar.empty());
}

/// The player may have started a game by then.
TEST_F(ProfilesTest, APhotoThatLoadsTooLateIsNotCropped) {
  StartWithPhoto();
  driver->Wait(3);
  ConfigureService(R"({"faults": [{"path": "/pictures/{}/l", "delay": 3}]})");
  driver->Tap(*Get<PhotoTileComponent>().GetNode().FindInTree("openPhoto"));
  driver->Wait(0.5);
  ChooseInPhotoMenu("changeAvatar");
  app->OnKey(device::Key::Back, false, false);
  // Longer than the 3 seconds by which the picture is delayed, so it has arrived when the crop is
  // checked to be absent.
  driver->Wait(5);
  EXPECT_FALSE(driver->IsVisible("Which part shall we show?"));
}

// A photo is open in the viewer while a new avatar is uploading. When the upload ends, the viewer
// has to stay on the old photo, which is now the second of two and no longer the avatar.
TEST_F(ProfilesTest, AnOpenPhotoStaysWhenANewOneBecomesTheAvatar) {
  StartWithPhoto();
  Get("profile").FindInTree<ScrollView>()->JumpTo(0);
  driver->Wait(3);
  ConfigureService(R"({"faults": [{"path": "/api/v1/avatars/changeAvatar", "way": 5},)"
                   R"({"path": "/pictures/{}/l", "times": 2, "status": 404}]})");
  Tap("openMenu");
  driver->Wait(0.5);
  Tap("changeAvatar");
  driver->WaitFor("Which part shall we show?");
  Tap("done");
  driver->Wait(0.5);
  Get("profile").FindInTree<ScrollView>()->JumpTo(1);
  auto open = [this] {
    driver->Wait(0.5);
    driver->Tap(*Get<PhotoTileComponent>().GetNode().FindInTree("openPhoto"));
    driver->Wait(0.5);
  };
  // The picture fails with a 404 twice, so opening the photo, closing it and opening it again
  // still ends with the message below.
  open();
  driver->Tap(*Get<PhotoViewScreen>().GetNode().FindInTree("close"));  // while the new one is still uploading
  open();
  EXPECT_TRUE(driver->IsVisible("We can't show this photo"));
  driver->WaitFor("Profile picture changed");
  driver->WaitFor("Photo 2/2");
  EXPECT_FALSE(Get("avatarLabel").IsShown());
  DoubleTap();
  driver->WaitForPictures();
  // A double tap does nothing on a photo that can't be shown. A sum of 1 therefore also proves
  // that the picture has loaded after its two failures, and that only one of the photos was liked.
  int likes = 0;
  for (const PhotoTileComponent* tile : app->GetStage().FindAll<PhotoTileComponent>()) {
    likes += tile->Photo()->Likes;
  }
  EXPECT_EQ(likes, 1);
}

/// The player has closed the photo viewer before the response, and opened it again.
TEST_F(ProfilesTest, APhotoStaysOpenWhenTheAvatarHasBeenRemoved) {
  StartWithPhoto();
  driver->Wait(3);
  // The waits until the viewer is open again add up to roughly 1 second, so the response arrives
  // after 3 seconds in the second viewer. Only the viewer that asked for the removal may close
  // because of it.
  ConfigureService(R"({"faults": [{"path": "/api/v1/avatars/deleteAvatar", "delay": 3}]})");
  auto open = [this] {
    driver->Tap(*Get<PhotoTileComponent>().GetNode().FindInTree("openPhoto"));
    driver->Wait(0.5);
  };
  open();
  ChooseInPhotoMenu("removeAvatar");
  driver->Tap(*Get<PhotoViewScreen>().GetNode().FindInTree("close"));
  driver->Wait(0.5);
  open();
  driver->WaitFor("Profile picture removed");
  driver->Wait(1);
  EXPECT_TRUE(app->GetStage().Find<PhotoViewScreen>());
}

/// The service is slow, and likes of the same photo are sent one after another.
TEST_F(ProfilesTest, ALikeDoesNotBlockTheNextOne) {
  StartWithPhoto();
  driver->Wait(0.1);
  Tap("addPhoto");
  driver->WaitFor("Photo added");
  driver->Tap(*Get<PhotoTileComponent>().GetNode().FindInTree("openPhoto"));
  driver->WaitForPictures();
  ConfigureService(R"({"faults": [{"path": "/api/v1/avatars/likes/set", "delay": 0.7}]})");
  DoubleTap();
  Tap("next");
  // Shorter than the 0.7 seconds a like takes, so the second photo is liked while the first
  // request is still under way. Both likes have to be kept.
  driver->Wait(0.5);
  DoubleTap();
  driver->WaitForPictures();
  for (const PhotoTileComponent* tile : app->GetStage().FindAll<PhotoTileComponent>()) {
    EXPECT_EQ(tile->Photo()->Likes, 1);
  }
}

// Fills the gallery to the limit of 5 that applies without VIP status. Choosing a new avatar must
// then fail before the player spends time on cropping.
TEST_F(ProfilesTest, AFullGalleryIsReportedBeforeCropping) {
  StartWithPhoto();
  for (std::size_t count = 2; count <= 5; ++count) {
    driver->Wait(0.1);
    Tap("addPhoto");
    // Waits for the new tile instead of the toast, as toasts of earlier photos look the same. It
    // gives up after 100 rounds of 0.05 seconds, which is 5 seconds per photo.
    for (int i = 0; i < 100 && CountTiles() < count; ++i) {
      driver->Wait(0.05);
    }
    driver->WaitForPictures();
  }
  Get("profile").FindInTree<ScrollView>()->JumpTo(1);
  driver->Wait(0.1);
  // Index 2 is the third tile, hence "Photo 3/5" below. The offset makes the double click slightly
  // inexact, like a real finger.
  DoubleClick(*app->GetStage().FindAll<PhotoTileComponent>().at(2)->GetNode().FindInTree("openPhoto"), {}, {15, 20});
  driver->Wait(1);
  EXPECT_TRUE(driver->IsVisible("Photo 3/5")) << "the tapped photo must open, not the one beside it";
  app->OnKey(device::Key::Back, false, false);
  driver->Wait(1);
  Get("profile").FindInTree<ScrollView>()->JumpTo(0);
  driver->Wait(3);
  Tap("openMenu");
  driver->Wait(0.5);
  Tap("changeAvatar");
  driver->WaitFor("No room for more photos");
  driver->SaveScreenshot("pictures/profile-full.png");
  EXPECT_FALSE(driver->IsVisible("Which part shall we show?"));
}

/// Cameras take photos of this size.
TEST_F(ProfilesTest, ALargePhotoCanBeZoomed) {
  constexpr int LargeWidth = 4000;
  constexpr int LargeHeight = 3000;
  std::vector<std::uint8_t> pixels(std::size_t{LargeWidth} * LargeHeight * 4, 255);
  Random random(7);
  // A step of 61 is one more than a multiple of 4, so the noise moves on by one channel each time
  // and reaches all four bytes of the pixels.
  for (std::size_t i = 0; i < pixels.size(); i += 61) {
    pixels[i] = static_cast<std::uint8_t>(random.Integer(0, 256));  // noise keeps the file large
  }
  WriteFile(photoPath, draw::Picture(LargeWidth, LargeHeight, std::move(pixels)).ToJpeg(95));
  StartAs("Ann");
  OpenOwnProfile();
  Tap("addPhoto");
  driver->WaitFor("Which part shall we show?");
  Tap("done");
  driver->WaitFor("Profile picture changed");
  driver->WaitForPictures();
  Get("profile").FindInTree<ScrollView>()->JumpTo(1);
  driver->Tap(*Get<PhotoTileComponent>().GetNode().FindInTree("openPhoto"));
  driver->WaitForPictures();

  // Each event is followed by a step, so the client sees the fingers move gradually instead of
  // jumping.
  auto touch = [this](device::FingerPhase phase, int finger, float y) {
    app->OnFinger(phase, finger, 0.5f, y);
    app->Step(0.02);
  };
  using enum device::FingerPhase;
  const Node& image = Get<PhotoViewItem>().Image().GetNode();
  touch(Down, 0, 0.45f);
  touch(Down, 1, 0.55f);
  // The fingers start 0.1 apart, at 0.45 and 0.55, and end 0.2 apart, at 0.40 and 0.60. The
  // distance doubles, so a scale above 1.3 leaves room for smoothing.
  for (float distance : {0.02f, 0.03f, 0.05f}) {
    touch(Move, 0, 0.45f - distance);
    touch(Move, 1, 0.55f + distance);
  }
  driver->Wait(0.1);
  driver->SaveScreenshot("pictures/photo-near.png");
  EXPECT_GT(image.Get(Property::ScaleX), 1.3f);
  touch(Up, 0, 0.4f);
  driver->Wait(0.5);
  // Zooming lasts only while both fingers are down. After one is lifted, the photo goes back to
  // its normal size.
  EXPECT_EQ(image.Get(Property::ScaleX), 1);
  touch(Move, 1, 0.95f);  // must not dismiss the photo
  touch(Up, 1, 0.95f);
  driver->Wait(0.5);
  EXPECT_EQ(image.Position().y, 0);
  EXPECT_TRUE(app->GetStage().Find<PhotoViewScreen>());
}

TEST_F(ProfilesTest, LinkToOtherProfilesTrophiesAndCollections) {
  StartAs("Ann");
  std::int64_t id = 0;
  data::PlayerProfileSchema profile;
  // Searches the ids from 1 upwards for a player whose first photo has at least 2 likes, since the
  // list of likes below must have more than one entry. The loop ends only if the service has such
  // a player.
  while (profile.Photos.empty() || profile.Photos[0].Likes < 2) {
    auto task = app->GetScope().Get<SocialServerMethods>().GetProfile(++id);
    // The request advances only while the client runs, so the wait inside the loop is what lets it
    // finish.
    while (!task.IsDone()) {
      driver->Wait(0.01);
    }
    profile = *task.Result();
  }
  OpenProfile(id);
  driver->SaveScreenshot("pictures/profile-bot.png");
  Get("profile").FindInTree<ScrollView>()->JumpTo(1);
  driver->Tap(*Get<PhotoTileComponent>().GetNode().FindInTree("openPhoto"));
  driver->WaitForPictures();
  // The list of likes fails twice before it loads, so it has to be requested again without the
  // player's help.
  ConfigureService(R"({"faults": [{"path": "/api/v1/avatars/likes/photo", "times": 2, "status": 500},)"
                   R"({"path": "/api/v1/avatars/deleteAvatar", "way": 9}]})");
  // The loading panel for this request must cover only the player's own photos.
  core::Start(Get<PhotoViewScreen>().GetScope()->Get<AvatarService>().DeleteAvatarAsync());
  Tap("openPhotoLikes");
  EXPECT_TRUE(driver->WaitUntil([this] { return app->GetStage().Find<PhotoLikePlayerTile>() != nullptr; }));
  driver->WaitForPictures();
  driver->SaveScreenshot("pictures/photo-likes.png");
  EXPECT_GT(app->GetStage().FindAll<PhotoLikePlayerTile>().size(), 1);
  driver->Tap(*Get<PhotoLikePlayerTile>().GetNode().FindInTree("openProfile"));
  driver->WaitForPictures();
  EXPECT_FALSE(app->GetStage().Find<PhotoViewScreen>());
  // Following a link from the list must replace the viewer and the previous profile, not stack
  // another dialog on top.
  EXPECT_EQ(app->GetStage().FindAll<ProfileDialogBase>().size(), 1);
  driver->SaveScreenshot("pictures/profile-next.png");
  Tap("close");
  driver->Wait(1);

  OpenOwnProfile();
  auto& profilePipe = Get<ProfileDialogBase>().GetScope()->Get<DataPipe<data::PlayerProfileData>>();
  // Feeds a trophy straight into the profile's data, so no tournament has to be won first.
  profilePipe.AcceptData(data::Trophy{.CityId = "rome", .TrophyTier = 1});
  driver->Tap(*Get("profile").FindInTree("trophies"));
  driver->WaitFor("Your trophies");
  driver->Wait(0.5);
  driver->SaveScreenshot("pictures/profile-trophies.png");
  app->OnKey(device::Key::Back, false, false);
  driver->Wait(0.5);
  EXPECT_FALSE(driver->IsVisible("Your trophies"));
  Tap("openMenu");
  driver->Wait(0.5);
  driver->SaveScreenshot("pictures/profile-menu.png");
  Tap("openCollection");
  driver->Wait(1);
  EXPECT_TRUE(driver->IsVisible("Emoji"));
  EXPECT_FALSE(app->GetStage().Find<ProfileDialogBase>());
}

/// One rule is an invalid expression, one would make a backtracking engine hang, and one uses JavaScript escapes.
TEST_F(ProfilesTest, NamesAreValidatedDespiteInvalidRules) {
  ConfigureService(
      R"({"faults": [{"path": "/api/v1/clientConfigs/profile", "status": 200, "body": "{\"playerNameValidations\": [)"
      R"({\"regex\": \"(\", \"errorKey\": \"no_expression\"},)"
      R"({\"regex\": \"^(A+)+$\", \"errorKey\": \"validation_name_contains_blacklisted_word\", \"negation\": true},)"
      R"({\"regex\": \"^[A-Za-z0-9\\\\u0410-\\\\u044F]*$\", \"errorKey\": \"validation_name_wrong_characters\"}]}"}]})");
  StartAs("Ann");
  OpenOwnProfile();
  Tap("changeName");
  driver->Wait(0.5);
  auto& field = Get<QuarnMobileInput>();
  // Replaces the whole text and tells whether the name could be submitted, after a short wait for
  // the validation.
  auto tryName = [&](const std::string& name) {
    field.Focus();
    field.SelectAll();
    app->OnText(name);
    driver->Wait(0.1);
    return Get("change").Find<Button>()->IsInteractable();
  };
  EXPECT_FALSE(tryName("Player100001"));  // unchanged
  // Remembered to check that the error message appears without moving the button.
  float buttonY = Get("change").ToStage()({}).y;
  EXPECT_FALSE(tryName("Ann <3"));
  EXPECT_TRUE(driver->IsVisible("Latin or Cyrillic"));
  EXPECT_EQ(Get("change").ToStage()({}).y, buttonY);
  driver->SaveScreenshot("pictures/profile-name.png");
  // This matches the negated rule, so it is rejected. The next name breaks the match only at its
  // last letter, the case in which backtracking would take exponentially long.
  EXPECT_FALSE(tryName("AAAAAAAAAAAAAA"));
  EXPECT_TRUE(tryName("AAAAAAAAAAAAAb"));
  // These letters lie within the range of the escaped Cyrillic characters. The name also passes
  // only if the rule that is no valid expression is skipped.
  EXPECT_TRUE(tryName("Аня"));
  EXPECT_FALSE(driver->IsVisible("Latin or Cyrillic"));
  ConfigureService(R"({"faults": [{"path": "/api/v1/player/changeName", "times": 1, "status": 400,)"
                   R"( "body": "{\"key\": \"validation_name_contains_blacklisted_word\"}"}]})");
  Tap("change");
  driver->WaitFor("This name isn't allowed");
  // The service has refused this very name, so sending it again is pointless and the button is
  // disabled. A lost connection or a status of 500 leaves it enabled.
  EXPECT_FALSE(Get("change").Find<Button>()->IsInteractable());
  EXPECT_FALSE(driver->IsVisible("went wrong"));
  driver->SaveScreenshot("pictures/profile-name-rejected.png");
  // Changes the text first, so the refused name is then entered anew, this time with a space at
  // its end.
  tryName("Ан");
  EXPECT_TRUE(tryName("Аня ")) << "keyboards add a space, so it must be accepted";
  // The new server has to listen on the same port, because the running client keeps the address it
  // was started with.
  std::uint16_t port = server->Port();
  server.reset();
  Tap("change");
  driver->WaitFor("We couldn't change your name");
  EXPECT_FALSE(driver->IsVisible("NoConnection"));
  EXPECT_TRUE(Get("change").Find<Button>()->IsInteractable());
  server.emplace(network, MakeRoutes(), port);
  // The next failure shows the same message, so the current one must be gone before it is awaited
  // again.
  driver->Wait(5);
  ConfigureService(R"({"faults": [{"path": "/api/v1/player/changeName", "times": 1, "status": 500}]})");
  Tap("change");
  driver->WaitFor("We couldn't change your name");
  EXPECT_TRUE(Get("change").Find<Button>()->IsInteractable());  // to retry
  Tap("change");
  driver->WaitFor("Name changed");
  driver->Wait(1);
  // The space typed at the end has been removed from the name that is stored and shown.
  EXPECT_EQ(Get<PlayerInfoComponentWithProfileButton>().GetNode().FindInTree<PlayerNameComponent>()->GetText(), "Аня");
}

}  // namespace

}  // namespace client
