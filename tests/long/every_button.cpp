// Presses, drags and types whatever there is, while the service misbehaves: every_button [SECONDS]

#include <iostream>
#include <map>

#include "any_screen.h"
#include "app/app_test.h"
#include "engine/core/random.h"
#include "engine/ui/text_field.h"
#include "game/screens/surrender_dialog.h"
#include "lobby/lobby_screen.h"
#include "phone.h"

namespace client {

namespace {

using Pressable = ui::Control;

// Uses the app at random for the given number of seconds and fails if an exception is logged, the
// lobby cannot be reached again or scopes are left over at the end. The test works in days: some
// random tries, then a repaired service, the way home and a check of the log. FindLeastTried()
// steers the tries by the counts in tried, which TryOne() raises. The log listener collects
// exceptions in failures, which cuts the day short, and last names the suspect in the messages.
int seconds = 60;

/// A player who wants to know what each thing does, those first that he has tried least.
class EveryButton : public AppTest {
 protected:
  EveryButton() {
    width = 360;
    height = 640;
  }
  // Ends the app while failures and the log listener still exist, since members are destroyed only
  // after this body.
  ~EveryButton() override { End(); }

  std::unique_ptr<device::Screen> MakeScreen() const override { return std::make_unique<AnyScreen>(width, height); }

  void Begin() {
    Start([](Scope& scope) { scope.Singleton<device::Phone>().As<device::NativeObjects>(); });
  }

  // Picks at random among the reachable controls with the lowest count. With counts 3, 1 and 1,
  // the first is dropped as soon as a 1 turns up, and one of the other two is returned. Returns
  // null if nothing can be pressed.
  Pressable* FindLeastTried() {
    // In about one call of four, each count is taken as 0, so all reachable controls are
    // candidates.
    bool isAnyRight = _random.Integer(0, 4) == 0;  // so that there is more than one way to each place
    std::vector<Pressable*> all;
    std::size_t least = std::numeric_limits<std::size_t>::max();
    app->GetStage().LayOut();
    app->GetStage().Root().ForEachBelow<Pressable>([&](Pressable& control) {
      if (control.IsInteractable() && CanReach(control)) {
        std::size_t count = isAnyRight ? 0 : tried[NameOf(control)];
        if (count < least) {
          least = count;
          all.clear();
        }
        if (count == least) {
          all.push_back(&control);
        }
      }
    });
    return all.empty() ? nullptr : all[Any(all.size())];
  }

  bool CanReach(const Pressable& control) {
    return control.GetNode().IsShown() && app->GetStage().GetPointers().Reaches(control.GetNode());
  }

  // Joins the names of the surrounding whole, the control's own whole and its node, such as
  // shop/card/buy. Controls with equal names, such as the rows of a list, share one count.
  static std::string NameOf(const Pressable& control) {
    const Node& node = control.GetNode();
    const Node& whole = node.Whole();
    std::string above = whole.Parent() ? whole.Parent()->Whole().Name() + "/" : "";
    return above + whole.Name() + "/" + node.Name();
  }

  void TryOne() {
    Pressable* control = FindLeastTried();
    if (!control) {
      Point size = app->GetStage().Root().Size();
      visitor->Tap(Point{_random.Number(0, size.x), _random.Number(0, size.y)});  // beside what lies in front
      return;
    }
    // The name is taken before the tap, because the tap may remove the control. For the same
    // reason, ref is checked before the control is used again.
    std::string name = NameOf(*control);
    if (++tried[name] == 1) {
      // Printed on the first try only and flushed at once, so the name is in the output even if
      // the tap ends the process.
      std::cout << name << std::endl;
    }
    last = name;
    Ref<Pressable> ref(control);
    visitor->Tap(control->GetNode());
    if (ref && control->TakesText()) {
      app->OnText(Texts[Any(std::size(Texts))]);
      app->OnKey(device::Key::Enter, true, false);
      app->OnKey(device::Key::Enter, false, false);
    }
  }

  void DragSomewhere() {
    visitor->Press(app->GetStage().Root());
    // Offsets of up to 900 exceed the 360 by 640 screen, so a drag can end outside it.
    visitor->Drag({static_cast<float>(_random.Number(-900, 900)), static_cast<float>(_random.Number(-900, 900))},
                  _random.Number(0.05, 0.5));
    visitor->Release();
  }

  void GoBack() {
    app->OnKey(device::Key::Back, true, false);
    app->OnKey(device::Key::Back, false, false);
    visitor->Wait(0.5);
  }

  /// Whether something of the lobby itself can be touched.
  bool IsHome() {
    auto* lobby = app->GetStage().Root().FindBelow<LobbyScreen>();
    bool isFree = false;
    if (lobby) {
      app->GetStage().LayOut();
      // A lobby on the stage is not enough, as a dialog may cover it: at least one of its controls
      // must be within reach.
      lobby->GetNode().ForEachBelow<Pressable>([&](Pressable& control) { isFree = isFree || CanReach(control); });
    }
    return isFree;
  }

  void GoHome() {
    constexpr int Enough = 100;  // ways to try, also where the machine is busy
    auto end = std::chrono::steady_clock::now() + std::chrono::seconds(120);
    for (int i = 0; !IsHome(); ++i) {
      // Gives up only when both the tries and the time are used up. FAIL() leaves just this
      // method; the test's loop then ends through HasFailure().
      if (i > Enough && std::chrono::steady_clock::now() > end) {
        visitor->SavePicture("pictures/no-way-out.png");
        FAIL() << "there is no way out; the last thing tried was " << last;
      }
      if (auto* dialog = app->GetStage().Root().FindBelow<SurrenderDialog>()) {
        visitor->Tap(*dialog->GetNode().FindBelow("yes"));
      } else if (visitor->Sees("🏳")) {
        visitor->Tap(visitor->Find("🏳"));
      }
      // Rounds 0 and 1 go back, rounds 2 and 3 press something, and so on. The presses help where
      // going back leads nowhere.
      i % 4 < 2 ? GoBack() : TryOne();  // two in a row, as some ways out ask whether one is sure
      visitor->Wait(0.5);
    }
  }

  void Misbehave() {
    static constexpr const char* Faults[] = {
        R"({"path":"/","times":3,"status":502})",
        R"({"path":"/","times":3,"delay":2})",
        R"({"path":"/","times":2,"status":400,"body":"{\"key\":\"server_error\"}"})",
        R"({"path":"/","times":2,"status":200,"body":"{}"})",
        R"({"path":"/","times":2,"status":200,"body":"[null]"})",
        R"({"isCut":true,"times":3})",
    };
    // About one call in four drops the hub connections; the others set one fault that is limited
    // to two or three times.
    if (_random.Integer(0, 3) == 0) {
      Control("hub", R"({"hub":"/","method":"drop"})");
    } else {
      Change(std::string(R"({"faults":[)") + Faults[Any(std::size(Faults))] + "]}");
    }
  }

  /// Something from outside, as it comes to a player on some days.
  void Happen() {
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
    auto [road, body] = events[Any(std::size(events))];
    TryControl(road, body);  // not all of it can happen at any time
  }

  // Returns an index from 0 to count - 1. The count must not be 0, which is why FindLeastTried()
  // handles an empty list itself.
  std::size_t Any(std::size_t count) { return static_cast<std::size_t>(_random.Integer(0, static_cast<int>(count))); }

  static constexpr const char* Texts[] = {
      "Anna", "", "😀😀😀", "<b>bold</b> </noparse><size=900%>", "שלום", "'; drop table players; --", "   ",
  };

  Random _random;
  std::map<std::string, std::size_t> tried;
  std::string last;
  std::string failures;

 private:
  // Declared after failures and therefore destroyed before it, so the listener cannot write to a
  // string that is gone.
  LogListener _log{[this](LogLevel level, std::string_view line) {
    if (level == LogLevel::Exception) {
      failures += std::string(line) + "\n";
    }
  }};
};

TEST_F(EveryButton, DoesSomethingAndLeadsBack) {
  constexpr int TriesADay = 25;
  constexpr int TriesUntilWatched = 5;  // frame by frame, each compared with what it should look like
  Change(R"({"opponentDelay":0.2,"roomPause":0.2})");
  Begin();
  visitor->WaitFor("·");
  auto end = std::chrono::steady_clock::now() + std::chrono::seconds(seconds);
  // The time is checked only between days, so a day that has begun is finished, including the way
  // home.
  for (int day = 0; std::chrono::steady_clock::now() < end && !HasFailure(); ++day) {
    SCOPED_TRACE("day " + std::to_string(day));
    for (int i = 0; i < TriesADay && failures.empty(); ++i) {
      int what = _random.Integer(0, 20);
      // Of the numbers 0 to 19, one each misbehaves, goes back and raises an event, two drag, and
      // the remaining fifteen press a control.
      what == 0 ? Misbehave() : what == 1 ? GoBack() : what == 2 ? Happen() : what < 5 ? DragSomewhere() : TryOne();
      i % TriesUntilWatched == 0 ? visitor->Watch(0.3) : visitor->Wait(_random.Number(0, 1));
    }
    // The service has to work again before GoHome(), or a fault or a maintenance message could
    // block the way.
    Change(R"({"faults":[],"works":null,"outdated":null,"offers":{}})");
    GoHome();
    EXPECT_EQ(failures, "") << "after " << last;
    std::cout << "day " << day << ": " << tried.size() << " things tried" << std::endl;
  }
  End();
  EXPECT_EQ(Scope::Living(), 0);
}

}  // namespace

}  // namespace client

int main(int count, char** arguments) {
  testing::InitGoogleTest(&count, arguments);
  // InitGoogleTest() has removed its own flags by now, so the first argument left is the number of
  // seconds.
  if (count > 1) {
    client::seconds = std::stoi(arguments[1]);
  }
  return RUN_ALL_TESTS();
}
