// Tests every player action that changes data, with requests and responses that are lost, late or outdated. The client
// must end up in the same state as without the fault. Also tests some screens after a lost hub connection.
//
// Usage: faulty_responses [COUNT | NAME]. Without an argument, everything is tested. Each action is a separate test, so
// that GTEST_TOTAL_SHARDS can distribute them.

#include <fmt/format.h>
#include <re2/re2.h>

#include <iostream>
#include <set>

#include "app/app_test.h"
#include "app/fake_file_picker.h"
#include "competitions/tournaments/city_mode_container.h"
#include "competitions/tournaments/tournament_reward_wheel_popup.h"
#include "competitions/tournaments/tournaments_service.h"
#include "economy/wallet/currency_particles_popup.h"
#include "lobby/lobby_screen.h"
#include "matchmaking/table_widget.h"
#include "net/hubs/social_socket_actions.h"
#include "net/hubs/social_socket_service.h"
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

// Performs each player action once without a fault and then under several faults, and compares
// snapshots of what the client shows. Prepare() saves the data that an action needs, and RunCase()
// restores it, opens the screen, injects the fault, acts and takes snapshots at once, after a
// revisit and, where needed, after a restart. MissedEvents uses the same steps to compare a client
// that lost its hub connection with a restarted one. MutatingCalls checks that the routes the
// service reports as changing data are covered or listed as exceptions. The main function turns
// its argument into a test filter.
class FaultyResponses;

/// A player action that changes data in the service.
struct PlayerAction {
  // For an action, it also selects the request to fail and gives the test its name. In
  // AllScreens() it is merely the name of the screen.
  std::string path;                                         // path of the request, as in the service's routes
  std::function<void(FaultyResponses& player)> prepare{};   // sets up what the action needs
  // Called without a check, so an action that starts in the lobby has to use DoNothing.
  std::function<void(FaultyResponses& player)> navigate{};  // goes from the lobby to the right screen
  // May run more than once in a case, so it must do nothing when its effect is already visible.
  // MissedEvents does not call it.
  std::function<void(FaultyResponses& player)> perform{};   // performs the action, if it is still possible
  // Runs after prepare, while the service is stopped.
  std::vector<const char*> setupSql{};                      // changes the service's database, to save time
};

/// The visible texts and controls, and the player's balances.
using Snapshot = std::vector<std::string>;

/// A way in which the request can fail.
struct FaultCase {
  const char* name;
  // JSON members that InjectFault() appends inside the fault's object, so the text starts with a
  // comma.
  std::string fault{};
  int performCount = 1;            // how often to perform the action in quick succession
  bool hasStaleResponses = false;  // queries are sent before the action, and their responses arrive after it
  // Whether the client is expected to notice the success by itself. If not, RunCase() may perform
  // the action again, and additional toasts are allowed.
  bool isConfirmed = true;
  bool isLost = false;        // the response never arrives, so the state after a restart is checked, too
  // Has to exceed requestTimeoutSeconds if the client is to give up before the request arrives.
  double transitSeconds = 0;  // delay before the request reaches the service
};

class FaultyResponses : public AppTest, public testing::WithParamInterface<PlayerAction> {
 public:
  FaultyResponses() {
    // The delays of the fault cases are chosen around this value: 2.5 and 4 seconds both lie
    // beyond it.
    requestTimeoutSeconds = 2;
    width = 270;  // small, because drawing takes most of the time
    height = 480;
    FakeFilePicker::SavePhoto(_photo);
  }
  ~FaultyResponses() override { End(); }

  using AppTest::app;
  using AppTest::Control;
  using AppTest::driver;
  using AppTest::TryControl;

  // Keeps a repeated action from typing the message into the field a second time. RunCase() resets
  // it for each run.
  bool hasTypedText = false;
  // The reaction being sent, kept so that a repeated action can tell whether the earlier one is
  // still running.
  std::optional<Task<bool>> reactionTask;

  Stage& GetStage() { return app->GetStage(); }

  template <class T>
  T* Find() {
    return GetStage().Root().FindInTree<T>();
  }

  template <class T>
  T& Service() {
    // Takes the service from the scope of the lobby or, without a lobby, from that of the game.
    // One of the two screens must exist, so callers that can run after a logout check this first.
    auto* lobby = Find<LobbyScreen>();
    return (lobby ? lobby->GetScope() : Find<BaseGameScreen>()->GetScope())->template Get<T>();
  }

  // Returns the first shown control with this name, or null. Disabled controls count only if
  // mustBeUsable is false, which tells whether a dialog is open even before its buttons work.
  ui::Control* FindControl(std::string_view name, bool mustBeUsable = true) {
    for (ui::Control* control : GetStage().FindAll<ui::Control>()) {
      if (control->GetNode().Name() == name && control->GetNode().IsShown() &&
          (control->IsInteractable() || !mustBeUsable)) {
        return control;
      }
    }
    return nullptr;
  }

  // A missing or disabled control is no error but gives false. Actions rely on this when they are
  // repeated after the screen has changed.
  bool Tap(std::string_view name) {
    ui::Control* control = FindControl(name);
    if (control) {
      driver->Tap(*control);
    }
    return control;
  }

  void TapText(std::string_view text) {
    if (driver->IsVisible(text)) {
      driver->Tap(driver->Find(text));
    }
  }

  template <class T>
  void Await(Task<T> task) {
    // The task proceeds only while the app is stepped, so this loop drives the app until the task
    // is done.
    while (!task.IsDone()) {
      AdvanceTime(0.02);
    }
  }

  void PerformBotAction(std::int64_t botId, const std::string& action) {
    // Doubled braces are literal ones in fmt, so only the single pairs are filled in.
    Control("acquaintance", fmt::format(R"({{"from":{},"playerId":100001,"what":"{}"}})", botId, action));
  }
  // Lets the bot ask and accepts through the service, without using the screens. The lobby or a
  // table must be open.
  void Befriend(std::int64_t id) {
    PerformBotAction(id, "ask");
    Await(Service<SocialService>().AcceptFriendship({.Id = id, .Name = "Friend"}));
  }
  void Pay(const char* currency, std::int64_t amount) {
    Control("pay", fmt::format(R"({{"playerId":100001,"currency":"{}","amount":{}}})", currency, amount));
  }
  void OpenChats() {
    Tap("socialToggle");
    AdvanceTime(0.5);
    Tap("chatsToggle");
    WaitUntilSettled();
  }
  void OpenChat(std::int64_t id) {
    Service<IPlayerChats>().OpenChatWithPlayer({.Id = id, .Name = "Friend"});
    WaitUntilSettled();
  }
  void OpenHats() {
    Tap("collectionsToggle");
    AdvanceTime(0.5);
    TapText("Hats");
    WaitUntilSettled();
  }
  void OpenProfile() {
    while (Find<ActionResultPopup>()) {  // it covers the button
      AdvanceTime(0.1);
    }
    Tap("openProfile");
    driver->WaitFor("games won");
    WaitUntilSettled();
  }
  // Lends the player's badge to somebody else for one tap, which opens that player's profile
  // without a way through other screens.
  void OpenProfileOf(std::int64_t id) {
    auto& badge = *Find<PlayerInfoComponentWithProfileButton>();
    badge.SetPlayer({.Id = id, .Name = "Somebody"});
    driver->Tap(*badge.GetNode().FindInTree("openProfile"));
    driver->WaitFor("games won");
    // Without this, the badge would go on showing the other player and end up in the snapshots.
    badge.SetPlayer(Service<PlayerProfileService>().GetPlayerPublic());
    WaitUntilSettled();
  }
  void AddAvatar() {
    OpenProfile();
    Tap("addPhoto");
    ConfirmCrop();
  }
  void ConfirmCrop() {
    driver->WaitFor("Which part shall we show?");
    AdvanceTime(0.3);
    Tap("done");
    WaitUntilSettled();
  }
  void OpenPhoto() {
    driver->Tap(*Find<PhotoTileComponent>()->GetNode().FindInTree("openPhoto"));
    AdvanceTime(0.7);
  }
  void ChooseInPhotoMenu(std::string_view name) {
    if (!Find<PhotoViewScreen>()) {
      OpenPhoto();
    }
    // The viewer can close while time advances, so a weak reference is checked again before the
    // choice is looked up. A choice that is missing or hidden is skipped.
    if (WeakRef<PhotoViewScreen> viewer = Find<PhotoViewScreen>()) {
      driver->Tap(*viewer->GetNode().FindInTree("openMenu"));
      AdvanceTime(0.3);
      if (Node* choice = viewer ? viewer->GetNode().FindInTree(name) : nullptr; choice && choice->IsShown()) {
        driver->Tap(*choice);
      }
    }
  }
  void OpenInvites() {
    Tap("socialToggle");
    AdvanceTime(0.5);
    Tap("invitesToggle");
    WaitUntilSettled();
  }
  /// Opens the city. After a series, the list of cities opens on its own, but with a delay.
  void OpenCity() {
    // The list may open by itself between two taps, so each round looks again at what is visible.
    // The text "Recent players" is the sign that the city is open.
    for (int i = 0; i < 5 && !driver->IsVisible("Recent players"); ++i) {
      if (!driver->IsVisible("Prague")) {
        TapText("Tournaments");
        AdvanceTime(1);
      }
      TapText("Prague");
      AdvanceTime(1);
    }
    WaitUntilSettled();
  }

  /// Continues the series of the city, or starts one.
  void ContinueSeries() {
    if (auto* city = Find<CityModeContainerWithBetSlider>()) {
      driver->Tap(*city->GetNode().FindInTree("continue"));
    }
  }
  /// Opens the stage that was lost. Does nothing if the series is over, because that would start another series.
  void OpenLostStage() {
    OpenCity();
    const std::vector<data::City>& cities = Service<TournamentsService>().Cities();
    auto series = std::ranges::find_if(cities, [](const data::City& city) { return city.SeriesProgress.has_value(); });
    if (series == cities.end()) {
      return;
    }
    // Read before the series is continued. Only for a lost stage does the loop below wait until
    // payChips can be used, for at most 100 frames.
    bool isLost = series->SeriesProgress->SeriesStageStatus == data::SeriesStageStatus::Defeated;
    ContinueSeries();
    WaitUntilSettled();
    for (int i = 0; isLost && i < 100 && !FindControl("payChips"); ++i) {
      AdvanceTime(0.1);  // the buttons are disabled at first
    }
  }
  /// Spins the wheel, which may open late and blocks everything else until it has been spun.
  void SpinWheel() {
    // Tap() does nothing while the button is missing or disabled, so the loop simply tries again
    // until the popup has gone.
    while (Find<TournamentRewardWheelPopup>()) {
      Tap("spin");
      AdvanceTime(0.1);
    }
  }
  const data::PlayerProfileData& Self() { return Service<PlayerProfileService>().PlayerProfile(); }
  bool IsAtTable() { return Find<BaseGameScreen>(); }
  void Play() {
    if (!IsAtTable()) {
      TapText("Play");
    }
  }

  void AdvanceTime(double seconds) {
    constexpr double Frame = 0.1;
    // Time passes in whole frames, rounded up: 0.02 seconds still step one frame of 0.1, and 0.25
    // seconds step three.
    for (; seconds > 0; seconds -= Frame) {
      app->Step(Frame);
    }
    // Toasts vanish by themselves and are left out of the snapshots, so their texts are gathered
    // here after each advance. The set merges repeated sightings of the same toast.
    for (ActionResultPopup* toast : GetStage().FindAll<ActionResultPopup>()) {
      toast->GetNode().ForEachInTree<Text>([this](const Text& text) { _toastTexts.insert(text.GetText()); });
    }
  }

  /// Makes the service send one more event and waits for it. All earlier events have arrived by then.
  void WaitForPendingEvents() {
    // Without lobby or table there is no scope to take the socket service from, for example after
    // the account has been deleted.
    if (!Find<LobbyScreen>() && !IsAtTable()) {
      return;
    }
    WeakRef<SocialSocketService> social = &Service<SocialSocketService>();  // destroyed by a logout
    // Shared with the handler, which may stay registered after this method has returned.
    auto hasArrived = std::make_shared<bool>();
    social->On("LastWord", social.Get(), [hasArrived](int) { *hasArrived = true; });
    Control("hub", R"({"hub":"/social","method":"LastWord"})");
    // Also ends when the service is gone or disconnected, since the event could not arrive then.
    while (!*hasArrived && social && social->IsConnected()) {
      AdvanceTime(0.01);
    }
  }

  /// Waits until the client has no pending requests or events, and its state no longer changes.
  Snapshot WaitUntilSettled() {
    constexpr double IntervalSeconds = 0.4;
    constexpr int RequiredStableChecks = 4;
    constexpr int MaxChecks = 200;
    Snapshot snapshot = TakeSnapshot();
    int stableChecks = 0;
    // Any change, pending request or notification sets the count back to 0, so four calm checks in
    // a row are needed.
    for (int i = 0; i < MaxChecks && stableChecks < RequiredStableChecks; ++i) {
      AdvanceTime(IntervalSeconds);
      // Spun before the snapshot is taken, because an open wheel would block the screen in all
      // further checks.
      SpinWheel();
      Snapshot newSnapshot = TakeSnapshot();
      bool isStable = newSnapshot == snapshot && !IsWaiting() && !Find<SocialNotificationPopup>();
      stableChecks = isStable ? stableChecks + 1 : 0;
      // On the first calm check, events still under way are flushed. If they change the screen,
      // the next comparison notices it, the count starts over and the flush is repeated.
      if (stableChecks == 1) {
        WaitForPendingEvents();
      }
      snapshot = std::move(newSnapshot);
    }
    // This check does not stop the test: the last snapshot is returned and compared anyway.
    EXPECT_EQ(stableChecks, RequiredStableChecks) << "the screen keeps changing";
    return snapshot;
  }

 protected:
  struct Outcome {
    Snapshot afterAction;
    Snapshot afterRevisit;  // after going to the lobby and back
    Snapshot afterRestart;  // after a restart of the client
    std::set<std::string> toastTexts;
  };

  Snapshot TakeSnapshot() {
    Snapshot snapshot;
    // Self() needs the scope of one of these screens, so this state is described by a fixed line
    // instead.
    if (!Find<LobbyScreen>() && !IsAtTable()) {
      return {"neither lobby nor table"};
    }
    const data::PlayerProfileData& player = Self();
    snapshot.push_back("player: " + player.Name + (player.Avatar.empty() ? "" : " with a picture"));
    snapshot.push_back("hat: " + player.HatId + ", trophy: " + player.SelectedTrophy.CityId);
    snapshot.push_back(fmt::format("balances: {} {}", player.Wallet.Chips, player.Wallet.Tickets));
    // Of a table, only its presence is recorded, as the course of a game is not what the runs are
    // compared by.
    if (IsAtTable()) {
      snapshot.emplace_back("at a table");
      return snapshot;
    }
    auto add = [&](const Node& node, const std::string& details) {
      // Leaves out what can differ between two equal runs: random texts, the table widgets, and
      // popups that come and go.
      bool isRandom = node.Name() == "rules" || node.Name() == "betReward";
      if (!isRandom && node.IsShown() && !node.FindAncestor<TableWidget>() && !node.FindAncestor<ActionResultPopup>() &&
          !node.FindAncestor<CurrencyParticlesPopup>()) {
        snapshot.push_back(node.Name() + details);
      }
    };
    // Times depend on when the snapshot is taken. "12:05" and "1:02:03" become TIME, and "2d 5h"
    // becomes TIME TIME, so a running countdown is no difference.
    static const RE2 TimePattern(R"(\d+:\d\d(:\d\d)?|\d+[dhms]\b)");
    GetStage().Root().ForEachInTree<Text>([&](Text& text) {
      std::string content = text.GetText();
      RE2::GlobalReplace(&content, TimePattern, "TIME");
      if (!content.empty()) {
        add(text.GetNode(), ": " + content);
      }
    });
    for (ui::Control* control : GetStage().FindAll<ui::Control>()) {
      if (!control->GetNode().Name().empty()) {
        // Records whether the control can be used, as in "buy on" or "buy off", so a button that
        // stays disabled shows up as a difference.
        add(control->GetNode(), control->IsInteractable() ? " on" : " off");
      }
    }
    // Sorted, so that the order in which the nodes were found does not count as a difference.
    std::ranges::sort(snapshot);
    return snapshot;
  }

  void StartClient() {
    Start([this](Scope& scope) { scope.Singleton<FakeFilePicker>(_photo).As<device::FilePicker>(); });
    // The client may also start at a table, if the player was still sitting at one.
    for (int i = 0; i < 1000 && !Find<LobbyScreen>() && !IsAtTable(); ++i) {
      AdvanceTime(0.1);
    }
    WaitUntilSettled();
  }

  void StopService() {
    // The client ends before the server it talks to. The port is remembered for the next server,
    // and kept if the service is already stopped.
    End();
    _port = server ? server->Port() : _port;
    server.reset();
  }

  void Copy(const std::filesystem::path& from, const std::filesystem::path& to) const {
    // Only these two subfolders are copied, since the saved copy itself lies in the same folder.
    // The target is removed first, or files created after saving would survive a restore.
    for (const char* subfolder : {"client", "service"}) {
      std::filesystem::remove_all(to / subfolder);
      std::filesystem::create_directories(to);
      std::filesystem::copy(from / subfolder, to / subfolder, std::filesystem::copy_options::recursive);
    }
  }

  // Runs once per test. The client performs the prepare step against the live service; then both
  // are stopped, so that the SQL statements and the copy work on files that are no longer in use.
  void Prepare() {
    ConfigureService(CalmConditions);
    StartClient();
    if (GetParam().prepare) {
      GetParam().prepare(*this);
      WaitUntilSettled();
    }
    StopService();
    for (const char* statement : GetParam().setupSql) {
      service::Database(folder / "service" / "accounts.db").Run(statement);
    }
    Copy(folder / "", folder / "before");
  }

  /// Restarts the service with the data that Prepare() has saved.
  void RestorePreparedState() {
    // Files may be replaced only while nothing uses them, so the service stops first. The new
    // server gets the old port and has to be given the calm conditions again.
    StopService();
    Copy(folder / "before", folder / "");
    server.emplace(network, MakeRoutes(), _port);
    ConfigureService(CalmConditions);
  }

  void ReturnToLobby() {
    // Leaving the table comes first, as the dialogs and screens are closed only afterwards. Both
    // loops are limited, so a screen that does not close cannot hang the test.
    for (int i = 0; i < 10 && IsAtTable(); ++i) {
      Await(Service<GameRoomActions>().ExitRoom());
      AdvanceTime(0.5);
    }
    for (int i = 0; i < 8 && (FindControl("close") || FindControl("back") || FindControl("background")); ++i) {
      app->OnKey(device::Key::Back, false, false);
      AdvanceTime(0.5);
    }
  }

  void InjectFault(const FaultCase& faultCase) {
    // The fault of the action must stay first in the list, because HasCallArrived() looks at entry
    // 0. It applies once, so a second try by the client gets through.
    std::string faults = fmt::format(R"({{"path":"{}","times":1,"way":{}{}}})", GetParam().path,
                                     faultCase.transitSeconds, faultCase.fault);
    if (faultCase.hasStaleResponses) {
      faults += R"(,{"path":"/api/v1/offers/lobby/"},{"path":"/api/v1/collections/getC","delay":0.3})";
      for (const char* request :
           {"offers/lobby", "chats/get", "player/profile", "auth/player", "tournaments/get", "friends/get"}) {
        faults += fmt::format(R"(,{{"path":"/api/v1/{}","delay":0.3}})", request);
      }
    }
    ConfigureService(R"({"faults":[)" + faults + "]}");
    if (faultCase.hasStaleResponses) {
      // Makes the client send its queries now. The short advance lets them leave before the
      // action, while their responses are held back by 0.3 seconds and arrive after it.
      Service<SocialSocketActions>().ResyncNeeded.Raise();
      AdvanceTime(0.05);
    }
  }

  /// Returns true if the service has received the request since the last InjectFault().
  bool HasCallArrived() {
    auto conditions =
        json::FromText<service::ServiceSettings>(SendControlRequest("GET", "situation").body, json::HubPayloads);
    // The fault starts with one use, and 0 means that a request has consumed it. This has to be
    // asked before the faults are replaced by an empty list, which has no entry 0.
    return conditions->Faults.at(0).Times == 0;
  }

  /// If the action was neither confirmed nor visible, performs it once more, as a player would.
  Outcome RunCase(const FaultCase& faultCase, const Outcome* baseline = nullptr) {
    // Each run starts from the saved data, so it cannot see what an earlier run has changed.
    RestorePreparedState();
    StartClient();
    GetParam().navigate(*this);
    // Injected after navigate(), so that requests made on the way to the screen do not use up the
    // fault.
    InjectFault(faultCase);
    _toastTexts.clear();
    hasTypedText = false;
    for (int i = 0; i < faultCase.performCount; ++i) {
      GetParam().perform(*this);
    }
    Outcome outcome{.afterAction = WaitUntilSettled()};
    // Without this, an action that sends nothing would pass all fault cases untested.
    EXPECT_TRUE(HasCallArrived()) << "the service has received no request";
    // Copied now, so that toasts of a second try or of the revisit do not count.
    outcome.toastTexts = _toastTexts;
    // Only a fault that the client cannot see through allows another try, and only if the screen
    // differs from the one without a fault.
    if (baseline && outcome.afterAction != baseline->afterAction && !faultCase.isConfirmed) {
      GetParam().perform(*this);
      outcome.afterAction = WaitUntilSettled();
    }
    if (faultCase.transitSeconds > 0) {  // the client has timed out, but the request is still on its way
      // With 4 seconds of transit and a timeout of 2, the network advances by another 2 seconds,
      // which delivers the request that the client has already given up.
      network.Advance(faultCase.transitSeconds - requestTimeoutSeconds);
    }
    // The revisit and the restart show what the client loads from a service that works again.
    ConfigureService(R"({"faults":[]})");
    ReturnToLobby();
    GetParam().navigate(*this);
    outcome.afterRevisit = WaitUntilSettled();
    // The run without a fault always restarts, since its result is what the lost cases are
    // compared with.
    if (!baseline || faultCase.isLost) {  // otherwise the other snapshots are enough
      StartClient();
      GetParam().navigate(*this);
      outcome.afterRestart = WaitUntilSettled();
    }
    return outcome;
  }

  /// Reports missing lines with a - and unexpected ones with a +.
  static void Compare(const Snapshot& actual, const Snapshot& expected, const char* context) {
    Snapshot lines;
    std::ranges::set_difference(expected, actual, std::back_inserter(lines));
    // Remembers where the missing lines end. If a and b are expected and b and c are there, the
    // lines are a and c with missing at 1, which gives "- a" and "+ c".
    auto missing = lines.size();
    std::ranges::set_difference(actual, expected, std::back_inserter(lines));
    std::string differences;
    for (std::size_t i = 0; i < lines.size(); ++i) {
      differences += (i < missing ? "\n  - " : "\n  + ") + lines[i];
    }
    EXPECT_TRUE(differences.empty()) << context << differences;
  }

 private:
  /// True if a coroutine is waiting in a file whose path contains `pathPart`.
  static bool IsWaitingIn(std::string_view pathPart) {
    // Recognizes what the client waits for by the source file in which a coroutine of the current
    // loop is suspended.
    return std::ranges::any_of(Loop::Current().UnfinishedCoroutines(),
                               [pathPart](const std::source_location& location) {
                                 return std::string_view(location.file_name()).find(pathPart) != std::string_view::npos;
                               });
  }

  /// True if the client is waiting for the service, or for a delay before its next request.
  static bool IsWaiting() {
    // These are parts of source paths. If such a file is moved or renamed, its requests are no
    // longer noticed, and WaitUntilSettled() may return too early.
    return IsWaitingIn("rest_http_client") || IsWaitingIn("engine/net") || IsWaitingIn("src/room") ||
           IsWaitingIn("task_helper") || IsWaitingIn("refresher");
  }

  // Switches off what would happen without the player's doing, such as whims of the opponents,
  // changing tables and offers, so that two runs differ only by the fault.
  static constexpr const char* CalmConditions =
      R"({"opponentWhims":0,"tableChanges":0,"doOffersComeUp":false,"opponentDelay":1000,"readyTime":1000,"seasonSeconds":0})";

  std::string _photo = folder / "photo.png";
  // Stays 0 until StopService() has seen the first server.
  std::uint16_t _port = 0;
  std::set<std::string> _toastTexts;
};

TEST_P(FaultyResponses, LeadToTheSameState) {
  Prepare();
  Outcome baseline = RunCase({"no fault"});
  // Checks the test itself: if a restart changes the picture even without a fault, the comparisons
  // below would mean little.
  Compare(baseline.afterRestart, baseline.afterRevisit, "after a restart, though there was no fault");
  // The positional values are the name, the fault, the number of performances, hasStaleResponses
  // and isConfirmed. The late response comes 2.5 seconds after a request that times out after 2,
  // and the action is performed twice. The lost request and the one arriving late are the two
  // cases where the player may have to try again.
  for (const FaultCase& faultCase : {
           FaultCase{.name = "lost response", .fault = R"(,"isCut":true)", .isLost = true},
           {"late response, repeated action", R"(,"delay":2.5)", 2},
           {"lost request", R"(,"isLost":true)", 1, false, false},
           {"older responses arriving late", "", 1, true},
           {.name = "request arriving after the timeout", .isConfirmed = false, .isLost = true, .transitSeconds = 4},
       }) {
    SCOPED_TRACE(faultCase.name);
    Outcome outcome = RunCase(faultCase, &baseline);
    Compare(outcome.afterAction, baseline.afterAction, "right after the action");
    Compare(outcome.afterRevisit, baseline.afterRevisit, "after returning to the screen");
    if (faultCase.isLost) {
      // Other cases skip the restart, so their afterRestart is empty and must not be compared.
      Compare(outcome.afterRestart, baseline.afterRestart, "after a restart, so the data of the service is wrong");
    }
    // Toasts that also appear without a fault belong to the action; what remains is caused by the
    // fault.
    std::erase_if(outcome.toastTexts,
                  [&baseline](const std::string& text) { return baseline.toastTexts.contains(text); });
    if (faultCase.isConfirmed) {
      EXPECT_EQ(fmt::format("{}", fmt::join(outcome.toastTexts, "\n")), "")
          << "the action succeeded, so no error may be shown";
    }
  }
}

void DoNothing(FaultyResponses&) {}

// Lists the actions with their steps. The perform functions run again in the repeat cases, so they
// either look at the current state first or rely on Tap() and TapText() ignoring what is not
// there.
std::vector<PlayerAction> AllPlayerActions() {
  auto toProfile = [](FaultyResponses& player) { player.OpenProfile(); };
  auto toHats = [](FaultyResponses& player) { player.OpenHats(); };
  auto toChats = [](FaultyResponses& player) { player.OpenChats(); };
  auto toChat = [](FaultyResponses& player) { player.OpenChat(5); };
  auto toOtherProfile = [](FaultyResponses& player) { player.OpenProfileOf(7); };
  auto toTable = [](FaultyResponses& player) {
    player.Play();
    player.WaitUntilSettled();
  };
  auto toInvites = [](FaultyResponses& player) {
    player.WaitUntilSettled();  // only players in the lobby are invited
    player.TryControl("acquaintance", R"({"from":5,"playerId":100001,"what":"invite"})");  // may be rejected
    player.OpenInvites();
  };
  auto toCity = [](FaultyResponses& player) { player.OpenCity(); };
  auto continueSeries = [](FaultyResponses& player) { player.ContinueSeries(); };
  auto toLostStage = [](FaultyResponses& player) { player.OpenLostStage(); };
  auto befriend = [](FaultyResponses& player) { player.Befriend(5); };
  auto receiveFriendRequest = [](FaultyResponses& player) { player.PerformBotAction(5, "ask"); };
  auto addAvatar = [](FaultyResponses& player) { player.AddAvatar(); };
  return {
      {"/api/v1/collections/purchase",
       {},
       toHats,
       [](FaultyResponses& player) {
         Node& card = player.driver->Find("Sun hat").FindAncestor<Toggle>()->GetNode();
         // Once the button is hidden, there is nothing left to buy, and a repeated action must not
         // tap it.
         if (!card.FindInTree("buy")->IsShown()) {
           return;
         }
         if (!card.Find<Toggle>()->IsOn()) {
           player.driver->Tap(card);
         }
         player.driver->Tap(*card.FindInTree("buy"));
       }},
      {"/api/v1/collections/setHat",
       [](FaultyResponses& player) {
         auto& collections = player.Service<CollectionsService>();
         player.Await(collections.Buy(data::CollectionItemType::Hat, "hat-sun_hat"));
         player.Await(collections.SetHat("hat-sun_hat"));
       },
       toHats,
       [](FaultyResponses& player) {
         // The hat was put on by the prepare step, so the action takes it off. An empty HatId
         // means that this has already happened.
         if (player.Self().HatId.empty()) {
           return;
         }
         Node& card = player.driver->Find("Sun hat").FindAncestor<HatShopItem>()->GetNode();
         if (!card.FindInTree("equip")->IsShown()) {
           player.driver->Tap(*player.driver->Find("Sun hat").FindAncestor<Toggle>());
         }
         player.driver->Tap(*card.FindInTree("equip"));
       }},
      {"/api/v1/gifts/send",
       [](FaultyResponses& player) {
         player.Befriend(5);
         player.Pay("Tickets", 100);
       },
       toChat,
       [](FaultyResponses& player) {
         // After a first try the gifts may still be open, and then the button that opens them is
         // not tapped again.
         if (!player.Find<ShopGiftComponent>()) {
           player.Tap("gift");
           player.WaitUntilSettled();
         }
         if (auto* gift = player.Find<ShopGiftComponent>()) {
           player.driver->Tap(*gift->GetNode().FindInTree("buy"));
         }
       }},
      {"/api/v1/friends/requestFriendship",
       {},
       toOtherProfile,
       [](FaultyResponses& player) { player.Tap("addFriend"); }},
      {"/api/v1/friends/acceptFriendship", receiveFriendRequest, toChats,
       [](FaultyResponses& player) { player.Tap("accept"); }},
      {"/api/v1/friends/rejectFriendship", receiveFriendRequest, toChats,
       [](FaultyResponses& player) {
         if (player.Tap("reject")) {
           player.AdvanceTime(5);  // the rejection can be undone until then
         }
       }},
      {"/api/v1/friends/abortFriendship", [](FaultyResponses& player) { player.Befriend(7); }, toOtherProfile,
       [](FaultyResponses& player) {
         player.Tap("unfriend");
         player.AdvanceTime(0.5);
         player.TapText("Remove");
       }},
      {"/api/v1/friends/cancelFriendRequest",
       [](FaultyResponses& player) { player.Await(player.Service<SocialService>().RequestFriendship({.Id = 7})); },
       toOtherProfile,
       [](FaultyResponses& player) {
         player.Tap("cancelRequest");
         player.AdvanceTime(0.5);
         player.TapText("Remove");
       }},
      {"/api/v1/chats/sendTextMessage", befriend, toChat,
       [](FaultyResponses& player) {
         // A visible message means that the text was sent. If it was not, a second try finds the
         // text still in the field and only taps send.
         if (player.Service<ChatsService>().Chat().Messages.empty()) {
           if (!std::exchange(player.hasTypedText, true)) {
             player.Tap("field");
             player.app->OnText("Hello");
           }
           player.Tap("send");
         }
       }},
      {"/api/v1/chats/clearChat",
       [](FaultyResponses& player) {
         player.Befriend(5);
         player.Await(player.Service<ChatsService>().SendMessage(5, data::ChatMessageType::Text, "Hello"));
       },
       toChats,
       [](FaultyResponses& player) {
         // Looks for the button even while it is disabled: if the question is already open, the
         // way through the menu is skipped.
         if (!player.FindControl("yes", false) && player.Tap("menuButton")) {
           player.AdvanceTime(0.3);
           player.Tap("clear");
           player.AdvanceTime(0.5);
         }
         player.Tap("yes");
       }},
      {"/api/v1/offers/lobby/claim/{}",
       [](FaultyResponses& player) {
         // Brings the balance to exactly 10 by paying the difference, which may be negative: with
         // 1000 chips it pays -990.
         player.Pay("Chips", 10 - player.Self().Wallet.Chips);
       },  // few enough chips for the bankrupt offer
       [](FaultyResponses& player) {
         // Started but not awaited, because the popup has to stay open for the claim button that
         // is tapped later.
         Start(player.Service<OffersService>().ManualShowOfferPopup("bankrupt"));  // logs an error if there is no offer
         player.WaitUntilSettled();
       },
       [](FaultyResponses& player) { player.Tap("claim"); }},
      {"/api/v1/player/changeName",
       {},
       toProfile,
       [](FaultyResponses& player) {
         // An open input field means that the name was typed in an earlier try, so only the
         // confirmation is repeated.
         if (!player.Find<QuarnMobileInput>() && player.Tap("changeName")) {
           player.AdvanceTime(0.3);
           auto& field = *player.Find<QuarnMobileInput>();
           field.Focus();
           // Selects the old name, so that the typed text replaces it.
           field.SelectAll();
           player.app->OnText("Annika");
           player.AdvanceTime(0.1);
         }
         player.Tap("change");
       }},
      {"/api/v1/avatars/changeAvatar",
       {},
       toProfile,
       [](FaultyResponses& player) {
         if (player.Self().Avatar.empty() && player.Tap("addPhoto")) {
           player.ConfirmCrop();
         }
       }},
      {"/api/v1/avatars/selectAvatar",
       [addAvatar](FaultyResponses& player) {
         addAvatar(player);
         // Removes the avatar but leaves the photo in the profile, so there is something to select
         // again.
         player.Await(player.Service<AvatarService>().DeleteAvatarAsync());
       },
       toProfile,
       [](FaultyResponses& player) {
         if (player.Self().Avatar.empty()) {
           player.ChooseInPhotoMenu("setAsAvatar");
           player.ConfirmCrop();
         }
       }},
      {"/api/v1/avatars/addPhoto", addAvatar, toProfile,
       [](FaultyResponses& player) {
         // The prepare step leaves one photo, so two mean that the upload is already visible.
         if (player.GetStage().FindAll<PhotoTileComponent>().size() < 2) {
           player.Tap("addPhoto");
         }
       }},
      {"/api/v1/avatars/deletePhoto",
       [addAvatar](FaultyResponses& player) {
         addAvatar(player);
         player.Tap("addPhoto");
         player.WaitUntilSettled();
       },
       toProfile,
       [](FaultyResponses& player) {
         // Starts with two photos and deletes only while there is more than one, so a repeated
         // action cannot delete the other photo as well.
         if (player.GetStage().FindAll<PhotoTileComponent>().size() > 1) {
           player.ChooseInPhotoMenu("deletePhoto");
         }
       }},
      {"/api/v1/avatars/deleteAvatar", addAvatar, toProfile,
       [](FaultyResponses& player) {
         if (!player.Self().Avatar.empty()) {
           player.ChooseInPhotoMenu("removeAvatar");
         }
       }},
      {"/api/v1/avatars/likes/set", addAvatar,
       [](FaultyResponses& player) {
         player.OpenProfile();
         player.OpenPhoto();
       },
       [](FaultyResponses& player) {
         // The same button sets and removes a like, so tapping it again without this check would
         // undo the action.
         if (!player.Find<PhotoTileComponent>()->Photo()->IsLiked) {
           player.driver->Tap(*player.Find<PhotoViewScreen>()->GetNode().FindInTree("like"));
         }
       }},
      {"/api/v1/avatars/likes/remove",
       [addAvatar](FaultyResponses& player) {
         addAvatar(player);
         player.OpenPhoto();
         player.driver->Tap(*player.Find<PhotoViewScreen>()->GetNode().FindInTree("like"));
       },
       [](FaultyResponses& player) {
         player.OpenProfile();
         player.OpenPhoto();
       },
       [](FaultyResponses& player) {
         if (player.Find<PhotoTileComponent>()->Photo()->IsLiked) {
           player.driver->Tap(*player.Find<PhotoViewScreen>()->GetNode().FindInTree("like"));
         }
       }},
      {"/api/v1/chats/sendReaction", befriend, toChat,
       [](FaultyResponses& player) {
         // The chat can still be empty while the first reaction is on its way, so the running task
         // is checked as well. Otherwise a quick repetition would send two reactions.
         if (player.Service<ChatsService>().Chat().Messages.empty() &&
             (!player.reactionTask || player.reactionTask->IsDone())) {
           const auto& smiles = player.Service<CollectionsService>().Collections().Smiles.All;
           player.reactionTask =
               player.Service<ChatsService>().SendMessage(5, data::ChatMessageType::Reaction, smiles.at(0)->Id);
         }
       }},
      {"/api/v1/quarn/lobby/play", {}, DoNothing, [](FaultyResponses& player) { player.Play(); }},
      {"/api/v1/quarn/lobby/createRoomAndInvitePlayer", befriend, DoNothing,
       [](FaultyResponses& player) {
         if (!player.IsAtTable()) {
           Start(player.Service<GameRoomActions>().PlayWith(5));
         }
       }},
      {"/api/v1/lobby/{}/enter", befriend, toInvites, [](FaultyResponses& player) { player.Tap("accept"); }},
      {"/api/v1/lobby/rejectInvite", befriend, toInvites, [](FaultyResponses& player) { player.Tap("reject"); }},
      {"/game/{}/exit",
       {},
       toTable,
       [](FaultyResponses& player) {
         if (player.IsAtTable()) {
           player.Await(player.Service<GameRoomActions>().ExitRoom());
         }
       }},
      {"/api/v1/tournaments/rollRewardWheel", {}, toCity, continueSeries},
      {"/api/v1/tournamentLobby/resumeSeries",
       {},
       toCity,
       continueSeries,
       {"insert into series (player, city, bet, reward, points) values (100001, 'prague', 100, 400, 50)"}},
      {"/api/v1/tournaments/retryStage",
       {},
       toLostStage,
       [](FaultyResponses& player) { player.Tap("payChips"); },
       {"insert into series (player, city, bet, reward, points, status) values (100001, 'prague', 100, 400, 50, 2)"}},
      {"/api/v1/tournaments/exitSeries",
       {},
       toLostStage,
       [](FaultyResponses& player) {
         player.Tap("exit");
         player.AdvanceTime(0.5);
         player.Tap("yes");
       },
       {"insert into series (player, city, bet, reward, points, status) values (100001, 'prague', 100, 400, 50, 2)"}},
      {"/api/v1/tournaments/selectTrophy",
       {},
       toCity,
       [](FaultyResponses& player) {
         if (player.Self().SelectedTrophy.CityId.empty()) {
           Start(player.Service<TournamentsService>().SelectTrophy("prague"));
         }
       },
       {"insert into city_points values (100001, 'prague', 60)"}},
      {"/api/v1/tournaments/deselectTrophy",
       {},
       toCity,
       [](FaultyResponses& player) {
         if (!player.Self().SelectedTrophy.CityId.empty()) {
           Start(player.Service<TournamentsService>().DeselectTrophy());
         }
       },
       {"insert into city_points values (100001, 'prague', 60)",
        "insert into shown_trophies values (100001, 'prague')"}},
      {"/api/v1/auth/deleteAccount",
       {},
       DoNothing,
       [](FaultyResponses& player) {
         // A successful deletion leaves the lobby, and then there is no scope to take the service
         // from.
         if (player.Find<LobbyScreen>()) {
           Start(player.Service<AuthService>().DeleteAccount());
         }
       }},
      {"/api/v1/social/processMail/{}",
       [](FaultyResponses& player) {
         player.Control("mail", R"({"playerId":100001,"type":5,"rewards":[{"currency":"Chips","amount":50}],
                                    "payload":{"header":"Hello","body":"A present","buttonText":"Take it"}})");
       },
       DoNothing, [](FaultyResponses& player) { player.TapText("Take it"); }},
  };
}

/// Changes that the client only learns about from the hub, made while the hub is disconnected.
class MissedEvents : public FaultyResponses {
 protected:
  void RaiseMissedEvents() {
    // The socket is made to fail before the connection is dropped. In the other order, the client
    // could reconnect at once and receive the events that it is meant to miss.
    ConfigureService(R"({"faults":[{"path":"/socialSocket","status":503}]})");
    Control("hub", R"({"hub":"/social","method":"drop"})");
    PerformBotAction(7, "accept");
    PerformBotAction(8, "ask");
    PerformBotAction(5, "gift");
    PerformBotAction(5, "invite");
    Pay("Chips", 1000);
    Pay("Tickets", 7);
    Control("vip", R"({"playerId":100001,"seconds":86400})");
    Control("league", R"({"playerId":100001,"amount":120})");
    // From here on the client can connect again and has to fetch what it has missed.
    ConfigureService(R"({"faults":[]})");
  }
};

TEST_P(MissedEvents, AreLoadedAfterReconnecting) {
  Prepare();
  RestorePreparedState();
  // Set before the client starts, so that the season is running when it first loads its data.
  ConfigureService(R"({"seasonSeconds":604800})");
  StartClient();
  GetParam().navigate(*this);
  WaitUntilSettled();
  RaiseMissedEvents();
  Snapshot afterReconnect = WaitUntilSettled();
  StartClient();
  // A restarted client loads everything afresh, so its screen is the measure for the one that only
  // reconnected.
  GetParam().navigate(*this);
  Compare(afterReconnect, WaitUntilSettled(), "compared with a restart");
}

std::vector<PlayerAction> AllScreens() {
  // Provides what RaiseMissedEvents() builds on: player 5 is a friend who can send a gift and an
  // invitation, and player 7 has a request that can be accepted.
  auto prepare = [](FaultyResponses& player) {
    player.Befriend(5);
    player.Await(player.Service<SocialService>().RequestFriendship({.Id = 7}));
  };
  return {
      {"lobby", prepare, DoNothing},
      {"chats", prepare, [](FaultyResponses& player) { player.OpenChats(); }},
      {"chat", prepare, [](FaultyResponses& player) { player.OpenChat(5); }},
      {"invites", prepare, [](FaultyResponses& player) { player.OpenInvites(); }},
      {"hats", prepare, [](FaultyResponses& player) { player.OpenHats(); }},
      {"league", prepare,
       [](FaultyResponses& player) {
         player.Tap("leagueToggle");
         player.WaitUntilSettled();
       }},
      {"city", prepare, [](FaultyResponses& player) { player.OpenCity(); }},
      {"profile", prepare, [](FaultyResponses& player) { player.OpenProfileOf(7); }},
  };
}

// Routes that need no action in AllPlayerActions(). A route belongs here only if a lost or
// repeated call makes no difference that the player could see.
const std::set<std::string> CallsWithoutVisibleEffect = {
    "/analytics/batchEvents",
    "/api/v1/auth/bindWithAccountCheck",  // returns the same result when repeated
    "/api/v1/auth/refresh",               // as do all ways to sign in
    "/api/v1/auth/signIn",
    "/api/v1/auth/signInFromAnotherAccount",
    "/api/v1/chats/readChat",
    "/api/v1/lobby/claimNewAvailableBet",
    "/api/v1/notifications/settings/firebase/add",
    "/api/v1/notifications/settings/firebase/updateToken",
    "/api/v1/offers/lobby/markAsSeen/{}",
    "/api/v1/offers/lobby/reject/{}",
    "/api/v1/player/updateClientSettings",  // stored on the device until the service has received them
    "/api/v1/tableInvites/readTableInvites",
    "/api/v1/tutorial/completeStep",
};

class MutatingCalls : public AppTest {};

TEST_F(MutatingCalls, AreAllCovered) {
  // Starts with the exceptions, so that a route counts as covered by either list.
  std::set<std::string> coveredPaths = CallsWithoutVisibleEffect;
  for (const PlayerAction& action : AllPlayerActions()) {
    coveredPaths.insert(action.path);
  }
  auto mutatingCalls = json::FromText<std::vector<std::string>>(SendControlRequest("GET", "changes").body, json::Plain);
  // An empty list would let the loop below pass without checking anything.
  EXPECT_FALSE(mutatingCalls->empty());
  // Each path is copied, because the replacement changes it.
  for (std::string path : *mutatingCalls) {
    RE2::Replace(&path, "/domino/", "/quarn/");  // both games use the same code
    EXPECT_TRUE(coveredPaths.contains(path)) << path << " changes data: add an action that checks what the player sees";
  }
}

/// Returns the last word of the path that is not a placeholder.
std::string GetTestName(const std::string& path) {
  std::string name;
  // "/game/{}/exit" gives "exit", and "/api/v1/offers/lobby/claim/{}" gives "claim". The names
  // must differ between the actions, since GoogleTest does not accept duplicates within a suite.
  RE2::PartialMatch(path, "(\\w+)(?:/{})?$", &name);
  return name;
}

INSTANTIATE_TEST_SUITE_P(All, FaultyResponses, testing::ValuesIn(AllPlayerActions()),
                         [](const auto& info) { return GetTestName(info.param.path); });

INSTANTIATE_TEST_SUITE_P(All, MissedEvents, testing::ValuesIn(AllScreens()),
                         [](const auto& info) { return info.param.path; });

bool HasTest(const std::string& name) {
  // Screen names contain no placeholder and are returned as they are, so one comparison serves
  // both lists.
  auto hasName = [&name](const PlayerAction& action) { return GetTestName("/" + action.path) == name; };
  return std::ranges::any_of(AllPlayerActions(), hasName) || std::ranges::any_of(AllScreens(), hasName);
}

/// Selects `count` actions, spread evenly over the list, and one screen.
std::string MakeSampleFilter(std::size_t count) {
  std::vector<PlayerAction> actions = AllPlayerActions();
  std::string filter = "chats";
  for (std::size_t i = 0; i < count; ++i) {
    // Spaces the indices evenly: for 3 of 33 actions they are 0, 11 and 22, which selects
    // purchase, changeName and enter. A count of 0 leaves only the screen, and one above the size
    // of the list repeats names.
    filter += ":*/" + GetTestName(actions[i * actions.size() / count].path);
  }
  return filter;
}

}  // namespace

}  // namespace client

int main(int count, char** arguments) {
  // Comes first, as it removes GoogleTest's own flags and leaves only the argument of this
  // program.
  testing::InitGoogleTest(&count, arguments);
  std::string testFilter = count > 1 ? arguments[1] : "";
  if (RE2::FullMatch(testFilter, "\\d+")) {
    testFilter = client::MakeSampleFilter(std::stoul(testFilter));
  } else if (!testFilter.empty() && !client::HasTest(testFilter)) {
    // Without this check, a misspelt name would match no action, and the run would pass with only
    // the coverage test.
    std::cerr << "Unknown test case " << testFilter << '\n';
    return 1;
  }
  if (!testFilter.empty()) {
    GTEST_FLAG_SET(filter, "MutatingCalls.*:*/" + testFilter);
  }
  return RUN_ALL_TESTS();
}
