/*
 * Checks photos, avatars, likes, hats and profiles through the HTTP interface of a running
 * service. The helpers make a test picture, upload it as a form, then download and decode what the
 * service made of it, so that tests can compare sizes and colors. SignIn decides whose requests
 * follow: without a name it returns to the first player, with one it switches to another. The
 * order of sign-ins and requests therefore matters. The last test needs no service and encodes a
 * picture directly.
 */
#include "data/analytics.h"
#include "data/player_profile.h"
#include "engine/core/file.h"
#include "service/pictures.h"
#include "service_test.h"
#include "util/result_keys.h"

namespace service {

namespace {

// Adds helpers for pictures and profiles to the running service of the base class, which also
// provides the folder and the address.
class ProfilesServiceTest : public ServiceTest {
 protected:
  /// Creates a photo that is red on the left and blue on the right, with green added in the lower half.
  std::string MakePhoto(int width, int height) {
    std::vector<std::uint8_t> pixels;
    // Counts pixels row by row, so i % width is the column and i / width the row. In a photo of
    // 400 x 600, pixel 120000 is column 0 of row 300, the first low row. It gets red and green,
    // which is yellow.
    for (int i = 0; i < width * height; ++i) {
      bool isLeft = i % width < width / 2;
      bool isLow = i / width >= height / 2;
      pixels.insert(pixels.end(), {std::uint8_t(isLeft ? 255 : 0), std::uint8_t(isLow ? 255 : 0),
                                   std::uint8_t(isLeft ? 0 : 255), 255});
    }
    // Each call overwrites this file, which does not matter because the bytes are returned as a
    // string.
    draw::Picture(width, height, pixels).Save(folder / "photo.png");
    return *core::ReadFile(folder / "photo.png");
  }

  net::HttpResponse Upload(const std::string& call, const std::vector<net::FormPart>& form) {
    return Await(Send("POST /api/v1/avatars/" + call, net::MakeForm(form)));
  }

  // Takes a full URL and cuts off the address, because Fetch gets a path.
  std::shared_ptr<const draw::Picture> Download(const std::string& picture) {
    std::string bytes = Fetch("GET " + picture.substr(address.size())).body;
    return draw::Picture::Decode(std::as_bytes(std::span(bytes)));
  }

  // The answer depends on who is signed in, which matters for IsLiked.
  data::PlayerProfileSchema GetProfile(std::int64_t id) {
    return Get<data::PlayerProfileSchema>("GET /api/v1/player/profile/" + std::to_string(id) +
                                          "?scope=" + data::PlayerScopedProfileQuery().ToText());
  }
};

TEST_F(ProfilesServiceTest, ShowPhotosAndAvatars) {
  std::int64_t id = SignIn().PlayerId;
  std::string photo = MakePhoto(400, 600);
  // The bytes are PNG despite the file name, so the upload must not depend on the extension.
  auto added = Read<data::UploadImageResponse>(Upload("addPhoto", {{"photo", photo, "photo.jpeg"}}));
  EXPECT_EQ(Download(added.BaseUrl + "/s.webp")->Height(), 128);

  // With x at 0.5, the crop starts at the middle column, where the photo turns blue. The y that is
  // not a number must not make the upload fail.
  std::string avatar = Read<data::AvatarUpdateResult>(Upload("changeAvatar", {{"avatar", photo, "avatar.png"},
                                                                              {"cropData.x", "0.5"},
                                                                              {"cropData.y", "nan"},
                                                                              {"cropData.size", "0.5"}}))
                           .AvatarBaseUrl;
  auto picture = Download(avatar + "/l.webp");
  EXPECT_EQ(picture->Width(), 200);
  EXPECT_EQ(picture->Height(), 200);
  EXPECT_LT(picture->Pixels()[0], 50);  // red is cut off
  EXPECT_EQ(Get<data::CurrentPlayer>("GET /api/v1/auth/player").Avatar, avatar);

  data::PlayerProfileSchema profile = GetProfile(id);
  // Changing the avatar has stored its photo as well. That one comes first, before the photo added
  // earlier.
  ASSERT_EQ(profile.Photos.size(), 2);
  EXPECT_EQ(profile.AvatarPhotoId, profile.Photos[0].Id);
  EXPECT_EQ(profile.Photos[1].PhotoUrl, added.BaseUrl);
  // Completes a JSON object that begins with the photo's id. The crop starts at column 0 and at
  // 0.6 of the height, which is row 360 of 600, so its first pixel has both red and green.
  const std::string cropData = R"(,"cropData":{"x":0,"y":0.6,"size":0.5}})";
  avatar = Get<data::AvatarUpdateResult>("POST /api/v1/avatars/selectAvatar",
                                         R"({"photoId":)" + std::to_string(added.PhotoId) + cropData)
               .AvatarBaseUrl;
  picture = Download(avatar + "/m.webp");
  EXPECT_GT(picture->Pixels()[0], 200);
  EXPECT_GT(picture->Pixels()[1], 200);
  EXPECT_EQ(FetchText("POST /api/v1/avatars/deleteAvatar"), "200 ");
  EXPECT_EQ(GetProfile(id).AvatarUrl, "");
  // The pictures of the avatar go with it, but the photo it was cut from stays and is liked below.
  EXPECT_EQ(Fetch("GET " + avatar.substr(address.size()) + "/m.webp").status, 404);

  // Another player can like the photo once but not twice, and cannot delete it.
  SignIn("Bob's phone");
  const std::string photoQuery = "?photoId=" + std::to_string(added.PhotoId);
  const std::string like = "/api/v1/avatars/likes/set?avatarId=" + std::to_string(added.PhotoId);
  EXPECT_EQ(FetchText("POST " + like), "200 ");
  EXPECT_EQ(Fetch("POST " + like).status, 400);
  EXPECT_EQ(Fetch("POST /api/v1/avatars/deletePhoto" + photoQuery).status, 400);
  EXPECT_EQ(GetProfile(id).Photos[1].Likes, 1);
  EXPECT_TRUE(GetProfile(id).Photos[1].IsLiked);
  // An empty timestamp asks for the likes from the start. The time of the last like received asks
  // for those after it, and here there are none.
  auto likes =
      Get<data::PhotoLikesResponse>("GET /api/v1/avatars/likes/photo" + photoQuery + "&count=30&lastLikeTimestamp=");
  ASSERT_EQ(likes.Likes.size(), 1);
  EXPECT_TRUE(
      Get<data::PhotoLikesResponse>("GET /api/v1/avatars/likes/photo" + photoQuery +
                                    "&count=30&lastLikeTimestamp=" + std::to_string(likes.Likes[0].LikeTimestamp))
          .Likes.empty());
  auto previews =
      Get<data::PhotosLikesPreviewResponse>("GET /api/v1/avatars/likes/preview?playerId=" + std::to_string(id))
          .Previews;
  EXPECT_EQ(std::ranges::find(previews, added.PhotoId, &data::PhotoLikesPreview::PhotoId)->LikedPlayers.size(), 1);

  SignIn();
  // Makes the photo the avatar again, so that deleting the photo has an avatar to take along.
  Get<data::AvatarUpdateResult>("POST /api/v1/avatars/selectAvatar",
                                R"({"photoId":)" + std::to_string(added.PhotoId) + cropData);
  EXPECT_EQ(FetchText("POST /api/v1/avatars/deletePhoto" + photoQuery), "200 ");
  EXPECT_NE(FetchText("POST " + like).find(client::ResultKeys::AvatarDoesNotExist), std::string::npos);
  EXPECT_EQ(GetProfile(id).AvatarUrl, "");  // otherwise the player could no longer remove the avatar

  // This is a copy, because the URL is still needed when the account is gone.
  const data::ProfilePhoto last = GetProfile(id).Photos.at(0);
  avatar = Get<data::AvatarUpdateResult>("POST /api/v1/avatars/selectAvatar",
                                         R"({"photoId":)" + std::to_string(last.Id) + cropData)
               .AvatarBaseUrl;
  auto check = [&](int status) {
    for (const std::string& url : {last.PhotoUrl, avatar}) {
      EXPECT_EQ(Fetch("GET " + url.substr(address.size()) + "/m.webp").status, status);
    }
  };
  check(200);
  EXPECT_EQ(FetchText("POST /api/v1/auth/deleteAccount"), "200 ");
  // The pictures must be gone after the clock has moved and someone else has signed in. Nothing is
  // checked between the deletion and this point.
  ConfigureService(R"({"clockShift":2600000})");
  SignIn("Bob's phone");
  check(404);
}

TEST_F(ProfilesServiceTest, ShowTheHatOfAVipUntilTheStatusEnds) {
  std::int64_t id = SignIn().PlayerId;
  // The seconds are text because they are pasted into the JSON. A negative number takes time back,
  // so -60 ends the status without waiting.
  auto extendVip = [&](const std::string& seconds) {
    FetchText("POST /control/vip", R"({"playerId":)" + std::to_string(id) + R"(,"seconds":)" + seconds + "}");
  };
  extendVip("60");
  FetchText("POST /api/v1/collections/setHat?hatId=hat-crown");
  EXPECT_TRUE(GetProfile(id).IsVip);
  EXPECT_EQ(GetProfile(id).HatId, "hat-crown");
  extendVip("-60");
  EXPECT_FALSE(GetProfile(id).IsVip);
  EXPECT_EQ(GetProfile(id).HatId, "");
}

TEST_F(ProfilesServiceTest, RejectInvalidPhotos) {
  SignIn();
  // The last entry is no picture either, so its size has to be checked before its format. The one
  // before it is 500 pixels high, but a width of 50 is too small.
  const std::pair<std::string, std::string> cases[] = {
      {"GIF89a", "avatar_wrong_file_format"},
      {"", "avatar_wrong_file_format"},
      {MakePhoto(50, 500), "avatar_image_size_too_small"},
      {std::string(data::MaxPhotoBytesSize + 1, 'x'), "avatar_file_size_too_big"},
  };
  for (const auto& [bytes, key] : cases) {
    EXPECT_EQ(Upload("addPhoto", {{"photo", bytes, "photo.jpeg"}}).body, R"({"key":")" + key + R"(","message":""})");
  }
  EXPECT_EQ(Fetch("POST /api/v1/avatars/addPhoto", "photo").status, 400);
  std::string photo = MakePhoto(100, 100);
  // Five photos are the limit, and the rejected uploads above do not count toward it.
  for (int i = 0; i < 5; ++i) {
    EXPECT_EQ(Upload("addPhoto", {{"photo", photo, "photo.jpeg"}}).status, 200);
  }
  EXPECT_EQ(Upload("addPhoto", {{"photo", photo, "photo.jpeg"}}).status, 400);
}

TEST_F(ProfilesServiceTest, OfBotsAreComplete) {
  SignIn();
  data::PlayerProfileSchema profile = GetProfile(7);
  EXPECT_FALSE(profile.Name.empty());
  EXPECT_GT(profile.Stats->GamesTotal, 0);
  EXPECT_EQ(profile.FriendStatus, data::FriendStatus::NotFriend);
  EXPECT_TRUE(Download(profile.AvatarUrl + "/m.webp"));
  EXPECT_EQ(Fetch("GET /api/v1/player/profile/999999?scope=name,").status, 400);
  // The scope asks for the stats alone, so the name stays empty.
  EXPECT_EQ(Get<data::PlayerProfileSchema>("GET /api/v1/player/profile/?scope=stats,").Name, "");

  // An event without a type is reported as an error, but the other one in the batch is still
  // accepted.
  auto result = Get<data::UserEventsResult>("POST /analytics/batchEvents",
                                            R"({"events":[{"type":"Start","timestampMilliseconds":5},{"type":""}]})");
  EXPECT_EQ(result.AcceptedEventsCount, 1);
  EXPECT_EQ(result.Errors.size(), 1);
}

TEST(Pictures, KeepTheBrightnessOfSoftEdges) {
  // The color is already multiplied by alpha, so this is white with an opacity of 100 / 255.
  // Multiplying once more would darken it to about 39, and leaving it undone after decoding would
  // give 255.
  const draw::Picture translucentWhite(1, 1, {100, 100, 100, 100});
  std::string file = EncodeWebP(translucentWhite, {0, 0, 1, 1}, /*maxSide=*/1);
  EXPECT_NEAR(draw::Picture::Decode(std::as_bytes(std::span(file)))->Pixels()[0], 100, 3);
}

}  // namespace

}  // namespace service
