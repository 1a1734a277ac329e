#include <numeric>

#include "app_test.h"
#include "engine/draw/screen.h"
#include "lobby/lobby_screen.h"
#include "net/hubs/social_socket_actions.h"
#include "net/rest/methods/player_server_methods.h"
#include "players/badge/avatar_component.h"
#include "players/collections/collections_service.h"
#include "players/collections/collections_with_groups.h"
#include "players/collections/recent_collections_queue.h"
#include "ui/widgets/currency_widgets.h"
#include "ui/widgets/lottie_player_quarn.h"

namespace client {

namespace {

class CollectionsAppTest : public AppTest {
 protected:
  void ChooseHat(const char* button) {
    visitor->WaitFor("Sun hat");
    visitor->Tap(*visitor->Find("Sun hat").FindAbove<Toggle>());
    visitor->WaitFor(button);
    visitor->Tap(visitor->Find(button));
  }
};

TEST_F(CollectionsAppTest, AHatIsBoughtAndWorn) {
  Start().WaitFor("Collections");
  visitor->Tap(visitor->Find("Collections"));
  visitor->WaitFor("Faces");
  visitor->WaitForPictures();
  visitor->SavePicture("pictures/collections-smiles.png");
  visitor->Tap(visitor->Find("Hats"));
  visitor->WaitFor("Sun hat");
  visitor->WaitForPictures();
  Node& price = *visitor->Find("Sun hat").FindAbove<Toggle>()->GetNode().FindBelow("buy");
  Node& balance = app->GetStage().Root().FindBelow<PlayerTicketsWidget>()->GetNode();
  DoubleClick(price);  // which is grey, and so only lights up
  visitor->Wait(1);
  visitor->SavePicture("pictures/collections-hats.png");
  EXPECT_EQ(balance.Find<Text>()->GetText(), "10");
  visitor->Tap(price);
  visitor->Wait(1);
  visitor->WaitForPictures();
  visitor->SavePicture("pictures/collections-worn.png");
  EXPECT_EQ(visitor->Find("Sun hat").FindAbove<Toggle>()->GetNode().FindBelow("buy")->IsActive(), false);
  EXPECT_EQ(balance.Find<Text>()->GetText(), "5");
  visitor->Tap(visitor->Find("Phrases"));
  visitor->WaitFor("Hurry up!");
  visitor->SavePicture("pictures/collections-phrases.png");
  Toggle& phrase = *visitor->Find("Hurry up!").FindAbove<Toggle>();
  const Node& itsPrice = *phrase.GetNode().FindBelow("buy");
  visitor->Tap(itsPrice);
  visitor->Tap(itsPrice);
  EXPECT_TRUE(visitor->WaitUntil([&] { return !itsPrice.IsActive(); }));
  visitor->Tap(phrase);
  EXPECT_FALSE(phrase.IsOn()) << "as one can do nothing with it here";
  Start().WaitFor("Collections");
  EXPECT_EQ(app->GetStage().Root().FindBelow<AvatarComponent>()->HatId(), "hat-sun_hat");
}

/// Soon after each start and each break all is loaded anew, which then knows what has been bought.
TEST_F(CollectionsAppTest, WhoBuysStaysWhereHeIsWhenAllIsLoadedAnew) {
  Start().WaitFor("Collections");
  auto& social = app->GetStage().Root().FindBelow<LobbyScreen>()->Home()->Get<SocialSocketActions>();
  WaitForNews(social);
  visitor->Tap(visitor->Find("Collections"));
  visitor->WaitFor("Faces");
  const Node& groups = *app->GetStage().Root().FindBelow<CollectionsWithGroups>()->GetNode().FindBelow("groups");
  visitor->Tap(*groups.Children().at(1));
  visitor->WaitFor("Cat");
  const Node& price = *visitor->Find("Cat").FindAbove<Toggle>()->GetNode().FindBelow("buy");
  visitor->Tap(price);
  visitor->Tap(price);
  EXPECT_TRUE(visitor->WaitUntil([&] { return !price.IsActive(); }));
  Change(R"({"faults":[{"path":"/api/v1/collections/purchase","way":1}]})");
  const Node& next = *visitor->Find("Dog").FindAbove<Toggle>()->GetNode().FindBelow("buy");
  visitor->Tap(next);
  visitor->Tap(next);
  social.NewsMissed.Raise();
  visitor->Wait(2);
  visitor->WaitForPictures();
  EXPECT_TRUE(visitor->Sees("Cat"));
  EXPECT_TRUE(visitor->WaitUntil([&] { return !next.IsActive(); })) << "as it is paid by now";
}

/// It is not gone while its film comes, nor does it jump when that begins.
TEST_F(CollectionsAppTest, ASmileMovesFromWhereItStood) {
  constexpr int MostChange = 8;  // from one frame to the next, of 255
  Start().WaitFor("Collections");
  visitor->Tap(visitor->Find("Collections"));
  visitor->WaitFor("Happy");
  visitor->WaitForPictures();
  Toggle& card = *visitor->Find("Happy").FindAbove<Toggle>();
  const Node& smile = *card.GetNode().FindBelow("smile");
  float scale = static_cast<float>(width) / app->GetStage().Root().Size().x;
  Point corner = smile.ToStage()({}) * scale;
  int size = static_cast<int>(smile.Size().x * scale);
  auto look = [&] {
    return draw::Read(app->GetScreen()).Part(static_cast<int>(corner.x), static_cast<int>(corner.y), size, size);
  };
  Sprite before = look();
  card.Set(true);
  for (int frame = 0; frame < 120; ++frame) {
    visitor->Wait(1 / 60.0);
    Sprite now = look();
    int change = std::transform_reduce(now->Pixels().begin(), now->Pixels().end(), before->Pixels().begin(), 0,
                                       std::plus(), [](int one, int other) { return std::abs(one - other); });
    EXPECT_LT(change / static_cast<int>(now->Pixels().size()), MostChange) << "after " << frame << " frames";
    before = now;
  }
  EXPECT_TRUE(card.GetNode().FindBelow<LottiePlayerQuarn>()->IsPlaying());
}

TEST_F(CollectionsAppTest, AVipWearsAllForNothingAndCanTakeItOffAfterwards) {
  Start().WaitFor("·");
  Control("vip", R"({"playerId":100001,"seconds":4000})");
  visitor->Wait(2);
  visitor->Tap(visitor->Find("Collections"));
  visitor->WaitFor("Faces");
  visitor->Tap(visitor->Find("Hats"));
  visitor->WaitFor("Cap");
  Node& price = *visitor->Find("Cap").FindAbove<Toggle>()->GetNode().FindBelow("buy");
  visitor->Tap(price);
  visitor->WaitFor("Put on");
  visitor->Tap(price);  // to keep it
  EXPECT_TRUE(visitor->WaitUntil([&] { return !price.IsActive(); }));
  ChooseHat("Put on");
  auto& face = *app->GetStage().Root().FindBelow<AvatarComponent>();
  EXPECT_TRUE(visitor->WaitUntil([&] { return face.HatId() == "hat-sun_hat"; }));
  Control("vip", R"({"playerId":100001,"seconds":-4000})");
  visitor->Wait(2);
  ChooseHat("Take off");
  EXPECT_TRUE(visitor->WaitUntil([&] { return face.HatId().empty(); }));
}

/// It happens before the client is connected, and an answer of before is still on its way when it asks what it missed.
TEST_F(CollectionsAppTest, WhoBecomesAVipWhileTheyLoadMayWearAll) {
  callTimeout = 30;
  Change(R"({"faults":[{"path":"/api/v1/collections","delay":20,"times":1},{"path":"/social","status":503}]})");
  Start().WaitFor("·");
  Control("vip", R"({"playerId":100001,"seconds":4000})");
  Change(R"({"faults":[]})");
  visitor->Wait(25);
  visitor->Tap(visitor->Find("Collections"));
  visitor->WaitFor("Faces");
  visitor->Tap(visitor->Find("Hats"));
  ChooseHat("Put on");
}

TEST_F(CollectionsAppTest, AVipWearsAllAtOnceAlsoIfSettingsCannotBeHad) {
  Start().WaitFor("·");
  auto& home = *app->GetStage().Root().FindBelow<LobbyScreen>()->Home();
  WaitForNews(home.Get<SocialSocketActions>());
  Change(R"({"faults":[{"path":"/api/v1/player/clientSettingsBatch","status":500}]})");
  Control("vip", R"({"playerId":100001,"seconds":4000})");
  visitor->Wait(3);
  EXPECT_TRUE(home.Get<CollectionsService>().Collections().Decor.TryGet("hat-crown")->IsUnlocked);
}

TEST_F(CollectionsAppTest, LastSmilesOfAnotherDeviceComeWithNewCollections) {
  Start().WaitFor("·");
  auto& home = *app->GetStage().Root().FindBelow<LobbyScreen>()->Home();
  WaitForNews(home.Get<SocialSocketActions>());
  const auto& smiles = home.Get<RecentCollectionsQueue>().Smiles();
  const std::string id = smiles.front()->Id;
  core::Start(home.Get<PlayerServerMethods>().UpdateClientSettings("unity_collections",
                                                                   R"({"recentSmiles":[")" + id + R"("]})"));
  visitor->WaitForPictures();
  Control("vip", R"({"playerId":100001,"seconds":4000})");
  EXPECT_TRUE(visitor->WaitUntil([&] { return smiles.back()->Id == id; }));
}

/// Hats are tried on in a hurry, and the client ends before the server has heard of the last one.
TEST_F(CollectionsAppTest, TheLastHatIsWornAtTheNextStart) {
  Start().WaitFor("·");
  Control("vip", R"({"playerId":100001,"seconds":4000})");  // whose all hats are
  Change(R"({"faults":[{"path":"/api/v1/collections/setHat","delay":4}]})");
  auto& collections = app->GetStage().Root().FindBelow<LobbyScreen>()->Home()->Get<CollectionsService>();
  for (const char* hat : {"hat-crown", "hat-star", "hat-crown", "hat-star"}) {
    core::Start(collections.SetHat(hat));
    visitor->Wait(0.1);
  }
  End();
  Change(R"({"faults":[]})");
  Start().WaitFor("·");
  EXPECT_TRUE(visitor->WaitUntil(
      [this] { return app->GetStage().Root().FindBelow<AvatarComponent>()->HatId() == "hat-star"; }));
}

/// The answer to the purchase comes to nobody.
TEST_F(CollectionsAppTest, AHatThatWasBoughtAsTheClientEndedIsWorn) {
  Start().WaitFor("Collections");
  auto& collections = app->GetStage().Root().FindBelow<LobbyScreen>()->Home()->Get<CollectionsService>();
  EXPECT_TRUE(visitor->WaitUntil([&] { return collections.AreCollectionsFetched(); }));
  Change(R"({"faults":[{"path":"/api/v1/collections/purchase","delay":4}]})");
  core::Start(collections.Buy(data::CollectionItemType::Hat, "hat-sun_hat"));
  visitor->Wait(1);
  End();
  Change(R"({"faults":[]})");
  Start().WaitFor("·");
  EXPECT_TRUE(visitor->WaitUntil(
      [this] { return app->GetStage().Root().FindBelow<AvatarComponent>()->HatId() == "hat-sun_hat"; }));
}

}  // namespace

}  // namespace client
