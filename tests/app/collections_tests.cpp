/*
 * Drives the running client through its collections screens and checks that items can be bought,
 * worn, unlocked and remembered. A test starts the client, acts on it by taps or by calls to
 * services taken from the lobby's scope, and then reads the stage or the service state.
 * ConfigureService makes chosen requests slow or failing, while Control changes the player's VIP
 * time during the run. Since core::Start doesn't wait for the calls it launches, the waits after
 * them decide which events overlap. Several tests start the client again to see what survives, so
 * references into the stage or scope are looked up anew after a restart.
 */
#include <numeric>

#include "app_test.h"
#include "engine/draw/screen.h"
#include "lobby/lobby_screen.h"
#include "net/hubs/social_socket_actions.h"
#include "net/rest/methods/collections_server_methods.h"
#include "net/rest/methods/player_server_methods.h"
#include "players/badge/avatar_component.h"
#include "players/collections/collections_service.h"
#include "players/collections/collections_with_groups.h"
#include "players/collections/recent_collections_queue.h"
#include "services/texts/localization_service.h"
#include "ui/widgets/currency_widgets.h"
#include "ui/widgets/lottie_player_quarn.h"

namespace client {

namespace {

class CollectionsAppTest : public AppTest {
 protected:
  // Expects the tab with the hats to be open. The label itself isn't the control, so the search
  // climbs from it to the enclosing card. The button text appears only after the card is selected
  // and depends on the hat's state: "Put on" for a hat that may be worn, "Take off" for the one
  // being worn.
  void ChooseHat(const char* button) {
    driver->WaitFor("Sun hat");
    driver->Tap(*driver->Find("Sun hat").FindAncestor<Toggle>());
    driver->WaitFor(button);
    driver->Tap(driver->Find(button));
  }
};

TEST_F(CollectionsAppTest, AHatIsBoughtAndWorn) {
  Start().WaitFor("Collections");
  driver->Tap(driver->Find("Collections"));
  driver->WaitFor("Faces");
  driver->WaitForPictures();
  driver->SaveScreenshot("pictures/collections-smiles.png");
  driver->Tap(driver->Find("Hats"));
  driver->WaitFor("Sun hat");
  driver->WaitForPictures();
  Node& price = *driver->Find("Sun hat").FindAncestor<Toggle>()->GetNode().FindInTree("buy");
  Node& balance = app->GetStage().Root().FindInTree<PlayerTicketsWidget>()->GetNode();
  DoubleClick(price);  // the price is greyed out, so this only selects the card
  driver->Wait(1);
  driver->SaveScreenshot("pictures/collections-hats.png");
  // The double click must not have spent anything. The balance is still 10 here and becomes 5
  // after the single tap below, so exactly one purchase of 5 tickets is made.
  EXPECT_EQ(balance.Find<Text>()->GetText(), "10");
  driver->Tap(price);
  driver->Wait(1);
  driver->WaitForPictures();
  driver->SaveScreenshot("pictures/collections-worn.png");
  EXPECT_EQ(driver->Find("Sun hat").FindAncestor<Toggle>()->GetNode().FindInTree("buy")->IsActive(), false);
  EXPECT_EQ(balance.Find<Text>()->GetText(), "5");
  driver->Tap(driver->Find("Phrases"));
  driver->WaitFor("Hurry up!");
  driver->SaveScreenshot("pictures/collections-phrases.png");
  Toggle& phrase = *driver->Find("Hurry up!").FindAncestor<Toggle>();
  const Node& phrasePrice = *phrase.GetNode().FindInTree("buy");
  // The first tap selects the card and the second buys. Unlike the double click on the hat above,
  // two separate taps do count as a purchase.
  driver->Tap(phrasePrice);
  driver->Tap(phrasePrice);
  EXPECT_TRUE(driver->WaitUntil([&] { return !phrasePrice.IsActive(); }));
  driver->Tap(phrase);
  EXPECT_FALSE(phrase.IsOn()) << "phrases can't be equipped, so a tap must not select one";
  Start().WaitFor("Collections");
  // The test never taps a button to put the hat on, so this shows both that buying a hat equips it
  // and that it is still worn after a new start.
  EXPECT_EQ(app->GetStage().Root().FindInTree<AvatarComponent>()->HatId(), "hat-sun_hat");
}

/// The client reloads the collections soon after each start and reconnect.
TEST_F(CollectionsAppTest, KeepTheScrollPositionWhenReloadedAfterAPurchase) {
  Start().WaitFor("Collections");
  auto& social = app->GetStage().Root().FindInTree<LobbyScreen>()->GetScope()->Get<SocialSocketActions>();
  // The reload that follows the start has to be over first, otherwise it could happen before the
  // scrolling and the test wouldn't control when the list is refreshed.
  WaitForResync(social);
  driver->Tap(driver->Find("Collections"));
  driver->WaitFor("Faces");
  const Node& groups = *app->GetStage().Root().FindInTree<CollectionsWithGroups>()->GetNode().FindInTree("groups");
  // Jumps to the second group, which moves the list away from its initial position. Without this
  // the final visibility check of "Cat" couldn't reveal a list that springs back to the top.
  driver->Tap(*groups.Children().at(1));
  driver->WaitFor("Cat");
  const Node& price = *driver->Find("Cat").FindAncestor<Toggle>()->GetNode().FindInTree("buy");
  driver->Tap(price);
  driver->Tap(price);
  EXPECT_TRUE(driver->WaitUntil([&] { return !price.IsActive(); }));
  ConfigureService(R"({"faults":[{"path":"/api/v1/collections/purchase","way":1}]})");
  const Node& nextPrice = *driver->Find("Dog").FindAncestor<Toggle>()->GetNode().FindInTree("buy");
  driver->Tap(nextPrice);
  driver->Tap(nextPrice);
  // Raised straight after the second purchase is requested, so that the reload and the purchase
  // overlap.
  social.ResyncNeeded.Raise();
  driver->Wait(2);
  driver->WaitForPictures();
  EXPECT_TRUE(driver->IsVisible("Cat"));
  // The price node was looked up before the resync, so this relies on the reload updating the
  // existing card instead of replacing it.
  EXPECT_TRUE(driver->WaitUntil([&] { return !nextPrice.IsActive(); }))
      << "the item has been bought, so its price must disappear";
}

/// The smile must neither disappear while its animation loads nor jump when it starts.
TEST_F(CollectionsAppTest, ASmileStartsMovingWithoutAJump) {
  constexpr int MaxChange = 8;  // change of a colour value between two frames
  Start().WaitFor("Collections");
  driver->Tap(driver->Find("Collections"));
  driver->WaitFor("Happy");
  driver->WaitForPictures();
  Toggle& card = *driver->Find("Happy").FindAncestor<Toggle>();
  const Node& smile = *card.GetNode().FindInTree("smile");
  // Converts stage units to screenshot pixels. With a width of 1080 and a stage 540 units wide the
  // scale is 2, so a smile of 60 units gives a crop of 120 pixels.
  float scale = static_cast<float>(width) / app->GetStage().Root().Size().x;
  Point corner = smile.ToStage()({}) * scale;
  int size = static_cast<int>(smile.Size().x * scale);
  // The crop area is computed once, before the card is selected, so a smile that shifts or changes
  // size shows up as a colour change instead of being followed.
  auto captureSmile = [&] {
    return draw::TakeScreenshot(app->GetScreen())
        .Crop(static_cast<int>(corner.x), static_cast<int>(corner.y), size, size);
  };
  Sprite before = captureSmile();
  card.Set(true);
  // 120 steps of 1/60 second cover two seconds, which has to be enough for the animation to load
  // and start.
  for (int frame = 0; frame < 120; ++frame) {
    driver->Wait(1 / 60.0);
    Sprite now = captureSmile();
    // Sums the absolute differences of corresponding values; both crops have the same size, so the
    // ranges match. The integer division below gives the average: for 1000 values a sum of 7999
    // gives 7 and passes, while 8000 gives 8 and fails.
    int change = std::transform_reduce(now->Pixels().begin(), now->Pixels().end(), before->Pixels().begin(), 0,
                                       std::plus(), [](int one, int other) { return std::abs(one - other); });
    EXPECT_LT(change / static_cast<int>(now->Pixels().size()), MaxChange) << "after " << frame << " frames";
    // Each frame is compared with the one before it, so gradual movement is accepted however far
    // it goes, and only a sudden change fails.
    before = now;
  }
  // Without this check the test would also pass if the animation never started and the picture
  // simply stood still.
  EXPECT_TRUE(card.GetNode().FindInTree<LottiePlayerQuarn>()->IsPlaying());
}

TEST_F(CollectionsAppTest, AVipWearsAnyHatForFree) {
  Start().WaitFor("·");
  // 4000 seconds outlast the test, so VIP ends only when the same amount is subtracted below.
  Control("vip", R"({"playerId":100001,"seconds":4000})");
  driver->Wait(2);
  driver->Tap(driver->Find("Collections"));
  driver->WaitFor("Faces");
  driver->Tap(driver->Find("Hats"));
  driver->WaitFor("Cap");
  Node& price = *driver->Find("Cap").FindAncestor<Toggle>()->GetNode().FindInTree("buy");
  driver->Tap(price);
  driver->WaitFor("Put on");
  driver->Tap(price);  // buys it permanently
  EXPECT_TRUE(driver->WaitUntil([&] { return !price.IsActive(); }));
  ChooseHat("Put on");
  auto& avatar = *app->GetStage().Root().FindInTree<AvatarComponent>();
  EXPECT_TRUE(driver->WaitUntil([&] { return avatar.HatId() == "hat-sun_hat"; }));
  Control("vip", R"({"playerId":100001,"seconds":-4000})");
  // The sun hat was worn without being bought, so it goes with VIP. The cap was bought, but it
  // must not be put on in its place.
  EXPECT_TRUE(driver->WaitUntil([&] { return avatar.HatId().empty(); })) << "the hat came with VIP";
}

TEST_F(CollectionsAppTest, AHatPutOnInTheOtherGameCanBeTakenOff) {
  Start().WaitFor("·");
  Control("vip", R"({"playerId":100001,"seconds":4000})");
  driver->Wait(2);
  auto& lobby = *app->GetStage().Root().FindInTree<LobbyScreen>()->GetScope();
  // Calls the server directly and bypasses CollectionsService, so the client isn't told about the
  // hat and has to learn of it from the reloaded profile.
  core::Start(lobby.Get<CollectionsServerMethods>().SetHat("hat-sun_hat"));
  driver->Wait(1);
  driver->Tap(driver->Find("Player100001"));  // reloads the profile
  driver->Wait(2);
  app->OnKey(device::Key::Back, false, false);
  driver->Wait(1);
  driver->Tap(driver->Find("Collections"));
  driver->WaitFor("Faces");
  driver->Tap(driver->Find("Hats"));
  ChooseHat("Take off");
  driver->Wait(1);
  EXPECT_EQ(app->GetStage().Root().FindInTree<AvatarComponent>()->HatId(), "");
}

/// A VIP has bought a hat that they already wore for free.
TEST_F(CollectionsAppTest, AHatTakenOffInTheOtherGameStaysOff) {
  Start().WaitFor("·");
  Control("vip", R"({"playerId":100001,"seconds":4000})");
  driver->Wait(2);
  auto& lobby = *app->GetStage().Root().FindInTree<LobbyScreen>()->GetScope();
  // Goes through CollectionsService this time, so the client itself knows that the hat is worn
  // before it buys it. The pauses keep wearing, buying and taking off in this order.
  core::Start(lobby.Get<CollectionsService>().SetHat("hat-sun_hat"));
  driver->Wait(1);
  core::Start(lobby.Get<CollectionsService>().Buy(data::CollectionItemType::Hat, "hat-sun_hat"));
  driver->Wait(1);
  core::Start(lobby.Get<CollectionsServerMethods>().SetHat(""));  // as the other game does
  driver->Wait(1);
  Start().WaitFor("·");
  driver->Wait(2);
  // Owning the hat must not be a reason to put it on again at the start: the empty choice stored
  // on the server wins.
  EXPECT_EQ(app->GetStage().Root().FindInTree<AvatarComponent>()->HatId(), "");
}

/// The player becomes VIP before the hub is connected, and an outdated response arrives during the resync.
TEST_F(CollectionsAppTest, UnlockForAPlayerWhoBecomesVipWhileTheyLoad) {
  // Must exceed the 20 second delay below, otherwise the request would time out and the outdated
  // response would never be delivered.
  requestTimeoutSeconds = 30;
  // Only the first collections request is delayed, so later ones can overtake it. The failing hub
  // keeps the client from hearing about VIP at the moment it is granted.
  ConfigureService(
      R"({"faults":[{"path":"/api/v1/collections","delay":20,"times":1},{"path":"/social","status":503}]})");
  Start().WaitFor("·");
  Control("vip", R"({"playerId":100001,"seconds":4000})");
  ConfigureService(R"({"faults":[]})");
  // Lasts beyond the 20 second delay, so the outdated response has arrived by now. If it replaced
  // the newer state, the hat would be locked again and "Put on" wouldn't appear.
  driver->Wait(25);
  driver->Tap(driver->Find("Collections"));
  driver->WaitFor("Faces");
  driver->Tap(driver->Find("Hats"));
  ChooseHat("Put on");
}

TEST_F(CollectionsAppTest, UnlockForVipsEvenIfSettingsFailToLoad) {
  Start().WaitFor("·");
  auto& lobbyScope = *app->GetStage().Root().FindInTree<LobbyScreen>()->GetScope();
  // Lets the loading at the start finish before the fault is set, so that the failure hits only
  // the requests caused by the VIP change.
  WaitForResync(lobbyScope.Get<SocialSocketActions>());
  ConfigureService(R"({"faults":[{"path":"/api/v1/player/clientSettingsBatch","status":500}]})");
  Control("vip", R"({"playerId":100001,"seconds":4000})");
  driver->Wait(3);
  EXPECT_TRUE(lobbyScope.Get<CollectionsService>().Collections().Decor.TryGet("hat-crown")->IsUnlocked);
}

/// The settings contain the recent smiles, for which the collections wait.
TEST_F(CollectionsAppTest, UnlockForAPlayerWhoBecomesVipWhileSettingsLoad) {
  Start().WaitFor("·");
  auto& lobbyScope = *app->GetStage().Root().FindInTree<LobbyScreen>()->GetScope();
  auto& social = lobbyScope.Get<SocialSocketActions>();
  WaitForResync(social);
  ConfigureService(R"({"faults":[{"path":"/api/v1/player/clientSettingsBatch","delay":0.8}]})");
  social.ResyncNeeded.Raise();  // simulates a reconnect
  // Places the VIP change inside the loading: the settings requested at 0 seconds arrive at about
  // 0.8, and VIP is granted at about 0.3.
  driver->Wait(0.3);
  Control("vip", R"({"playerId":100001,"seconds":4000})");
  driver->Wait(3);
  EXPECT_TRUE(lobbyScope.Get<CollectionsService>().Collections().Decor.TryGet("hat-crown")->IsUnlocked);
}

/// New items come with new texts, which may arrive later than the collections.
TEST_F(CollectionsAppTest, ShowNewItemsOnceTheirNamesHaveLoaded) {
  Start().WaitFor("·");
  auto& collections = app->GetStage().Root().FindInTree<LobbyScreen>()->GetScope()->Get<CollectionsService>();
  auto& localization = app->GetScope().Get<LocalizationService>();
  auto isHatKnown = [&] { return collections.Collections().Decor.TryGet("hat-sun_hat") != nullptr; };
  EXPECT_TRUE(driver->WaitUntil(isHatKnown));
  const std::string texts = *ReadFile("assets/terms/terms.csv");
  std::string textsWithoutHat = texts;
  // Spoils only the first letter of the key, giving "-ollection.hat.sun_hat", so the text can't be
  // found under its name while the rest of the file stays the same. The key must occur in the
  // file, since the result of find is used as an index without a check.
  textsWithoutHat[texts.find("collection.hat.sun_hat")] = '-';
  localization.UpdateAndSave(textsWithoutHat, "old");
  EXPECT_TRUE(driver->WaitUntil([&] { return !isHatKnown(); }));
  localization.UpdateAndSave(texts, "new");
  EXPECT_TRUE(driver->WaitUntil(isHatKnown));
}

TEST_F(CollectionsAppTest, LoadRecentSmilesOfOtherDevices) {
  Start().WaitFor("·");
  auto& lobbyScope = *app->GetStage().Root().FindInTree<LobbyScreen>()->GetScope();
  WaitForResync(lobbyScope.Get<SocialSocketActions>());
  // Kept as a reference, because the last check polls the list for changes that arrive later.
  const auto& smiles = lobbyScope.Get<RecentCollectionsQueue>().Smiles();
  // The first smile is stored as the recent one and is expected to move to the back. The list
  // needs at least two smiles, otherwise front and back are the same and the check proves nothing.
  const std::string id = smiles.front()->Id;
  core::Start(lobbyScope.Get<PlayerServerMethods>().UpdateClientSettings("unity_collections",
                                                                         R"({"recentSmiles":[")" + id + R"("]})"));
  driver->WaitForPictures();
  Control("vip", R"({"playerId":100001,"seconds":4000})");
  EXPECT_TRUE(driver->WaitUntil([&] { return smiles.back()->Id == id; }));
}

/// The client must not send its own list to the server before it has received the one from there.
TEST_F(CollectionsAppTest, KeepTheRecentSmilesDespiteAnOutageAtTheStart) {
  // Looks the lobby up on every call because it is used before and after the restart. The lambda
  // returns a copy of the list, so each call gives a snapshot.
  auto getSmiles = [this] {
    auto& lobby = *app->GetStage().Root().FindInTree<LobbyScreen>()->GetScope();
    return lobby.Get<RecentCollectionsQueue>().Smiles();
  };
  Start().WaitFor("·");
  driver->Wait(1);
  const std::string id = getSmiles().front()->Id;
  auto& lobby = *app->GetStage().Root().FindInTree<LobbyScreen>()->GetScope();
  core::Start(lobby.Get<PlayerServerMethods>().UpdateClientSettings("unity_collections",
                                                                    R"({"recentSmiles":[")" + id + R"("]})"));
  driver->Wait(1);
  End();
  std::filesystem::remove(folder / "client/quarn/data/save.json");  // as on a new device
  ConfigureService(R"({"faults":[{"path":"/api/v1/player/clientSettingsBatch","status":503},
                                 {"path":"/api/v1/collections","status":503}]})");
  Start().WaitFor("·");
  driver->Wait(8);  // the client still waits for the recent smiles, but rarely requests them by now
  ConfigureService(R"({"faults":[]})");
  driver->Wait(8);
  // Stops the test here if the list is empty, because back() on the next line needs an element.
  ASSERT_FALSE(getSmiles().empty());
  EXPECT_EQ(getSmiles().back()->Id, id);
}

/// The player quickly tries several hats, and the client closes before the server has received the last one.
TEST_F(CollectionsAppTest, KeepTheLastHatAfterARestart) {
  Start().WaitFor("·");
  Control("vip", R"({"playerId":100001,"seconds":4000})");  // VIPs can wear all hats
  ConfigureService(R"({"faults":[{"path":"/api/v1/collections/setHat","delay":4}]})");
  auto& collections = app->GetStage().Root().FindInTree<LobbyScreen>()->GetScope()->Get<CollectionsService>();
  // The four calls take about 0.4 seconds and each response is delayed by 4, so the client closes
  // before any of them is answered. The hats alternate, so the final choice was also requested
  // earlier and then replaced.
  for (const char* hat : {"hat-crown", "hat-star", "hat-crown", "hat-star"}) {
    core::Start(collections.SetHat(hat));
    driver->Wait(0.1);
  }
  End();
  ConfigureService(R"({"faults":[]})");
  Start().WaitFor("·");
  EXPECT_TRUE(driver->WaitUntil(
      [this] { return app->GetStage().Root().FindInTree<AvatarComponent>()->HatId() == "hat-star"; }));
}

/// The client closes before it receives the response to the purchase.
TEST_F(CollectionsAppTest, EquipAHatBoughtJustBeforeExit) {
  Start().WaitFor("Collections");
  auto& collections = app->GetStage().Root().FindInTree<LobbyScreen>()->GetScope()->Get<CollectionsService>();
  // The purchase starts only after the collections have been fetched, so the delay set next
  // affects a client that has finished loading them.
  EXPECT_TRUE(driver->WaitUntil([&] { return collections.AreCollectionsFetched(); }));
  ConfigureService(R"({"faults":[{"path":"/api/v1/collections/purchase","delay":4}]})");
  core::Start(collections.Buy(data::CollectionItemType::Hat, "hat-sun_hat"));
  driver->Wait(1);
  End();
  ConfigureService(R"({"faults":[]})");
  Start().WaitFor("·");
  // SetHat is never called here, so the restarted client has to wear the hat as a result of the
  // purchase alone, although it closed after 1 second of a 4 second delay.
  EXPECT_TRUE(driver->WaitUntil(
      [this] { return app->GetStage().Root().FindInTree<AvatarComponent>()->HatId() == "hat-sun_hat"; }));
}

}  // namespace

}  // namespace client
