/*
 * Runs the badge widgets on a test stage and checks what they show, load and open. The fixture
 * writes its own tournament presets, then builds a child scope in which pictures and dialogs come
 * from fakes, and each test creates its widgets from a template inside that scope. A picture
 * request stays pending until the test completes it by hand, so the order of arrival is under the
 * test's control. Both fakes append to a text log that the tests compare with the calls they
 * expect.
 */
#include <set>

#include "data/games.h"
#include "data/player_profile_data.h"
#include "data/room_update.h"
#include "players/badge/grand_tournament_place_component.h"
#include "players/badge/player_info_component_with_profile_button.h"
#include "players/badge/register_badge.h"
#include "players/badge/status_indicator_component.h"
#include "players/badge/trophy_container.h"
#include "players/badge/trophy_group_preview.h"
#include "services/configs/presets_service.h"
#include "services/pictures/icollections_loader.h"
#include "services/player/player_profile_service.h"
#include "ui/view_test.h"

namespace client {

namespace {

using Handle = CacheEntryHandle<draw::Picture>;

/// Loads pictures only when a test calls Finish().
class FakeLoaders : public Service, public IAvatarsLoader, public ICollectionsLoader, public IDecorCatalogue {
 public:
  std::string eventLog;
  // Keyed by the complete url, including the size letter. A second request for a url replaces its
  // source.
  std::map<std::string, std::unique_ptr<CompletionSource<Handle>>> loads;

  Task<Handle> GetAvatar(std::string url, AvatarSize size, CancellationToken token) override {
    // The size is used as an index into the letters, so it must be 0 to 2. Index 1 turns "a/" into
    // "a/m".
    return Load(url + "smL"[static_cast<int>(size)], token);
  }
  Task<Handle> GetAvatar(std::string fullUrl, CancellationToken token) override { return Load(fullUrl, token); }
  Task<Handle> LoadCollectionImage(std::string url, CancellationToken token) override { return Load(url, token); }
  Task<CacheEntryHandle<std::string>> LoadCollectionAnimationData(std::string, CancellationToken) override {
    co_return nullptr;
  }
  // Only "crown" has an image. An empty result stands for an unknown decoration.
  std::string FindImageUrl(const std::string& decorId) const override { return decorId == "crown" ? "hat:crown" : ""; }

  // Throws if the url was never requested. The returned handle keeps the picture alive, so tests
  // store it in a weak_ptr to see whether a widget still holds it.
  Handle Finish(const std::string& url) {
    auto picture = std::make_shared<const draw::Picture>(1, 1, std::vector<std::uint8_t>{255, 255, 255, 255});
    loads.at(url)->Set(picture);
    return picture;
  }

 private:
  Task<Handle> Load(std::string url, const CancellationToken& token) {
    eventLog += url + ' ';
    auto& load = loads[url];
    load = std::make_unique<CompletionSource<Handle>>();
    return load->Wait(token);
  }
};

/// Records what a tap on a player opens.
struct FakeDialogs : IProfileDialogs, IPlayerChats {
  std::string eventLog;

  ProfileDialogBase* OpenProfile(std::int64_t playerId) override {
    eventLog += "profile" + std::to_string(playerId) + ' ';
    return reinterpret_cast<ProfileDialogBase*>(this);
  }
  void CloseProfile() override { eventLog += "close "; }
  void OpenChatWithPlayer(const data::PlayerPublic& player) override { eventLog += "chat:" + player.Name + ' '; }
};

// Gives each test a scope with real presets, apart from the tournaments, and fake services. The
// loaders belong to the scope and are only pointed to here, whereas the dialogs are a member that
// the scope refers to.
class BadgeTest : public ViewTest {
 protected:
  BadgeTest() {
    RegisterBadgeViews(*scope);
    // Much larger than its place on a trophy card, so that a test can see it being scaled down.
    Write("Effect", R"(<Node width="512" height="512" anchor="centre"/>)");
    std::filesystem::copy("assets/presets", folder / "presets", std::filesystem::copy_options::recursive);
    // Must come after the copy, which doesn't overwrite existing files and would fail on this one
    // if the assets have it too. The temporary stream closes at the end of the statement, so the
    // file is complete before the presets service is created.
    std::ofstream(folder / "presets/TournamentPresets.json") << R"({
      "cityPresets": [{"cityId": "rome", "cityNameKey": "league.name.gold", "trophies": [
        {"glowColor": "gold", "trophySprite": "league_gold", "effectPrefab": ""},
        {"glowColor": "gold", "trophySprite": "league_silver", "effectPrefab": "Effect"}]}],
      "defaultTrophy": {"glowColor": "gold", "trophySprite": "trophy_default", "effectPrefab": ""}})";
    playerScope = &scope->CreateChild("player", [this](Scope& inner) {
      inner.Singleton<PresetsService>(folder / "presets");
      inner.Singleton<FakeLoaders>().As<IAvatarsLoader>().As<ICollectionsLoader>().As<IDecorCatalogue>();
      inner.Existing(dialogs).As<IProfileDialogs>().As<IPlayerChats>();
    });
    loaders = &playerScope->Get<FakeLoaders>();
  }

  // Builds the template in the player scope, which is how the widget gets the fakes.
  template <class T>
  T& MakeWidget(const std::string& path) {
    return *MakeNode(*playerScope, path, stage->Root()).Find<T>();
  }

  static data::PlayerPublic Anna() {
    data::PlayerPublic anna;
    anna.Id = 7;
    anna.Name = "Anna";
    anna.AvatarUrl = "a/";
    return anna;
  }

  Scope* playerScope = nullptr;
  FakeLoaders* loaders = nullptr;
  FakeDialogs dialogs;
};

TEST_F(BadgeTest, APlayerWithoutAPhotoGetsADefaultFace) {
  auto& avatar = MakeWidget<AvatarComponent>("Avatar");
  auto& animal = *avatar.GetNode().FindInTree("animal")->Find<Picture>();
  EXPECT_FALSE(animal.GetPicture()) << "an avatar without a player has no face";
  std::set<Sprite> faces;
  for (int player = 1; player <= 200; ++player) {
    avatar.SetOwner(player);
    ASSERT_TRUE(animal.GetPicture()) << player;
    faces.insert(animal.GetPicture());
  }
  EXPECT_GT(faces.size(), 20);
  Sprite last = animal.GetPicture();
  avatar.SetOwner(1);
  // Showing player 1 in between proves that the face follows from the id and not from the number
  // of calls.
  avatar.SetOwner(200);
  EXPECT_EQ(animal.GetPicture(), last);
}

TEST_F(BadgeTest, TheNewestAvatarWins) {
  auto& avatar = MakeWidget<AvatarComponent>("LargeAvatar");
  Node& animal = *avatar.GetNode().FindInTree("animal");
  avatar.SetOwner(7);
  EXPECT_TRUE(animal.IsActive());
  avatar.SetAvatar("a/", "crown");
  // The same request again must not start another load: "a/m" appears once in the log.
  avatar.SetAvatar("a/", "crown");
  avatar.SetAvatar("b/", "unknown");
  EXPECT_EQ(loaders->eventLog, "hat:crown a/m b/m ");
  EXPECT_FALSE(animal.IsActive());
  // Finished out of date on purpose: "b/" has already replaced both this photo and the hat.
  std::weak_ptr late = loaders->Finish("a/m");
  std::weak_ptr shown = loaders->Finish("b/m");
  std::weak_ptr hat = loaders->Finish("hat:crown");
  // The sources could hold the pictures too. Without them, a picture that survives is held by the
  // avatar.
  loaders->loads.clear();
  Run(0.1);
  EXPECT_TRUE(late.expired());
  EXPECT_FALSE(shown.expired());
  EXPECT_TRUE(hat.expired());

  avatar.SetAvatar("c/");
  Run(0.1);
  // The old photo is released while "c/m" is still loading.
  EXPECT_TRUE(shown.expired());
  avatar.ClearAvatar();
  std::weak_ptr cleared = loaders->Finish("c/m");
  loaders->loads.clear();
  Run(0.1);
  EXPECT_TRUE(cleared.expired());
  EXPECT_FALSE(animal.IsActive());
  avatar.SetAvatar("");  // the next player has no photo
  EXPECT_TRUE(animal.IsActive());

  avatar.SetAvatar("d/");
  loaders->loads.at("d/m")->Set(nullptr);  // there is no such photo
  Run(0.1);
  EXPECT_TRUE(animal.IsActive());
  avatar.SetAvatar("d/");
  Run(2);
  // The load is still pending here, so a repeated owner must not hide the face.
  avatar.SetOwner(7);  // happens with each update of the player
  EXPECT_TRUE(animal.IsActive()) << "the face must stay until the photo has loaded";
  // The load outlives the widget, and its result must be dropped.
  avatar.Destroy();
  std::weak_ptr unwanted = loaders->Finish("d/m");
  loaders->loads.clear();
  Run(0.1);
  EXPECT_TRUE(unwanted.expired());
}

TEST_F(BadgeTest, ATapOpensTheChatOrProfileOfTheShownPlayer) {
  auto& badge = MakeWidget<PlayerInfoComponentWithProfileButton>("PlayerBadge");
  int openedCount = 0;
  badge.ProfileOpened.Add(&badge, [&] { ++openedCount; });
  auto tap = [&] {
    Run(0.5);  // a quick second tap would be ignored if the player has changed
    Tap(badge);
    // Returns the log and empties it, so each check sees only its own tap.
    return std::exchange(dialogs.eventLog, "");
  };
  EXPECT_EQ(tap(), "");
  badge.SetPlayer(Anna(), true);
  EXPECT_EQ(tap(), "chat:Anna ");
  data::LobbyRoomUpdatePlayerData<data::QuarnGame> seat;
  seat.Id = 8;
  seat.Name = "Max <b>";
  badge.TryUpdatePlayer(seat);
  EXPECT_EQ(tap(), "chat:Max <b> ");
  // Player 8 is now the user, so the same badge opens a profile instead of a chat.
  scope->Get<PlayerProfileService>().UpdatePlayerProfile([](data::PlayerProfileData& profile) { profile.Id = 8; });
  EXPECT_EQ(tap(), "profile8 ");
  // With a full profile given, the tap opens it even though player 7 is not the user.
  badge.SetPlayer(7, data::PlayerProfileSchema{});
  EXPECT_EQ(tap(), "profile7 ");
  Run(0.5);
  Point centre = badge.GetNode().ToStage()(badge.GetNode().Area().Centre());
  stage->GetPointerInput().Press(centre);
  // Press and release hit the same badge, but it has gone from player 7 to player 8 in between.
  badge.TryUpdatePlayer(seat);  // as in a list whose order changes
  stage->GetPointerInput().Release(centre);
  EXPECT_EQ(dialogs.eventLog, "") << "the player has pressed somebody else";
  badge.SetProfileInteraction(false);
  EXPECT_EQ(tap(), "");
  // Switched on again so that the silence after the next call is due to the missing player.
  badge.SetProfileInteraction(true);
  badge.ClearPlayer();
  EXPECT_TRUE(Find("..."));
  EXPECT_EQ(tap(), "");
  // Profiles 8 and 7. Chats don't count.
  EXPECT_EQ(openedCount, 2);
}

TEST_F(BadgeTest, ANameIsStyledByItsStatus) {
  auto& name = MakeWidget<PlayerNameComponent>("Name");
  // The first pair fixes the type for the braced ones. The cases cover no status, a different
  // letter case and an unknown status.
  for (auto [status, applied] : {std::pair("", "default"), {"LEGEND", "legend"}, {"unknown", "default"}}) {
    name.SetData("Anna", status);
    EXPECT_EQ(name.AppliedStatus(), applied);
  }
}

TEST_F(BadgeTest, ATrophyCardShowsOnlyTheLastTrophy) {
  auto& card = MakeWidget<TrophyContainer>("TrophyCard");
  Node& effect = *card.GetNode().FindInTree("effect");
  auto isBoosted = [&] { return card.GetNode().FindInTree("boost")->IsActive(); };
  // Places count from 1, so 2 picks the second trophy, the one with an effect. A factor of 1.5 is
  // shown as +50%.
  card.SetData({"rome", 2, 1.5});
  Run(0.1);
  EXPECT_TRUE(Find("Gold league II"));
  EXPECT_TRUE(Find("+50%"));
  ASSERT_EQ(effect.Children().size(), 1u);
  EXPECT_LT(effect.Children()[0]->Get(Property::ScaleX), 0.6f);
  // Without a place the card falls back to the first trophy, which has no effect, and a factor of
  // 1.0 is no boost.
  card.SetData({"rome", {}, 1.0});
  Run(0.1);
  EXPECT_TRUE(Find("Gold league I"));
  EXPECT_FALSE(isBoosted());
  EXPECT_EQ(effect.Children().size(), 0u);
  // The city has two trophies, so place 3 earns none, and the boost stays hidden despite its
  // factor of 2.
  card.SetData({"rome", 3, 2.0});
  EXPECT_TRUE(Find("No trophy"));
  EXPECT_FALSE(isBoosted());
  card.Destroy();

  auto& trophy = MakeWidget<TrophyComponent>("Trophy");
  trophy.UpdateTrophy(data::Trophy{"rome", 1, {}});
  EXPECT_EQ(trophy.CityId(), "rome");
  // Unlike the card, this widget forgets the city when there is no place.
  trophy.SetTrophy("rome", {});
  EXPECT_EQ(trophy.CityId(), "");
}

TEST_F(BadgeTest, RanksAreShownIfAvailable) {
  Write("Players", R"(<Column fill="night" anchor="fill" justify="centre" padding="side" spacing="gap">
    <Use template="PlayerBadge" id="badge" anchor="fill"/>
    <Row spacing="gap">
      <Use template="LeagueAndPlace" id="league"/>
      <Use template="GrandTournamentPlace" id="place"/>
      <Use template="TrophyCard" id="card"/>
    </Row>
    <Row spacing="gap">
      <Use template="Avatar" id="face"/>
      <Use template="Trophy" id="trophy"/>
      <Use template="CityTab" id="city"/>
      <Use template="OnlineMark" id="online"/>
    </Row>
  </Column>)");
  Node& all = MakeNode(*playerScope, "Players", stage->Root());
  auto& league = *all.FindInTree<LeagueAndPlaceComponent>();
  auto& place = *all.FindInTree<GrandTournamentPlaceComponent>();
  league.SetLeagueAndPlace("silver", 12);
  place.SetData(12345678, "top");
  // 12345678 is cut to 12.34M, where rounding would give 12.35M.
  EXPECT_TRUE(Find("Silver league") && Find("12") && Find("12.34M"));

  data::PlayerPublic anna = Anna();
  // Otherwise the badge would wait for a photo that this test never finishes.
  anna.AvatarUrl = "";
  anna.ProfileStatusId = "legend";
  anna.LeagueId = "gold";
  all.FindInTree<PlayerInfoComponent>()->SetPlayer(anna);
  all.FindInTree("face")->Find<AvatarComponent>()->SetOwner(3);
  all.FindInTree<TrophyComponent>()->SetTrophy("rome", 1);
  all.FindInTree<TrophyContainer>()->SetData({"rome", 2, 1.25});
  all.FindInTree<TrophyGroupPreview>()->Initialize(playerScope->Get<PresetsService>().TournamentPresets.CityPresets[0]);
  all.FindInTree<StatusIndicatorComponent>()->SetOnlineStatus(true);
  Run(0.5);
  SaveScreenshot("players");

  league.ClearLeagueAndPlace();
  // The empty text decides here: a number alone gives no rank.
  place.SetData(5, "");
  EXPECT_TRUE(Find("No league") && Find("Unranked"));
  EXPECT_FALSE(Find("12"));
}

}  // namespace

}  // namespace client
