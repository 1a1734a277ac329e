#include <SDL2/SDL_mixer.h>

#include "album.h"
#include "app_test.h"
#include "data/player_profile_data.h"
#include "data/tournaments.h"
#include "engine/core/random.h"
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

class ProfilesTest : public AppTest {
 protected:
  ProfilesTest() { Album::SavePhoto(photo); }

  Node& Get(std::string_view id) { return *app->GetStage().Root().FindBelow(id); }
  void Tap(std::string_view id) { visitor->Tap(Get(id)); }

  template <class T>
  T& Get() {
    return *app->GetStage().Find<T>();
  }

  /// Each name is a player of its own.
  void StartAs(const std::string& name) {
    End();
    std::filesystem::path mine = folder / "client";
    if (!player.empty()) {
      std::filesystem::rename(mine, folder / player);
    }
    if (std::filesystem::exists(folder / name)) {
      std::filesystem::rename(folder / name, mine);
    }
    player = name;
    Start([this](Scope& scope) { scope.Singleton<Album>(photo).As<device::UserFiles>(); }).WaitFor("Collections");
  }

  void OpenOwnProfile() {
    Tap("openProfile");
    visitor->WaitFor("games won");
    visitor->WaitForPictures();
  }

  /// The first one becomes the avatar.
  void StartWithPhoto() {
    StartAs("Ann");
    OpenOwnProfile();
    Tap("addPhoto");
    visitor->WaitFor("Which part shall we show?");
    visitor->Wait(0.5);
    Tap("done");
    visitor->WaitFor("Your profile picture is changed");
    visitor->WaitForPictures();
    Get("profile").FindBelow<Scroll>()->JumpTo(1);
  }

  void OpenProfile(std::int64_t id) {
    Get<PlayerInfoComponentWithProfileButton>().Home()->Get<IProfileDialogs>().OpenProfile(id);
    visitor->WaitFor("games won");
    visitor->WaitForPictures();
  }

  /// Into the middle of the screen.
  void DoubleTap() {
    for (auto phase :
         {device::FingerPhase::Down, device::FingerPhase::Up, device::FingerPhase::Down, device::FingerPhase::Up}) {
      app->OnFinger(phase, 0, 0.5f, 0.5f);
      app->Step(0.02);
    }
  }

  std::size_t CountTiles() { return app->GetStage().FindAll<PhotoTileComponent>().size(); }

  void ChooseInViewer(std::string_view id) {
    Node& viewer = Get<PhotoViewScreen>();
    visitor->Tap(*viewer.FindBelow("openMenu"));
    visitor->Wait(0.5);
    visitor->Tap(*viewer.FindBelow(id));
    visitor->Wait(0.1);
  }

  std::string photo = folder / "photo.png";
  std::string player;
};

TEST_F(ProfilesTest, WhoIsShownStaysUntilSomethingNewerComes) {
  StartAs("Ann");
  OpenOwnProfile();
  Change(R"({"faults":[{"path":"/api/v1/player/profile","status":500}]})");
  Control("vip", R"({"playerId":100001,"seconds":100000})");  // who may have more photos
  for (int i = 0; i < 5; ++i) {
    visitor->WaitForPictures();
  }
  EXPECT_TRUE(visitor->Sees("0/5"));
  visitor->SavePicture("pictures/profile-not-loaded-anew.png");
  Change(R"({"faults":[]})");
  visitor->WaitFor("0/10");
}

TEST_F(ProfilesTest, AComparisonGoesBeforeItsProfileOrTogetherWithIt) {
  StartAs("Ann");
  OpenProfile(42);
  auto& profile = Get<PublicProfileDialog>();
  const Node& comparison = Get<ProfileComparisonBlock>();
  Tap("compare");
  visitor->Wait(0.5);
  app->OnKey(device::Key::Back, false, false);
  visitor->Wait(0.5);
  EXPECT_EQ(comparison.Get(Property::Opacity), 0);
  EXPECT_FALSE(profile.IsLeaving());
  Tap("compare");
  visitor->Wait(0.5);
  profile.Close();  // as the table does when a game begins
  visitor->Wait(0.2);
  EXPECT_LT(comparison.Get(Property::Opacity), 0.2f);
}

TEST_F(ProfilesTest, APhotoIsLikedByAnotherPlayer) {
  StartAs("Ann");
  OpenOwnProfile();
  visitor->SavePicture("pictures/profile-own.png");
  Tap("addPhoto");  // the first one becomes the avatar
  visitor->WaitFor("Which part shall we show?");
  visitor->Wait(0.5);
  visitor->SavePicture("pictures/profile-crop.png");
  app->OnKey(device::Key::Back, false, false);
  visitor->Wait(0.5);
  EXPECT_FALSE(visitor->Sees("Which part shall we show?"));
  Tap("addPhoto");
  visitor->WaitFor("Which part shall we show?");
  Tap("done");
  visitor->WaitFor("Your profile picture is changed");
  visitor->WaitForPictures();
  Get("profile").FindBelow<Scroll>()->JumpTo(1);
  visitor->Wait(0.1);
  Tap("addPhoto");
  visitor->WaitFor("Your photo is there");
  visitor->WaitForPictures();
  visitor->SavePicture("pictures/profile-photos.png");

  StartAs("Bob");
  OpenProfile(100001);
  visitor->SavePicture("pictures/profile-other.png");
  Tap("compare");
  visitor->WaitForPictures();
  visitor->SavePicture("pictures/profile-compare.png");
  Tap("background");
  visitor->Wait(0.5);
  Get("profile").FindBelow<Scroll>()->JumpTo(1);
  Change(R"({"faults": [{"path": "/pictures/", "status": 404}]})");
  visitor->Tap(*Get<PhotoTileComponent>().GetNode().FindBelow("openPhoto"));
  visitor->WaitFor("We can't show this photo");  // as its owner has just deleted it
  DoubleTap();
  EXPECT_FALSE(Get<PhotoViewScreen>().GetNode().FindBelow("like")->IsShown());
  EXPECT_EQ(Get<PhotoTileComponent>().Photo()->Likes, 0);
  visitor->SavePicture("pictures/photo-missing.png");
  Mix_AllocateChannels(0);  // which forgets what has been played
  Mix_AllocateChannels(1);
  app->OnKey(device::Key::Back, false, false);
  EXPECT_TRUE(Mix_GetChunk(0)) << "as a dialog does";
  visitor->Wait(1);
  Change(R"({"faults": []})");
  visitor->Tap(*Get<PhotoTileComponent>().GetNode().FindBelow("openPhoto"));
  visitor->WaitForPictures();
  visitor->SavePicture("pictures/photo.png");
  DoubleTap();
  visitor->Wait(0.3);
  visitor->SavePicture("pictures/photo-liked.png");
  visitor->WaitForPictures();

  StartAs("Ann");
  OpenOwnProfile();
  EXPECT_EQ(Get<PhotoTileComponent>().Photo()->Likes, 1);
  EXPECT_FALSE(Get<PhotoTileComponent>().Photo()->IsLiked);
}

TEST_F(ProfilesTest, WhoComparesHimselfSeesAllHisGames) {
  StartAs("Ann");
  OpenOwnProfile();
  app->OnKey(device::Key::Back, false, false);
  visitor->Wait(1);
  Control("games", R"({"playerId":100001,"won":777})");
  OpenProfile(7);
  Tap("compare");
  visitor->WaitFor("777");
}

TEST_F(ProfilesTest, WhatTheServiceRefusesIsTakenBackAndNothingElse) {
  StartWithPhoto();
  visitor->Wait(0.1);
  std::string file = *ReadFile(photo);
  std::filesystem::remove(photo);
  std::filesystem::create_directory(photo);  // which can't be read, as a file without the right to do so
  Tap("addPhoto");
  visitor->WaitFor("We can't read this picture");
  std::filesystem::remove(photo);
  visitor->Wait(3);
  WriteFile(photo, "no picture");
  Tap("addPhoto");
  visitor->WaitFor("We can't read this picture");
  WriteFile(photo, file);
  Change(R"({"faults": [{"path": "/api/v1/avatars/addPhoto", "times": 1, "isCut": true}]})");
  Tap("addPhoto");
  visitor->WaitFor("Your photo is there");  // the service has it, though its answer was lost
  visitor->WaitForPictures();
  EXPECT_EQ(CountTiles(), 2);

  visitor->Tap(*Get<PhotoTileComponent>().GetNode().FindBelow("openPhoto"));
  visitor->WaitForPictures();
  Change(R"({"faults": [{"path": "/api/v1/avatars/likes/set", "status": 500, "delay": 0.5}]})");
  SharedPhoto liked = Get<PhotoTileComponent>().Photo();
  DoubleTap();
  EXPECT_EQ(liked->Likes, 1);
  visitor->WaitForPictures();
  EXPECT_EQ(liked->Likes, 0);

  Change(R"({"faults": [{"path": "/api/v1/avatars/likes/set", "times": 1, "status": 500, "delay": 0.5}]})");
  for (bool isLiked : {true, false, true}) {  // as whoever closes the photo and opens it again can say at once
    core::Start(Get<PhotoViewScreen>().Home()->Get<PhotosService>().SetLiked(liked, isLiked));
  }
  visitor->WaitForPictures();
  EXPECT_EQ(liked->Likes, 1) << "the last tap decides, though the first one has failed";

  for (Point way : {Point{-500, 20}, {15, 20}}) {  // a swipe, and a tap with a finger that slips
    visitor->Press(Get("next"));
    visitor->Drag(way, 0.2);
    visitor->Release();
    visitor->Wait(1);
    EXPECT_TRUE(visitor->Sees("Photo 2/2"));
    app->OnKey(device::Key::Left, true, false);
    visitor->Wait(1);
    EXPECT_TRUE(visitor->Sees("Photo 1/2"));
  }
  visitor->Press(Get("next"));
  visitor->Drag({0, -100}, 0.1);  // which is neither, nor enough to throw the viewer away
  visitor->Release();
  visitor->Wait(1);
  EXPECT_TRUE(visitor->Sees("Photo 1/2"));

  Change(R"({"faults": [{"path": "/api/v1/avatars/deletePhoto", "times": 1, "status": 500, "delay": 2}]})");
  ChooseInViewer("deletePhoto");
  EXPECT_TRUE(visitor->Sees("Photo 1/1"));
  visitor->WaitFor("Photo 1/2");
  visitor->Wait(3);  // until the toast has gone
  visitor->SavePicture("pictures/photo-own.png");
  ChooseInViewer("deletePhoto");
  visitor->WaitFor("The photo is deleted");
  EXPECT_TRUE(visitor->Sees("Photo 1/1"));
  visitor->Wait(3);
  ChooseInViewer("removeAvatar");
  visitor->WaitFor("Your profile picture is gone");
  visitor->Wait(1);
  EXPECT_EQ(CountTiles(), 1);
  EXPECT_FALSE(app->GetStage().Find<PhotoViewScreen>());

  DoubleClick(*Get<PhotoTileComponent>().GetNode().FindBelow("openPhoto"));
  visitor->Wait(1);
  ASSERT_TRUE(app->GetStage().Find<PhotoViewScreen>()) << "a double click opens it, and does nothing else";
  EXPECT_EQ(Get<PhotoTileComponent>().Photo()->Likes, 0);
  visitor->Press(Get<PhotoPointerController>());
  visitor->Drag({10, 300}, 0.4);
  visitor->Wait(0.1);
  visitor->SavePicture("pictures/photo-pulled.png");
  visitor->Drag({0, 400}, 0.4);
  visitor->Release();
  visitor->Wait(1);
  EXPECT_FALSE(app->GetStage().Find<PhotoViewScreen>());
}

TEST_F(ProfilesTest, OneThatDoesNotComeSaysSoEachTime) {
  StartAs("Ann");
  auto& badge = Get<PlayerInfoComponentWithProfileButton>();
  WaitForNews(badge.Home()->Get<SocialSocketActions>());  // after which it shows the player himself again
  Change(R"({"faults": [{"path": "/api/v1/player/profile/100002", "status": 503}]})");
  Node& button = *badge.GetNode().FindBelow("openProfile");
  for (bool hasKeys : {false, false, true}) {
    badge.SetPlayer({.Id = 100002, .Name = "Somebody"});
    if (hasKeys) {
      badge.Home()->Get<Keyboard>().Focus(button.Find<Button>());
      app->OnKey(device::Key::Enter, true, false);
    } else {
      visitor->Tap(button);
    }
    visitor->WaitFor("The service does not answer");
    visitor->Wait(2.5);  // until the toast has gone
    EXPECT_FALSE(visitor->Sees("The service does not answer"));
  }
}

/// The profile is closed while a photo is sent, and a picture fails to come at first.
TEST_F(ProfilesTest, PhotosAreSeenOnceTheyHaveComeThrough) {
  StartWithPhoto();
  visitor->Wait(3);
  Change(R"({"faults": [{"path": "/api/v1/avatars/addPhoto", "way": 4}]})");
  Tap("addPhoto");
  visitor->Wait(1);
  app->OnKey(device::Key::Back, false, false);
  visitor->Wait(0.5);
  Tap("openProfile");
  visitor->WaitFor("games won");
  EXPECT_EQ(CountTiles(), 1);
  visitor->WaitFor("Your photo is there");
  EXPECT_TRUE(visitor->WaitUntil([this] { return CountTiles() == 2; }));

  Get("profile").FindBelow<Scroll>()->JumpTo(1);
  visitor->WaitForPictures();
  Change(R"({"faults": [{"path": "/pictures/", "status": 503}]})");
  visitor->Tap(*Get<PhotoTileComponent>().GetNode().FindBelow("openPhoto"));
  visitor->Wait(2);
  EXPECT_FALSE(visitor->Sees("We can't show this photo"));
  Change(R"({"faults": []})");
  EXPECT_TRUE(visitor->WaitUntil([this] { return Get<PhotoViewItem>().Image().GetPicture() != nullptr; }));
}

TEST_F(ProfilesTest, ANewFaceStaysThoughThePhotoOfTheLastOneGoesLate) {
  StartWithPhoto();
  visitor->Tap(*Get<PhotoTileComponent>().GetNode().FindBelow("openPhoto"));
  visitor->Wait(3);
  Change(R"({"faults": [{"path": "/api/v1/avatars/deletePhoto", "delay": 5.5},)"
         R"({"path": "/api/v1/avatars/changeAvatar", "way": 1.5}]})");
  ChooseInViewer("deletePhoto");
  app->OnKey(device::Key::Back, false, false);
  visitor->Wait(0.5);
  Tap("addPhoto");
  visitor->WaitFor("Which part shall we show?");
  Tap("done");
  visitor->Wait(0.5);
  app->OnKey(device::Key::Back, false, false);
  visitor->WaitFor("Your profile picture is changed");  // though the profile is closed
  visitor->WaitFor("The photo is deleted");
  const Node& lobby = Get<PlayerInfoComponentWithProfileButton>();
  EXPECT_FALSE(lobby.Home()->Get<PlayerProfileService>().PlayerProfile().Avatar.empty());
}

TEST_F(ProfilesTest, AnOpenPhotoStaysWhenANewOneBecomesTheAvatar) {
  StartWithPhoto();
  Get("profile").FindBelow<Scroll>()->JumpTo(0);
  visitor->Wait(3);
  Change(R"({"faults": [{"path": "/api/v1/avatars/changeAvatar", "way": 5},)"
         R"({"path": "/pictures/{}/l", "times": 2, "status": 404}]})");
  Tap("openMenu");
  visitor->Wait(0.5);
  Tap("changeAvatar");
  visitor->WaitFor("Which part shall we show?");
  Tap("done");
  visitor->Wait(0.5);
  Get("profile").FindBelow<Scroll>()->JumpTo(1);
  auto open = [this] {
    visitor->Wait(0.5);
    visitor->Tap(*Get<PhotoTileComponent>().GetNode().FindBelow("openPhoto"));
    visitor->Wait(0.5);
  };
  open();
  visitor->Tap(*Get<PhotoViewScreen>().GetNode().FindBelow("close"));  // though the new one is still on its way
  open();
  EXPECT_TRUE(visitor->Sees("We can't show this photo"));
  visitor->WaitFor("Your profile picture is changed");
  visitor->WaitFor("Photo 2/2");
  EXPECT_FALSE(Get("avatarLabel").IsShown());
  DoubleTap();
  visitor->WaitForPictures();
  int likes = 0;
  for (const PhotoTileComponent* tile : app->GetStage().FindAll<PhotoTileComponent>()) {
    likes += tile->Photo()->Likes;
  }
  EXPECT_EQ(likes, 1);
}

/// The service is slow, and one like of the same photo has to wait for the other.
TEST_F(ProfilesTest, WhoLikesAPhotoCanLikeTheNextAtOnce) {
  StartWithPhoto();
  visitor->Wait(0.1);
  Tap("addPhoto");
  visitor->WaitFor("Your photo is there");
  visitor->Tap(*Get<PhotoTileComponent>().GetNode().FindBelow("openPhoto"));
  visitor->WaitForPictures();
  Change(R"({"faults": [{"path": "/api/v1/avatars/likes/set", "delay": 0.7}]})");
  DoubleTap();
  Tap("next");
  visitor->Wait(0.5);
  DoubleTap();
  visitor->WaitForPictures();
  for (const PhotoTileComponent* tile : app->GetStage().FindAll<PhotoTileComponent>()) {
    EXPECT_EQ(tile->Photo()->Likes, 1);
  }
}

TEST_F(ProfilesTest, WhoHasNoRoomForAPhotoLearnsThatFirst) {
  StartWithPhoto();
  for (std::size_t count = 2; count <= 5; ++count) {
    visitor->Wait(0.1);
    Tap("addPhoto");
    for (int i = 0; i < 100 && CountTiles() < count; ++i) {
      visitor->Wait(0.05);
    }
    visitor->WaitForPictures();
  }
  Get("profile").FindBelow<Scroll>()->JumpTo(1);
  visitor->Wait(0.1);
  DoubleClick(*app->GetStage().FindAll<PhotoTileComponent>().at(2)->GetNode().FindBelow("openPhoto"), {}, {15, 20});
  visitor->Wait(1);
  EXPECT_TRUE(visitor->Sees("Photo 3/5")) << "which was tapped, and not the one beside it";
  app->OnKey(device::Key::Back, false, false);
  visitor->Wait(1);
  Get("profile").FindBelow<Scroll>()->JumpTo(0);
  visitor->Wait(3);
  Tap("openMenu");
  visitor->Wait(0.5);
  Tap("changeAvatar");
  visitor->WaitFor("All places for photos are taken");
  visitor->SavePicture("pictures/profile-full.png");
  EXPECT_FALSE(visitor->Sees("Which part shall we show?"));
}

/// As cameras make them.
TEST_F(ProfilesTest, ALargePhotoIsShownFromNear) {
  constexpr int LargeWidth = 4000;
  constexpr int LargeHeight = 3000;
  std::vector<std::uint8_t> pixels(std::size_t{LargeWidth} * LargeHeight * 4, 255);
  Random random(7);
  for (std::size_t i = 0; i < pixels.size(); i += 61) {
    pixels[i] = static_cast<std::uint8_t>(random.Integer(0, 256));  // which keeps the file large
  }
  WriteFile(photo, draw::Picture(LargeWidth, LargeHeight, std::move(pixels)).ToJpeg(95));
  StartAs("Ann");
  OpenOwnProfile();
  Tap("addPhoto");
  visitor->WaitFor("Which part shall we show?");
  Tap("done");
  visitor->WaitFor("Your profile picture is changed");
  visitor->WaitForPictures();
  Get("profile").FindBelow<Scroll>()->JumpTo(1);
  visitor->Tap(*Get<PhotoTileComponent>().GetNode().FindBelow("openPhoto"));
  visitor->WaitForPictures();

  auto touch = [this](device::FingerPhase phase, int finger, float y) {
    app->OnFinger(phase, finger, 0.5f, y);
    app->Step(0.02);
  };
  using enum device::FingerPhase;
  const Node& image = Get<PhotoViewItem>().Image().GetNode();
  touch(Down, 0, 0.45f);
  touch(Down, 1, 0.55f);
  for (float way : {0.02f, 0.03f, 0.05f}) {
    touch(Move, 0, 0.45f - way);
    touch(Move, 1, 0.55f + way);
  }
  visitor->Wait(0.1);
  visitor->SavePicture("pictures/photo-near.png");
  EXPECT_GT(image.Get(Property::ScaleX), 1.3f);
  touch(Up, 0, 0.4f);
  visitor->Wait(0.5);
  EXPECT_EQ(image.Get(Property::ScaleX), 1);
  touch(Move, 1, 0.95f);  // which would throw the photo away
  touch(Up, 1, 0.95f);
  visitor->Wait(0.5);
  EXPECT_EQ(image.Position().y, 0);
  EXPECT_TRUE(app->GetStage().Find<PhotoViewScreen>());
}

TEST_F(ProfilesTest, OneLeadsToTheNext) {
  StartAs("Ann");
  std::int64_t id = 0;
  data::PlayerProfileSchema profile;
  while (profile.Photos.empty() || profile.Photos[0].Likes < 2) {
    auto task = app->GetScope().Get<SocialServerMethods>().GetProfile(++id);
    while (!task.IsDone()) {
      visitor->Wait(0.01);
    }
    profile = *task.Result();
  }
  OpenProfile(id);
  visitor->SavePicture("pictures/profile-made-up.png");
  Get("profile").FindBelow<Scroll>()->JumpTo(1);
  visitor->Tap(*Get<PhotoTileComponent>().GetNode().FindBelow("openPhoto"));
  visitor->WaitForPictures();
  Change(R"({"faults": [{"path": "/api/v1/avatars/likes/photo", "times": 2, "status": 500},)"
         R"({"path": "/api/v1/avatars/deleteAvatar", "way": 9}]})");
  core::Start(Get<PhotoViewScreen>().Home()->Get<AvatarService>().DeleteAvatarAsync());  // which covers own photos
  Tap("openPhotoLikes");
  EXPECT_TRUE(visitor->WaitUntil([this] { return app->GetStage().Find<PhotoLikePlayerTile>() != nullptr; }));
  visitor->WaitForPictures();
  visitor->SavePicture("pictures/photo-likes.png");
  EXPECT_GT(app->GetStage().FindAll<PhotoLikePlayerTile>().size(), 1);
  visitor->Tap(*Get<PhotoLikePlayerTile>().GetNode().FindBelow("openProfile"));
  visitor->WaitForPictures();
  EXPECT_FALSE(app->GetStage().Find<PhotoViewScreen>());
  EXPECT_EQ(app->GetStage().FindAll<ProfileDialogBase>().size(), 1);
  visitor->SavePicture("pictures/profile-next.png");
  Tap("close");
  visitor->Wait(1);

  OpenOwnProfile();
  auto& profilePipe = Get<ProfileDialogBase>().Home()->Get<DataPipe<data::PlayerProfileData>>();
  profilePipe.AcceptData(data::Trophy{.CityId = "rome", .TrophyTier = 1});
  visitor->Tap(*Get("profile").FindBelow("trophies"));
  visitor->WaitFor("Your trophies");
  visitor->Wait(0.5);
  visitor->SavePicture("pictures/profile-trophies.png");
  app->OnKey(device::Key::Back, false, false);
  visitor->Wait(0.5);
  EXPECT_FALSE(visitor->Sees("Your trophies"));
  Tap("openMenu");
  visitor->Wait(0.5);
  visitor->SavePicture("pictures/profile-menu.png");
  Tap("openCollection");
  visitor->Wait(1);
  EXPECT_TRUE(visitor->Sees("Emoji"));
  EXPECT_FALSE(app->GetStage().Find<ProfileDialogBase>());
}

/// One rule is no expression, one would take others for ever, and one names its letters as browsers do.
TEST_F(ProfilesTest, ANameIsCheckedByWhateverRulesThereAre) {
  Change(
      R"({"faults": [{"path": "/api/v1/clientConfigs/profile", "status": 200, "body": "{\"playerNameValidations\": [)"
      R"({\"regex\": \"(\", \"errorKey\": \"no_expression\"},)"
      R"({\"regex\": \"^(A+)+$\", \"errorKey\": \"validation_name_contains_blacklisted_word\", \"negation\": true},)"
      R"({\"regex\": \"^[A-Za-z0-9\\\\u0410-\\\\u044F]*$\", \"errorKey\": \"validation_name_wrong_characters\"}]}"}]})");
  StartAs("Ann");
  OpenOwnProfile();
  Tap("changeName");
  visitor->Wait(0.5);
  auto& field = Get<QuarnMobileInput>();
  auto type = [&](const std::string& name) {
    field.Select();
    field.SelectAll();
    app->OnText(name);
    visitor->Wait(0.1);
    return Get("change").Find<Button>()->IsInteractable();
  };
  EXPECT_FALSE(type("Player100001"));  // as before
  float place = Get("change").ToStage()({}).y;
  EXPECT_FALSE(type("Ann <3"));
  EXPECT_TRUE(visitor->Sees("Only letters"));
  EXPECT_EQ(Get("change").ToStage()({}).y, place);
  visitor->SavePicture("pictures/profile-name.png");
  EXPECT_FALSE(type("AAAAAAAAAAAAAAAA"));
  EXPECT_TRUE(type("AAAAAAAAAAAAAAAb"));
  EXPECT_TRUE(type("Аня"));
  EXPECT_FALSE(visitor->Sees("Only letters"));
  Change(R"({"faults": [{"path": "/api/v1/player/changeName", "times": 1, "status": 400,)"
         R"( "body": "{\"key\": \"validation_name_contains_blacklisted_word\"}"}]})");
  Tap("change");
  visitor->WaitFor("This name is not allowed");
  EXPECT_FALSE(Get("change").Find<Button>()->IsInteractable());
  EXPECT_FALSE(visitor->Sees("went wrong"));
  visitor->SavePicture("pictures/profile-name-refused.png");
  type("Ан");
  EXPECT_TRUE(type("Аня ")) << "as keyboards add a blank";
  std::uint16_t port = server->Port();
  server.reset();
  Tap("change");
  visitor->WaitFor("We could not change the name");
  EXPECT_FALSE(visitor->Sees("NoConnection"));
  EXPECT_TRUE(Get("change").Find<Button>()->IsInteractable());
  server.emplace(MakeRoutes(), identity, port);
  visitor->Wait(5);
  Change(R"({"faults": [{"path": "/api/v1/player/changeName", "times": 1, "status": 500}]})");
  Tap("change");
  visitor->WaitFor("We could not change the name");
  EXPECT_TRUE(Get("change").Find<Button>()->IsInteractable());  // to try again
  Tap("change");
  visitor->WaitFor("The name is changed");
  visitor->Wait(1);
  EXPECT_EQ(Get<PlayerInfoComponentWithProfileButton>().GetNode().FindBelow<PlayerNameComponent>()->GetText(), "Аня");
}

}  // namespace

}  // namespace client
