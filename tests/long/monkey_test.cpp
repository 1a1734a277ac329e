// Presses and drags whatever is on the screen, and types text, while the service misbehaves. Usage: monkey_test
// [SECONDS]

#include <iostream>
#include <map>

#include "app/app_test.h"
#include "app/fake_file_picker.h"
#include "engine/core/random.h"
#include "fake_phone.h"
#include "game/screens/surrender_dialog.h"
#include "lobby/lobby_screen.h"
#include "random_buffer_screen.h"

namespace client {

namespace {

using Pressable = ui::Control;

int seconds = 60;

/// Tries all controls, starting with the least tried ones.
class MonkeyTest : public AppTest {
 protected:
  MonkeyTest() {
    width = 360;
    height = 640;
  }
  // Ends the app also when a test stops early. After a full run the test has already called End()
  // itself, so a second call has to do no harm.
  ~MonkeyTest() override { End(); }

  std::unique_ptr<device::Screen> MakeScreen() const override {
    return std::make_unique<RandomBufferScreen>(width, height);
  }

  void StartOnPhone() {
    Start([](Scope& scope) {
      scope.Singleton<device::FakePhone>().As<device::NativeBridge>();
      scope.Singleton<FakeFilePicker>("").As<device::FilePicker>();  // the real one needs a display and a user
    });
  }

  // Keeps a running minimum in one pass: with counts 3, 1, 1 the first control is a candidate
  // until the second clears the list, and the third joins the second. One time in four all counts
  // are taken as 0, so that each reachable control stays a candidate. Returns null if nothing can
  // be pressed.
  Pressable* FindLeastTried() {
    bool isRandomChoice = _random.Integer(0, 4) == 0;  // so that it reaches each screen in more than one way
    std::vector<Pressable*> candidates;
    std::size_t minCount = std::numeric_limits<std::size_t>::max();
    app->GetStage().LayOut();
    app->GetStage().Root().ForEachInTree<Pressable>([&](Pressable& control) {
      if (control.IsInteractable() && CanReach(control)) {
        std::size_t count = isRandomChoice ? 0 : tryCounts[GetPath(control)];
        if (count < minCount) {
          minCount = count;
          candidates.clear();
        }
        if (count == minCount) {
          candidates.push_back(&control);
        }
      }
    });
    return candidates.empty() ? nullptr : candidates[RandomIndex(candidates.size())];
  }

  bool CanReach(const Pressable& control) {
    return control.GetNode().IsShown() && app->GetStage().GetPointerInput().CanPress(control.GetNode());
  }

  // Builds a key from names, such as "Shop/Item/Buy" for the node Buy in the template Item below
  // the template Shop. Pointers would not do, because a screen that is built anew would start from
  // zero. Controls with equal names share one count, so a long list does not use up the tries.
  static std::string GetPath(const Pressable& control) {
    const Node& node = control.GetNode();
    const Node& templateRoot = node.TemplateRoot();
    std::string parentPrefix = templateRoot.Parent() ? templateRoot.Parent()->TemplateRoot().Name() + "/" : "";
    return parentPrefix + templateRoot.Name() + "/" + node.Name();
  }

  void PressLeastTriedControl() {
    Pressable* control = FindLeastTried();
    if (!control) {
      Point size = app->GetStage().Root().Size();
      driver->Tap(Point{_random.Number(0, size.x), _random.Number(0, size.y)});  // outside the open popup
      return;
    }
    std::string name = GetPath(*control);
    if (++tryCounts[name] == 1) {
      std::cout << name << std::endl;
    }
    // Set before the tap, so that the failure messages of ReturnToLobby and of the test name the
    // control that led there.
    lastTriedPath = name;
    // The tap may destroy the control, for example by closing its screen. The raw pointer may be
    // used afterwards only while this reference still holds.
    WeakRef<Pressable> ref(control);
    driver->Tap(control->GetNode());
    if (ref && control->AcceptsText()) {
      app->OnText(Texts[RandomIndex(std::size(Texts))]);
      app->OnKey(device::Key::Enter, true, false);
      app->OnKey(device::Key::Enter, false, false);
    }
  }

  // The distance can be up to 900 in each direction, more than the 360 by 640 of the screen, so
  // drags also end beyond its edges.
  void DragSomewhere() {
    driver->Press(app->GetStage().Root());
    driver->Drag({static_cast<float>(_random.Number(-900, 900)), static_cast<float>(_random.Number(-900, 900))},
                 _random.Number(0.05, 0.5));
    driver->Release();
  }

  void GoBack() {
    app->OnKey(device::Key::Back, true, false);
    app->OnKey(device::Key::Back, false, false);
    driver->Wait(0.5);
  }

  /// True if any control of the lobby itself can be pressed.
  bool IsInLobby() {
    auto* lobby = app->GetStage().Root().FindInTree<LobbyScreen>();
    // Finding the lobby in the tree is not enough, as something else may cover it. One of its
    // controls has to be within reach.
    bool isReachable = false;
    if (lobby) {
      app->GetStage().LayOut();
      lobby->GetNode().ForEachInTree<Pressable>(
          [&](Pressable& control) { isReachable = isReachable || CanReach(control); });
    }
    return isReachable;
  }

  // Tries for up to two minutes to reach the lobby with the means a player has. FAIL() only leaves
  // this method, so the caller has to look at HasFailure() itself.
  void ReturnToLobby() {
    auto end = System::Get().Uptime() + std::chrono::seconds(120);
    for (int i = 0; !IsInLobby(); ++i) {
      if (System::Get().Uptime() > end) {
        driver->SaveScreenshot("pictures/no-way-out.png");
        FAIL() << "can't get back to the lobby; the last control tried was " << lastTriedPath;
      }
      // The dialog is looked for before the flag. If the flag were still visible behind it, the
      // flag would be tapped again and the question never answered.
      if (auto* dialog = app->GetStage().Root().FindInTree<SurrenderDialog>()) {
        driver->Tap(*dialog->GetNode().FindInTree("yes"));
      } else if (driver->IsVisible("🏳")) {
        driver->Tap(driver->Find("🏳"));
      }
      // Passes 0 and 1 go back, 2 and 3 press a control, 4 and 5 go back again. A screen that
      // ignores the back key can thus still be left through its buttons.
      i % 4 < 2 ? GoBack() : PressLeastTriedControl();  // twice in a row, because some screens ask for confirmation
      driver->Wait(0.5);
    }
  }

  void InjectRandomFault() {
    static constexpr const char* Faults[] = {
        R"({"path":"/","times":3,"status":502})",
        R"({"path":"/","times":3,"delay":2})",
        R"({"path":"/","times":2,"status":400,"body":"{\"key\":\"server_error\"}"})",
        R"({"path":"/","times":2,"status":200,"body":"{}"})",
        R"({"path":"/","times":2,"status":200,"body":"[null]"})",
        R"({"isCut":true,"times":3})",
    };
    // One time in three the connections of the hub drop; otherwise one of the six faults above is
    // set, so each of those comes up in one of nine calls.
    if (_random.Integer(0, 3) == 0) {
      Control("hub", R"({"hub":"/","method":"drop"})");
    } else {
      ConfigureService(std::string(R"({"faults":[)") + Faults[RandomIndex(std::size(Faults))] + "]}");
    }
  }

  /// Triggers something that the player doesn't cause, such as a mail, an offer or an update.
  void TriggerRandomEvent() {
    // Not static, unlike Faults, because one of the bodies is made from the current clockShift, to
    // which it adds a day on each call.
    const std::pair<const char*, std::string> events[] = {
        {"situation", R"({"doOffersComeUp":true})"},
        {"situation", R"({"doOffersComeUp":true,"clockShift":)" + std::to_string(clockShift + Day) + "}"},
        {"situation",
         R"({"doOffersComeUp":true,"offers":{"rateUs":{"canClaim":true,"showPopup":true,"popupWeight":900}}})"},
        {"situation", R"({"works":{"message":"Back soon","endDate":1}})"},
        {"situation", R"({"outdated":{"status":"SoftUpdate"}})"},
        {"mail", R"({"playerId":100001,"type":5,"payload":{"header":"Hello","body":"A present","buttonText":"Take it"},
                     "rewards":[{"currency":"Chips","amount":50}]})"},
        {"mail", R"({"playerId":100001,"type":4,"payload":{"lostResources":[{"currency":"Chips","amount":70}]}})"},
        {"mail", R"({"playerId":100001,"type":0,"payload":{"newLeague":"silver","oldLeague":"bronze","action":"Rise",
                     "rewards":[{"currency":"Chips","amount":90}]}})"},
        {"league", R"({"playerId":100001,"amount":120,"multiplier":2})"},
        {"grandTournament", R"({"playerId":100001,"amount":40})"},
        {"vip", R"({"playerId":100001,"seconds":5})"},
        {"pay", R"({"playerId":100001,"amount":5000})"},
        {"pay", R"({"playerId":100001,"amount":3,"currency":"Tickets"})"},
        {"globalChat", R"({"playerId":100001,"ban":5,"hides":true})"},
        {"acquaintance", R"({"from":42,"playerId":100001,"what":"ask"})"},
        {"acquaintance", R"({"from":42,"playerId":100001,"what":"accept"})"},
        {"acquaintance", R"({"from":43,"playerId":100001,"what":"invite"})"},
        {"acquaintance", R"({"from":44,"playerId":100001,"what":"gift"})"},
        {"table", R"({"playerId":100001,"opponent":"raise"})"},
        {"table", R"({"playerId":100001,"kick":"PlayerIsAfk"})"},
    };
    auto [endpoint, body] = events[RandomIndex(std::size(events))];
    TryControl(endpoint, body);  // some events are not always possible
  }

  // The upper bound of Integer is left out, so a count of 7 gives 0 to 6. The count must not be 0,
  // which is why FindLeastTried checks for an empty list first.
  std::size_t RandomIndex(std::size_t count) {
    return static_cast<std::size_t>(_random.Integer(0, static_cast<int>(count)));
  }

  static constexpr const char* Texts[] = {
      "Anna", "", "😀😀😀", "<b>bold</b> </noparse><size=900%>", "שלום", "'; drop table players; --", "   ",
  };

  Random _random;
  std::map<std::string, std::size_t> tryCounts;
  std::string lastTriedPath;
};

// A day is 25 random actions amid faults, after which the service behaves again and the app must
// find its way to the lobby. The try counts last for the whole run, so later days turn to controls
// that earlier ones have neglected.
TEST_F(MonkeyTest, AlwaysFindsTheWayBack) {
  constexpr int TriesPerDay = 25;
  constexpr int DrawnTryInterval = 5;  // every fifth try draws all frames, which verifies partial redraws
  ConfigureService(R"({"opponentDelay":0.2,"roomPause":0.2})");
  StartOnPhone();
  driver->WaitFor("·");
  auto end = System::Get().Uptime() + std::chrono::seconds(seconds);
  for (int day = 0; System::Get().Uptime() < end && !HasFailure(); ++day) {
    SCOPED_TRACE("day " + std::to_string(day));
    for (int i = 0; i < TriesPerDay && !HasFailure(); ++i) {
      // Of the 20 equally likely values, 0, 1 and 2 stand for a fault, a step back and an event, 3
      // and 4 for a drag, and the other 15 for a press, which makes three presses in four actions.
      int action = _random.Integer(0, 20);
      action == 0   ? InjectRandomFault()
      : action == 1 ? GoBack()
      : action == 2 ? TriggerRandomEvent()
      : action < 5  ? DragSomewhere()
                    : PressLeastTriedControl();
      i % DrawnTryInterval == 0 ? driver->DrawFrames(0.3) : driver->Wait(_random.Number(0, 1));
    }
    // Has to come before the return: with a fault, a notice of works or an update still set, the
    // lobby could stay out of reach through no mistake of the client.
    ConfigureService(R"({"faults":[],"works":null,"outdated":null,"offers":{}})");
    ReturnToLobby();
    EXPECT_FALSE(HasFailure()) << "after " << lastTriedPath;
    std::cout << "day " << day << ": " << tryCounts.size() << " controls tried" << std::endl;
  }
  // Called here rather than left to the destructor, because the scopes can be counted only after
  // the app is gone, and a failure has to be reported while the test still runs.
  End();
  EXPECT_EQ(Scope::LiveCount(), 0);
}

}  // namespace

}  // namespace client

int main(int count, char** arguments) {
  // Removes the flags of GoogleTest from the arguments, so that what is left at index 1 is the
  // number of seconds. It has to run before the count is looked at.
  testing::InitGoogleTest(&count, arguments);
  if (count > 1) {
    client::seconds = std::stoi(arguments[1]);
  }
  return RUN_ALL_TESTS();
}
