// Plays every change that a player can make with its answer lost, late or overtaken, or the call itself late, and at
// some places all that may be missed while the line to the hub is down: answers [COUNT | NAME]
//
// Without an argument it plays all, each in a test of its own, so GTEST_TOTAL_SHARDS spreads them over processors.

#include <fmt/format.h>
#include <re2/re2.h>

#include <iostream>
#include <latch>
#include <set>

#include "app/album.h"
#include "app/app_test.h"
#include "competitions/tournaments/city_mode_container.h"
#include "competitions/tournaments/tournament_reward_wheel_popup.h"
#include "competitions/tournaments/tournaments_service.h"
#include "economy/wallet/currency_particles_popup.h"
#include "lobby/lobby_screen.h"
#include "matchmaking/table_widget.h"
#include "net/hubs/social_socket_actions.h"
#include "net/hubs/social_socket_service.h"
#include "net/rest/methods/lobby_server_methods.h"
#include "offers/offers_service.h"
#include "players/badge/player_info_component_with_profile_button.h"
#include "players/collections/collections_service.h"
#include "players/collections/hat_shop_item.h"
#include "profile/photos/avatar_service.h"
#include "profile/photos/photo_tile_component.h"
#include "profile/photos/photo_view_screen.h"
#include "room/base_game_screen.h"
#include "room/game_room_actions.h"
#include "services/player/player_profile_service.h"
#include "services/sign_in/auth_service.h"
#include "social/chats/chats_service.h"
#include "social/friends/social_service.h"
#include "social/gifts/shop_gift_component.h"
#include "social/player_chats.h"
#include "social/toasts/social_notification_popup.h"
#include "ui/framework/action_result_popup.h"
#include "ui/widgets/quarn_mobile_input.h"

namespace client {

namespace {

// The functions of Row take an Answers, and Answers has Row as its parameter, so one of them must
// be declared ahead.
class Answers;

/// Something that a player changes at the service.
struct Row {
  // A {} in it stands for an id. NameOf makes the name of the test from it; in Places it is a mere
  // name, as no call is disturbed there.
  std::string path;                                // of its call, as the service names it
  std::function<void(Answers& player)> prepare{};  // what has to be there before
  // Play calls it two or three times, each time after a start or GoHome, so it must also work once
  // the change is made.
  std::function<void(Answers& player)> reach{};    // goes from the lobby to the place
  // May be called again in the same run, by touches or by a second try, so it has to look itself
  // whether the change is still to be made, or find no button any more.
  std::function<void(Answers& player)> touch{};    // does it, if the place lets the player
  std::vector<const char*> facts{};                // of the service's database, that take long to bring about
};

/// What the player sees and has.
using Look = std::vector<std::string>;

/// What goes wrong with the call.
struct Trouble {
  const char* name;
  // JSON that goes into the object of the fault after its other fields, hence the comma it begins
  // with.
  std::string fault{};
  int touches = 1;           // in quick succession
  bool isOvertaken = false;  // all questions are asked before the touch, and answered after it
  // If false, the client may tell of a failure, and Play touches a second time if the look differs
  // from the good one.
  bool isHeard = true;
  bool isLost = false;  // for ever
  // Has to be more than callTimeout if it is not 0, as Play sleeps for the difference: 4 less 2
  // makes 2 seconds.
  double way = 0;       // that the call takes to arrive, in seconds, if it is not dropped before
};

// Prepare brings about the situation of the row once and saves the files of client and service.
// Each Play begins from that copy, goes to the place, disturbs the call, touches, and returns what
// is shown then, at a second visit and perhaps after a new start. EndAlike compares these looks
// with those of an undisturbed run. The public methods are the steps of which the rows are made.
class Answers : public AppTest, public testing::WithParamInterface<Row> {
 public:
  Answers() {
    // Less than the delay of 2.5 and the way of 4 in EndAlike, so that those calls are given up
    // before they are answered.
    callTimeout = 2;
    width = 270;  // as most of the time goes into drawing
    height = 480;
    Album::SavePhoto(_photo);
  }
  // Done here, as members of this class, such as sending and _photo, are gone when the destructor
  // of the base runs.
  ~Answers() override { End(); }

  using AppTest::app;
  using AppTest::Control;
  using AppTest::TryControl;
  using AppTest::visitor;

  bool hasWritten = false;
  std::optional<Task<bool>> sending;

  Stage& GetStage() { return app->GetStage(); }

  template <class T>
  T* Find() {
    return GetStage().Root().FindBelow<T>();
  }

  template <class T>
  T& Service() {
    // Needs a lobby or a table on the stage, as the services are reached through the screen.
    // HearAll and Shown look for one before they ask.
    auto* lobby = Find<LobbyScreen>();
    return (lobby ? lobby->Home() : Find<BaseGameScreen>()->Home())->template Get<T>();
  }

  /// A part of this name that can be used now, or is at least there.
  ui::Control* TryPart(std::string_view name, bool isToBeUsed = true) {
    // There can be several parts of one name on the stage, so hidden ones and, if it is to be
    // used, disabled ones are passed over instead of ending the search.
    for (ui::Control* part : GetStage().FindAll<ui::Control>()) {
      if (part->GetNode().Name() == name && part->GetNode().IsShown() && (part->IsInteractable() || !isToBeUsed)) {
        return part;
      }
    }
    return nullptr;
  }

  // False if there is no such part, which is no failure: at a second touch the button may be gone
  // because the change is made.
  bool Tap(std::string_view name) {
    ui::Control* part = TryPart(name);
    if (part) {
      visitor->Tap(*part);
    }
    return part;
  }

  void TapWords(std::string_view words) {
    if (visitor->Sees(words)) {
      visitor->Tap(visitor->Find(words));
    }
  }

  template <class T>
  void Await(Task<T> task) {
    // Steps the client meanwhile instead of blocking, since its own tasks need its loop. There is
    // no limit: a task that never ends hangs the test.
    while (!task.IsDone()) {
      Live(0.02);
    }
  }

  void Let(std::int64_t other, const std::string& what) {
    Control("acquaintance", fmt::format(R"({{"from":{},"playerId":100001,"what":"{}"}})", other, what));
  }
  void Befriend(std::int64_t id) {
    Let(id, "ask");
    Await(Service<SocialService>().AcceptFriendship({.Id = id, .Name = "Friend"}));
  }
  void Pay(const char* currency, std::int64_t amount) {
    // A negative amount takes away: the row of offers pays 10 less the balance, so 1000 chips get
    // -990 and 10 are left.
    Control("pay", fmt::format(R"({{"playerId":100001,"currency":"{}","amount":{}}})", currency, amount));
  }
  void OpenChats() {
    Tap("socialToggle");
    Live(0.5);
    Tap("chatsToggle");
    Settle();
  }
  void OpenChat(std::int64_t id) {
    Service<IPlayerChats>().OpenChatWithPlayer({.Id = id, .Name = "Friend"});
    Settle();
  }
  void OpenHats() {
    Tap("collectionsToggle");
    Live(0.5);
    TapWords("Hats");
    Settle();
  }
  void OpenProfile() {
    while (Find<ActionResultPopup>()) {  // which lies over it
      Live(0.1);
    }
    Tap("openProfile");
    visitor->WaitFor("games won");
    Settle();
  }
  void OpenProfileOf(std::int64_t id) {
    // Lends the badge to the other player, so that a profile can be opened by id alone, without a
    // list which shows that player.
    auto& badge = *Find<PlayerInfoComponentWithProfileButton>();
    badge.SetPlayer({.Id = id, .Name = "Somebody"});
    visitor->Tap(*badge.GetNode().FindBelow("openProfile"));
    visitor->WaitFor("games won");
    // Without this the badge would go on showing Somebody, and the looks would have that in them.
    badge.SetPlayer(Service<PlayerProfileService>().GetPlayerPublic());
    Settle();
  }
  void AddAvatar() {
    OpenProfile();
    Tap("addPhoto");
    CutOut();
  }
  void CutOut() {
    visitor->WaitFor("Which part shall we show?");
    Live(0.3);
    Tap("done");
    Settle();
  }
  void OpenPhoto() {
    visitor->Tap(*Find<PhotoTileComponent>()->GetNode().FindBelow("openPhoto"));
    Live(0.7);
  }
  void ChooseInMenuOfPhoto(std::string_view name) {
    if (!Find<PhotoViewScreen>()) {
      OpenPhoto();
    }
    if (Ref<PhotoViewScreen> viewer = Find<PhotoViewScreen>()) {
      visitor->Tap(*viewer->GetNode().FindBelow("openMenu"));
      Live(0.3);
      if (Node* choice = viewer ? viewer->GetNode().FindBelow(name) : nullptr; choice && choice->IsShown()) {
        visitor->Tap(*choice);
      }
    }
  }
  void OpenInvites() {
    Tap("socialToggle");
    Live(0.5);
    Tap("invitesToggle");
    Settle();
  }
  /// Who comes from a series finds the cities open, after a while.
  void OpenCity() {
    for (int i = 0; i < 5 && !visitor->Sees("They play here"); ++i) {
      if (!visitor->Sees("Prague")) {
        TapWords("Tournaments");
        Live(1);
      }
      TapWords("Prague");
      Live(1);
    }
    Settle();
  }

  /// Goes on with the series of the city, or begins one.
  void GoOn() {
    if (auto* city = Find<CityModeContainerWithBetSlider>()) {
      visitor->Tap(*city->GetNode().FindBelow("continue"));
    }
  }
  /// To the stage that was lost, unless the series is over: one would begin another then.
  void OpenLostStage() {
    OpenCity();
    const std::vector<data::City>& cities = Service<TournamentsService>().Cities();
    auto series = std::ranges::find_if(cities, [](const data::City& city) { return city.SeriesProgress.has_value(); });
    if (series == cities.end()) {
      return;
    }
    // Read before GoOn and Settle, during which the client may replace its cities and series would
    // point to nothing.
    bool isLost = series->SeriesProgress->SeriesStageStatus == data::SeriesStageStatus::Defeated;
    GoOn();
    Settle();
    for (int i = 0; isLost && i < 100 && !TryPart("payChips"); ++i) {
      Live(0.1);  // the buttons are off at first
    }
  }
  /// It may come up late, and nothing goes on before it has been turned.
  void TurnWheel() {
    while (Find<TournamentRewardWheelPopup>()) {
      Tap("spin");
      Live(0.1);
    }
  }
  const data::PlayerProfileData& Self() { return Service<PlayerProfileService>().PlayerProfile(); }
  bool IsAtTable() { return Find<BaseGameScreen>(); }
  void Play() {
    if (!IsAtTable()) {
      TapWords("Play");
    }
  }

  void Live(double seconds) {
    constexpr double Frame = 0.1;
    // Goes on in whole frames, so any time above 0 makes at least one step: Live(0.02) still moves
    // the client by 0.1.
    for (; seconds > 0; seconds -= Frame) {
      app->Step(Frame);
    }
    // Toasts are gathered here since they go away by themselves and Shown leaves them out. What
    // stands at the end of the call is taken.
    for (ActionResultPopup* toast : GetStage().FindAll<ActionResultPopup>()) {
      toast->GetNode().ForEachBelow<Text>([this](const Text& text) { _said.insert(text.GetText()); });
    }
  }

  /// Until all threads that work for the client have been free at the same time.
  void AwaitWorkers() {
    // May not be more than the threads there are: each job holds its thread until all four have
    // arrived, so with three threads the fourth could not begin and this would wait for ever. When
    // all four have met, no thread has other work in hand.
    constexpr int Threads = 4;
    auto all = std::make_shared<std::latch>(Threads);
    std::vector<Task<>> jobs;
    for (int i = 0; i < Threads; ++i) {
      jobs.push_back(OnWorker([all] { all->arrive_and_wait(); }));
    }
    for (Task<>& job : jobs) {
      Await(std::move(job));
    }
  }

  /// Lets the service say a last word, and waits for it: all that it has said before has come then.
  void HearAll() {
    if (!Find<LobbyScreen>() && !IsAtTable()) {
      return;
    }
    Ref<SocialSocketService> social = &Service<SocialSocketService>();  // which ends with a logout
    // Shared, as the handler isn't taken away here and may run after this has returned.
    auto isLast = std::make_shared<bool>();
    social->On("LastWord", social.Get(), [isLast](int) { *isLast = true; });
    Control("hub", R"({"hub":"/social","method":"LastWord"})");
    // Ends too if the service goes or the line is down, for then the word may never come.
    while (!*isLast && social && social->IsConnected()) {
      Live(0.01);
    }
  }

  /// Until the client waits for nothing, has heard all that the service has to tell, and shows the same all the time.
  Look Settle() {
    // The look has to be the same at four checks in a row, 0.4 seconds apart. After 200 rounds,
    // some 80 seconds of the client's time, it fails but still returns the last look.
    constexpr double Moment = 0.4;
    constexpr int Calm = 4;
    constexpr int Longest = 200;
    Look look = Shown();
    int calm = 0;
    for (int i = 0; i < Longest && calm < Calm; ++i) {
      Live(Moment);
      TurnWheel();
      Look next = Shown();
      // An equal look isn't enough: a call may be on its way, or a notification may still have to
      // go.
      bool isCalm = next == look && !IsWaiting() && !Find<SocialNotificationPopup>();
      calm = isCalm ? calm + 1 : 0;
      // Asked at the first calm look of a stretch. If it brings something new, the next look
      // differs and calm falls back to 0.
      if (calm == 1) {
        AwaitWorkers();
        HearAll();
      }
      look = std::move(next);
    }
    EXPECT_EQ(calm, Calm) << "it never comes to rest";
    return look;
  }

 protected:
  struct Outcome {
    Look now;
    Look visit;  // when the player has gone to the lobby and come again
    // Empty unless the run is the good one or isLost is set.
    Look start;  // after a new start of the client
    std::set<std::string> said;
  };

  // Takes down as sorted lines what the player owns, each visible text, and each named control
  // with on or off. Two looks are compared line by line, so whatever changes by itself has to be
  // kept out here.
  Look Shown() {
    Look all;
    if (!Find<LobbyScreen>() && !IsAtTable()) {
      return {"neither lobby nor table"};
    }
    const data::PlayerProfileData& player = Self();
    all.push_back("player: " + player.Name + (player.Avatar.empty() ? "" : " with a picture"));
    all.push_back("hat: " + player.HatId + ", trophy: " + player.SelectedTrophy.CityId);
    all.push_back(fmt::format("balances: {} {}", player.Wallet.Chips, player.Wallet.Tickets));
    if (IsAtTable()) {
      all.emplace_back("at a table");
      return all;
    }
    auto add = [&](const Node& node, const std::string& what) {
      bool isRandom = node.Name() == "rules" || node.Name() == "betReward";
      if (!isRandom && node.IsShown() && !node.FindAbove<TableWidget>() && !node.FindAbove<ActionResultPopup>() &&
          !node.FindAbove<CurrencyParticlesPopup>()) {
        all.push_back(node.Name() + what);
      }
    };
    // Clocks would make each look differ from the last, so that Settle never came to rest: Ends in
    // 12:34:56 becomes Ends in TIME, and 3h becomes TIME.
    static const RE2 Time(R"(\d+:\d\d(:\d\d)?|\d+[dhms]\b)");
    GetStage().Root().ForEachBelow<Text>([&](Text& text) {
      std::string words = text.GetText();
      RE2::GlobalReplace(&words, Time, "TIME");
      if (!words.empty()) {
        add(text.GetNode(), ": " + words);
      }
    });
    for (ui::Control* part : GetStage().FindAll<ui::Control>()) {
      if (!part->GetNode().Name().empty()) {
        add(part->GetNode(), part->IsInteractable() ? " on" : " off");
      }
    }
    // Compare uses set_difference, which needs sorted ranges; it also makes the order in the tree
    // irrelevant.
    std::ranges::sort(all);
    return all;
  }

  void StartClient() {
    Start([this](Scope& scope) { scope.Singleton<Album>(_photo).As<device::UserFiles>(); });
    // A start can end in the lobby or back at a table. It waits for 100 seconds of the client's
    // time at most.
    for (int i = 0; i < 1000 && !Find<LobbyScreen>() && !IsAtTable(); ++i) {
      Live(0.1);
    }
    Settle();
  }

  void StopService() {
    End();
    // Kept for the next server, which Begin puts on the same port. If there is no server any more,
    // the last port stays, so this may be called twice, as by Prepare and then Begin.
    _port = server ? server->Port() : _port;
    server.reset();
  }

  void Copy(const std::filesystem::path& from, const std::filesystem::path& to) const {
    for (const char* part : {"client", "service"}) {
      std::filesystem::remove_all(to / part);
      std::filesystem::create_directories(to);
      std::filesystem::copy(from / part, to / part, std::filesystem::copy_options::recursive);
    }
  }

  void Prepare() {
    Change(Calm);
    StartClient();
    if (GetParam().prepare) {
      GetParam().prepare(*this);
      Settle();
    }
    // The facts and the copy need files that nobody is writing, so client and service end first.
    StopService();
    for (const char* fact : GetParam().facts) {
      service::Database(folder / "service" / "accounts.db").Run(fact);
    }
    // The copy lies in the folder itself, but as only client and service are copied, it never goes
    // into itself.
    Copy(folder / "", folder / "before");
  }

  /// All is as Prepare has left it.
  void Begin() {
    // The order matters: the files are replaced while nothing runs, the server opens the replaced
    // ones, and being new it has to be told Calm again.
    StopService();
    Copy(folder / "before", folder / "");
    server.emplace(MakeRoutes(), identity, _port);
    Change(Calm);
  }

  void GoHome() {
    for (int i = 0; i < 10 && IsAtTable(); ++i) {
      Await(Service<GameRoomActions>().ExitRoom());
      Live(0.5);
    }
    for (int i = 0; i < 8 && (TryPart("close") || TryPart("back") || TryPart("background")); ++i) {
      app->OnKey(device::Key::Back, false, false);
      Live(0.5);
    }
  }

  void Disturb(const Trouble& trouble) {
    // The call of the row comes first in the list, as IsCalled looks at Faults.at(0). With times 1
    // only the first call suffers and a repeated one goes through. The late trouble gives
    // {"path":"/api/v1/gifts/send","times":1,"way":0,"delay":2.5}.
    std::string faults =
        fmt::format(R"({{"path":"{}","times":1,"way":{}{}}})", GetParam().path, trouble.way, trouble.fault);
    if (trouble.isOvertaken) {
      faults += R"(,{"path":"/api/v1/offers/lobby/"},{"path":"/api/v1/collections/getC","delay":0.3})";
      for (const char* question :
           {"offers/lobby", "chats/get", "player/profile", "auth/player", "tournaments/get", "friends/get"}) {
        faults += fmt::format(R"(,{{"path":"/api/v1/{}","delay":0.3}})", question);
      }
    }
    Change(R"({"faults":[)" + faults + "]}");
    if (trouble.isOvertaken) {
      // Makes the client ask again, as after a break of the line, and Live lets the questions go
      // out before Play touches.
      Service<SocialSocketActions>().NewsMissed.Raise();
      Live(0.05);
    }
  }

  /// Whether the service has got the call since the last Disturb.
  bool IsCalled() {
    auto situation = json::FromText<service::Situation>(AskControl("GET", "situation").body, json::HubPayloads);
    // The service counts times down as the fault is used, so 0 means that the call came. This has
    // to be asked before the next Change, which brings other faults.
    return situation->Faults.at(0).Times == 0;
  }

  /// Who does not see what he should, tries once more.
  Outcome Play(const Trouble& trouble, const Outcome* good = nullptr) {
    // Starts from the files of Prepare, so that no run sees what another has changed.
    Begin();
    StartClient();
    GetParam().reach(*this);
    Disturb(trouble);
    _said.clear();
    hasWritten = false;
    for (int i = 0; i < trouble.touches; ++i) {
      GetParam().touch(*this);
    }
    Outcome end{.now = Settle()};
    EXPECT_TRUE(IsCalled()) << "nothing has been asked of the service";
    // Taken before the second try, whose messages do not count.
    end.said = _said;
    if (good && end.now != good->now && !trouble.isHeard) {
      GetParam().touch(*this);
      end.now = Settle();
    }
    if (trouble.way > 0) {  // the rest of it, as the client has given the call up by now
      // Lets the late call arrive before the next visit is looked at: with a way of 4 and a
      // timeout of 2 it sleeps for 2 more seconds.
      std::this_thread::sleep_for(std::chrono::duration<double>(trouble.way - callTimeout));
    }
    // From here on the service answers without faults, so what differs at the visit is the result
    // of the trouble and not the trouble itself.
    Change(R"({"faults":[]})");
    GoHome();
    GetParam().reach(*this);
    end.visit = Settle();
    if (!good || trouble.isLost) {  // else the balances and the next visit tell enough
      StartClient();
      GetParam().reach(*this);
      end.start = Settle();
    }
    return end;
  }

  /// Tells what is missing (-) and what is too much (+), a line for each.
  static void Compare(const Look& look, const Look& good, const char* when) {
    // The missing lines come first, and their number parts them from the rest: good with a, b and
    // look with b, c gives - a and + c.
    Look lines;
    std::ranges::set_difference(good, look, std::back_inserter(lines));
    auto missing = lines.size();
    std::ranges::set_difference(look, good, std::back_inserter(lines));
    std::string all;
    for (std::size_t i = 0; i < lines.size(); ++i) {
      all += (i < missing ? "\n  - " : "\n  + ") + lines[i];
    }
    EXPECT_TRUE(all.empty()) << when << all;
  }

 private:
  /// Whether something waits in a file with this in its path.
  static bool Waits(std::string_view part) {
    return std::ranges::any_of(Loop::Current().Unfinished(), [part](const std::source_location& place) {
      return std::string_view(place.file_name()).find(part) != std::string_view::npos;
    });
  }

  /// Whether the client waits for the service, or for a moment before it asks.
  static bool IsWaiting() {
    // These are parts of paths in the source: if one of the files or folders is renamed, Settle no
    // longer waits for it and may end too early.
    return Waits("rest_http_client") || Waits("engine/net") || Waits("src/room") || Waits("task_helper");
  }

  // Settings for the service that keep changes which no touch has caused out of the looks. Begin
  // sends them to each new server. The Calm within Settle is another one, a number.
  static constexpr const char* Calm =
      R"({"opponentWhims":0,"tableChanges":0,"doOffersComeUp":false,"opponentDelay":1000,"readyTime":1000,"seasonSeconds":0})";

  std::string _photo = folder / "photo.png";
  std::uint16_t _port = 0;
  std::set<std::string> _said;
};

/// The player sees and has the same, whatever becomes of the answer.
TEST_P(Answers, EndAlike) {
  Prepare();
  Outcome good = Play({"well"});
  // If even the good run looked different after a new start, the comparisons below would say
  // little.
  Compare(good.start, good.visit, "after a new start, though all went well");
  // Fields without names follow the order of Trouble: never heard has 1 touch, isOvertaken false
  // and isHeard false. The delay of 2.5 goes beyond the timeout of 2.
  for (const Trouble& trouble : {
           Trouble{.name = "lost", .fault = R"(,"isCut":true)", .isLost = true},
           {"late, and touched twice", R"(,"delay":2.5)", 2},
           {"never heard", R"(,"isLost":true)", 1, false, false},
           {"overtaken", "", 1, true},
           {.name = "given up before it arrives", .isHeard = false, .isLost = true, .way = 4},
       }) {
    SCOPED_TRACE(trouble.name);
    Outcome end = Play(trouble, &good);
    Compare(end.now, good.now, "at once");
    Compare(end.visit, good.visit, "at the next visit");
    if (trouble.isLost) {
      Compare(end.start, good.start, "after a new start, so at the service");
    }
    // Messages of the good run are expected; what remains is new, and where the client should have
    // got through the trouble there may be none.
    std::erase_if(end.said, [&good](const std::string& words) { return good.said.contains(words); });
    if (trouble.isHeard) {
      EXPECT_EQ(fmt::format("{}", fmt::join(end.said, "\n")), "") << "though all has gone well";
    }
  }
}

void Nothing(Answers&) {}

std::vector<Row> AllRows() {
  auto toProfile = [](Answers& player) { player.OpenProfile(); };
  auto toHats = [](Answers& player) { player.OpenHats(); };
  auto toChats = [](Answers& player) { player.OpenChats(); };
  auto toChat = [](Answers& player) { player.OpenChat(5); };
  auto toOther = [](Answers& player) { player.OpenProfileOf(7); };
  auto toTable = [](Answers& player) {
    player.Play();
    player.Settle();
  };
  auto toInvites = [](Answers& player) {
    player.Settle();  // as only who is in the lobby is invited
    player.TryControl("acquaintance", R"({"from":5,"playerId":100001,"what":"invite"})");  // if there is none
    player.OpenInvites();
  };
  auto toCity = [](Answers& player) { player.OpenCity(); };
  auto goOn = [](Answers& player) { player.GoOn(); };
  auto toLostStage = [](Answers& player) { player.OpenLostStage(); };
  auto beFriend = [](Answers& player) { player.Befriend(5); };
  auto beAsked = [](Answers& player) { player.Let(5, "ask"); };
  auto wearAvatar = [](Answers& player) { player.AddAvatar(); };
  return {
      {"/api/v1/collections/purchase",
       {},
       toHats,
       [](Answers& player) {
         Node& card = player.visitor->Find("Sun hat").FindAbove<Toggle>()->GetNode();
         // No buy button is shown once the hat is owned, so a second touch ends here.
         if (!card.FindBelow("buy")->IsShown()) {
           return;
         }
         if (!card.Find<Toggle>()->IsOn()) {
           player.visitor->Tap(card);
         }
         player.visitor->Tap(*card.FindBelow("buy"));
       }},
      {"/api/v1/collections/setHat",
       [](Answers& player) {
         auto& collections = player.Service<CollectionsService>();
         player.Await(collections.Buy(data::CollectionItemType::Hat, "hat-sun_hat"));
         player.Await(collections.SetHat("hat-sun_hat"));
       },
       toHats,
       [](Answers& player) {
         // Prepare has put the hat on, so the change here is taking it off. Once HatId is empty, a
         // second touch would put it on again.
         if (player.Self().HatId.empty()) {
           return;
         }
         Node& card = player.visitor->Find("Sun hat").FindAbove<HatShopItem>()->GetNode();
         if (!card.FindBelow("equip")->IsShown()) {
           player.visitor->Tap(*player.visitor->Find("Sun hat").FindAbove<Toggle>());
         }
         player.visitor->Tap(*card.FindBelow("equip"));
       }},
      {"/api/v1/gifts/send",
       [](Answers& player) {
         player.Befriend(5);
         player.Pay("Tickets", 100);
       },
       toChat,
       [](Answers& player) {
         if (!player.Find<ShopGiftComponent>()) {
           player.Tap("gift");
           player.Settle();
         }
         if (auto* gift = player.Find<ShopGiftComponent>()) {
           player.visitor->Tap(*gift->GetNode().FindBelow("buy"));
         }
       }},
      {"/api/v1/friends/requestFriendship", {}, toOther, [](Answers& player) { player.Tap("addFriend"); }},
      {"/api/v1/friends/acceptFriendship", beAsked, toChats, [](Answers& player) { player.Tap("accept"); }},
      {"/api/v1/friends/rejectFriendship", beAsked, toChats,
       [](Answers& player) {
         if (player.Tap("reject")) {
           player.Live(5);  // in which it can be undone
         }
       }},
      {"/api/v1/friends/abortFriendship", [](Answers& player) { player.Befriend(7); }, toOther,
       [](Answers& player) {
         player.Tap("unfriend");
         player.Live(0.5);
         player.TapWords("Remove");
       }},
      {"/api/v1/friends/cancelFriendRequest",
       [](Answers& player) { player.Await(player.Service<SocialService>().RequestFriendship({.Id = 7})); }, toOther,
       [](Answers& player) {
         player.Tap("cancelRequest");
         player.Live(0.5);
         player.TapWords("Remove");
       }},
      {"/api/v1/chats/sendTextMessage", beFriend, toChat,
       [](Answers& player) {
         if (player.Service<ChatsService>().Chat().Messages.empty()) {
           // The text is typed once in a run; a second touch just taps send again.
           if (!std::exchange(player.hasWritten, true)) {
             player.Tap("field");
             player.app->OnText("Hello");
           }
           player.Tap("send");
         }
       }},
      {"/api/v1/chats/clearChat",
       [](Answers& player) {
         player.Befriend(5);
         player.Await(player.Service<ChatsService>().SendMessage(5, data::ChatMessageType::Text, "Hello"));
       },
       toChats,
       [](Answers& player) {
         // With false, a question that is open but can't be answered yet counts too, so the menu
         // isn't opened behind it.
         if (!player.TryPart("yes", false) && player.Tap("menuButton")) {
           player.Live(0.3);
           player.Tap("clear");
           player.Live(0.5);
         }
         player.Tap("yes");
       }},
      {"/api/v1/offers/lobby/claim/{}",
       [](Answers& player) { player.Pay("Chips", 10 - player.Self().Wallet.Chips); },  // so that the service helps
       [](Answers& player) {
         Start(player.Service<OffersService>().ManualShowOfferPopup("bankrupt"));  // if there is one
         player.Settle();
       },
       [](Answers& player) { player.Tap("claim"); }},
      {"/api/v1/player/changeName",
       {},
       toProfile,
       [](Answers& player) {
         if (!player.Find<QuarnMobileInput>() && player.Tap("changeName")) {
           player.Live(0.3);
           auto& field = *player.Find<QuarnMobileInput>();
           field.Select();
           field.SelectAll();
           player.app->OnText("Annika");
           player.Live(0.1);
         }
         player.Tap("change");
       }},
      {"/api/v1/avatars/changeAvatar",
       {},
       toProfile,
       [](Answers& player) {
         if (player.Self().Avatar.empty() && player.Tap("addPhoto")) {
           player.CutOut();
         }
       }},
      {"/api/v1/avatars/selectAvatar",
       [wearAvatar](Answers& player) {
         wearAvatar(player);
         player.Await(player.Service<AvatarService>().DeleteAvatarAsync());
       },
       toProfile,
       [](Answers& player) {
         if (player.Self().Avatar.empty()) {
           player.ChooseInMenuOfPhoto("setAsAvatar");
           player.CutOut();
         }
       }},
      {"/api/v1/avatars/addPhoto", wearAvatar, toProfile,
       [](Answers& player) {
         // The avatar of prepare is the first tile, so a second one means that the photo was
         // added.
         if (player.GetStage().FindAll<PhotoTileComponent>().size() < 2) {
           player.Tap("addPhoto");
         }
       }},
      {"/api/v1/avatars/deletePhoto",
       [wearAvatar](Answers& player) {
         wearAvatar(player);
         player.Tap("addPhoto");
         player.Settle();
       },
       toProfile,
       [](Answers& player) {
         if (player.GetStage().FindAll<PhotoTileComponent>().size() > 1) {
           player.ChooseInMenuOfPhoto("deletePhoto");
         }
       }},
      {"/api/v1/avatars/deleteAvatar", wearAvatar, toProfile,
       [](Answers& player) {
         if (!player.Self().Avatar.empty()) {
           player.ChooseInMenuOfPhoto("removeAvatar");
         }
       }},
      {"/api/v1/avatars/likes/set", wearAvatar,
       [](Answers& player) {
         player.OpenProfile();
         player.OpenPhoto();
       },
       [](Answers& player) {
         // The same button gives and takes a like, so a touch without this look would undo the one
         // before.
         if (!player.Find<PhotoTileComponent>()->Photo()->IsLiked) {
           player.visitor->Tap(*player.Find<PhotoViewScreen>()->GetNode().FindBelow("like"));
         }
       }},
      {"/api/v1/avatars/likes/remove",
       [wearAvatar](Answers& player) {
         wearAvatar(player);
         player.OpenPhoto();
         player.visitor->Tap(*player.Find<PhotoViewScreen>()->GetNode().FindBelow("like"));
       },
       [](Answers& player) {
         player.OpenProfile();
         player.OpenPhoto();
       },
       [](Answers& player) {
         if (player.Find<PhotoTileComponent>()->Photo()->IsLiked) {
           player.visitor->Tap(*player.Find<PhotoViewScreen>()->GetNode().FindBelow("like"));
         }
       }},
      {"/api/v1/chats/sendReaction", beFriend, toChat,
       [](Answers& player) {
         // An empty chat isn't enough to send again: with two touches in quick succession the
         // first reaction is still on its way.
         if (player.Service<ChatsService>().Chat().Messages.empty() && (!player.sending || player.sending->IsDone())) {
           const auto& smiles = player.Service<CollectionsService>().Collections().Smiles.All;
           player.sending =
               player.Service<ChatsService>().SendMessage(5, data::ChatMessageType::Reaction, smiles.at(0)->Id);
         }
       }},
      {"/api/v1/quarn/lobby/play", {}, Nothing, [](Answers& player) { player.Play(); }},
      {"/api/v1/quarn/lobby/createRoomAndInvitePlayer", beFriend, Nothing,
       [](Answers& player) {
         if (!player.IsAtTable()) {
           Start(player.Service<GameRoomActions>().PlayWith(5));
         }
       }},
      {"/api/v1/lobby/{}/enter", beFriend, toInvites, [](Answers& player) { player.Tap("accept"); }},
      {"/api/v1/lobby/rejectInvite", beFriend, toInvites, [](Answers& player) { player.Tap("reject"); }},
      {"/game/{}/exit",
       {},
       toTable,
       [](Answers& player) {
         if (player.IsAtTable()) {
           player.Await(player.Service<GameRoomActions>().ExitRoom());
         }
       }},
      {"/api/v1/tournaments/rollRewardWheel", {}, toCity, goOn},
      {"/api/v1/tournamentLobby/resumeSeries",
       {},
       toCity,
       goOn,
       {"insert into series (player, city, bet, reward, points) values (100001, 'prague', 100, 400, 50)"}},
      {"/api/v1/tournaments/retryStage",
       {},
       toLostStage,
       [](Answers& player) { player.Tap("payChips"); },
       {"insert into series (player, city, bet, reward, points, status) values (100001, 'prague', 100, 400, 50, 2)"}},
      {"/api/v1/tournaments/exitSeries",
       {},
       toLostStage,
       [](Answers& player) {
         player.Tap("exit");
         player.Live(0.5);
         player.Tap("yes");
       },
       {"insert into series (player, city, bet, reward, points, status) values (100001, 'prague', 100, 400, 50, 2)"}},
      {"/api/v1/tournaments/selectTrophy",
       {},
       toCity,
       [](Answers& player) {
         if (player.Self().SelectedTrophy.CityId.empty()) {
           Start(player.Service<TournamentsService>().SelectTrophy("prague"));
         }
       },
       {"insert into city_points values (100001, 'prague', 60)"}},
      {"/api/v1/tournaments/deselectTrophy",
       {},
       toCity,
       [](Answers& player) {
         if (!player.Self().SelectedTrophy.CityId.empty()) {
           Start(player.Service<TournamentsService>().DeselectTrophy());
         }
       },
       {"insert into city_points values (100001, 'prague', 60)",
        "insert into shown_trophies values (100001, 'prague')"}},
      {"/api/v1/auth/deleteAccount",
       {},
       Nothing,
       [](Answers& player) {
         // Without the lobby, as after the account is deleted, there is no Service to ask.
         if (player.Find<LobbyScreen>()) {
           Start(player.Service<AuthService>().DeleteAccount());
         }
       }},
      {"/api/v1/social/processMail/{}",
       [](Answers& player) {
         player.Control("mail", R"({"playerId":100001,"type":5,"rewards":[{"currency":"Chips","amount":50}],
                                    "payload":{"header":"Hello","body":"A present","buttonText":"Take it"}})");
       },
       Nothing, [](Answers& player) { player.TapWords("Take it"); }},
  };
}

/// Changes of which the client hears only from the hub, which is away meanwhile.
class News : public Answers {
 protected:
  void MissAll() {
    // The socket must be refused before the line is dropped, or the client could connect again and
    // hear what follows. The last Change lets it back in.
    Change(R"({"faults":[{"path":"/socialSocket","status":503}]})");
    Control("hub", R"({"hub":"/social","method":"drop"})");
    // Answers the request that prepare in Places has sent to 7; 5 is already a friend from there.
    Let(7, "accept");
    Let(8, "ask");
    Let(5, "gift");
    Let(5, "invite");
    Pay("Chips", 1000);
    Pay("Tickets", 7);
    Control("vip", R"({"playerId":100001,"seconds":86400})");
    Control("league", R"({"playerId":100001,"amount":120})");
    Change(R"({"faults":[]})");
  }
};

TEST_P(News, AreThereAfterABreak) {
  Prepare();
  Begin();
  // Comes after Begin, which sends Calm with its 0 for the season. 604800 seconds are seven days.
  Change(R"({"seasonSeconds":604800})");
  StartClient();
  GetParam().reach(*this);
  Settle();
  MissAll();
  Look now = Settle();
  // The new start has its state from the service, so a difference is news that the running client
  // has missed.
  StartClient();
  GetParam().reach(*this);
  Compare(now, Settle(), "against a new start");
}

std::vector<Row> Places() {
  auto prepare = [](Answers& player) {
    player.Befriend(5);
    player.Await(player.Service<SocialService>().RequestFriendship({.Id = 7}));
  };
  return {
      {"lobby", prepare, Nothing},
      {"chats", prepare, [](Answers& player) { player.OpenChats(); }},
      {"chat", prepare, [](Answers& player) { player.OpenChat(5); }},
      {"invites", prepare, [](Answers& player) { player.OpenInvites(); }},
      {"hats", prepare, [](Answers& player) { player.OpenHats(); }},
      {"league", prepare,
       [](Answers& player) {
         player.Tap("leagueToggle");
         player.Settle();
       }},
      {"city", prepare, [](Answers& player) { player.OpenCity(); }},
      {"profile", prepare, [](Answers& player) { player.OpenProfileOf(7); }},
  };
}

/// Nobody waits for these, or sees anything else after them.
const std::set<std::string> Unseen = {
    "/analytics/batchEvents",
    "/api/v1/auth/bindWithAccountCheck",  // which tells the same at the second time
    "/api/v1/auth/refresh",               // so do all ways to sign in
    "/api/v1/auth/signIn",
    "/api/v1/auth/signInFromAnotherAccount",
    "/api/v1/chats/readChat",
    "/api/v1/lobby/claimNewAvailableBet",
    "/api/v1/notifications/settings/firebase/add",
    "/api/v1/notifications/settings/firebase/updateToken",
    "/api/v1/offers/lobby/markAsSeen/{}",
    "/api/v1/offers/lobby/reject/{}",
    "/api/v1/player/updateClientSettings",  // which is kept until the service has it
    "/api/v1/tableInvites/readTableInvites",
    "/api/v1/tutorial/completeStep",
};

class Changes : public AppTest {};

TEST_F(Changes, AllHaveARow) {
  std::set<std::string> known = Unseen;
  for (const Row& row : AllRows()) {
    known.insert(row.path);
  }
  // The service itself lists the paths that change something, so a new one fails here until it has
  // a row in AllRows or a place in Unseen.
  auto changes = json::FromText<std::vector<std::string>>(AskControl("GET", "changes").body, json::Plain);
  EXPECT_FALSE(changes->empty());
  for (std::string path : *changes) {
    RE2::Replace(&path, "/domino/", "/quarn/");  // as both games go the same ways
    EXPECT_TRUE(known.contains(path)) << path << " changes something: say here what the player sees of it";
  }
}

/// The last word of the path that is none of the player.
std::string NameOf(const std::string& path) {
  std::string name;
  // Gives enter for /api/v1/lobby/{}/enter and claim for /api/v1/offers/lobby/claim/{}. The names
  // have to differ between rows, as gtest refuses a name that comes twice in a suite.
  RE2::PartialMatch(path, "(\\w+)(?:/{})?$", &name);
  return name;
}

INSTANTIATE_TEST_SUITE_P(All, Answers, testing::ValuesIn(AllRows()),
                         [](const auto& info) { return NameOf(info.param.path); });

INSTANTIATE_TEST_SUITE_P(All, News, testing::ValuesIn(Places()), [](const auto& info) { return info.param.path; });

bool IsKnown(const std::string& name) {
  auto isIt = [&name](const Row& row) { return NameOf("/" + row.path) == name; };
  return std::ranges::any_of(AllRows(), isIt) || std::ranges::any_of(Places(), isIt);
}

/// Some from all over the table, and one of the places.
std::string Sample(std::size_t count) {
  std::vector<Row> rows = AllRows();
  std::string sample = "chats";
  for (std::size_t i = 0; i < count; ++i) {
    sample += ":*/" + NameOf(rows[i * rows.size() / count].path);
  }
  return sample;
}

}  // namespace

}  // namespace client

int main(int count, char** arguments) {
  // Has to come before arguments is read, as it takes the flags of gtest out and leaves the COUNT
  // or NAME.
  testing::InitGoogleTest(&count, arguments);
  std::string wanted = count > 1 ? arguments[1] : "";
  if (RE2::FullMatch(wanted, "\\d+")) {
    wanted = client::Sample(std::stoul(wanted));
  } else if (!wanted.empty() && !client::IsKnown(wanted)) {
    // A filter that fits no row would otherwise run just Changes and pass.
    std::cerr << "There is no row with the name " << wanted << '\n';
    return 1;
  }
  if (!wanted.empty()) {
    GTEST_FLAG_SET(filter, "Changes.*:*/" + wanted);
  }
  return RUN_ALL_TESTS();
}
