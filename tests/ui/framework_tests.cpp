/*
 * Tests how screens, popups and dialogs open, stack, animate and close, by driving the controller
 * on a test stage. FrameworkTest writes small templates, registers their classes in a child scope
 * and hands the controller of that scope to the tests as ui. Recording views append words to one
 * shared event log, and a test compares the text from TakeEventLog, which also empties it, with
 * the order it expects. Run and loop.Step let frames pass, so that animations, queues and delayed
 * removals go on between the checks.
 */
#include "engine/core/file.h"
#include "ui/framework/action_result_popup.h"
#include "ui/framework/another_client_connected_popup.h"
#include "ui/framework/configurable_dialog.h"
#include "ui/framework/confirm_action_dialog.h"
#include "ui/framework/connection_lost_popup.h"
#include "ui/framework/screens_controller.h"
#include "ui/framework/waiting_screen.h"
#include "ui/widgets/dropdown_picker.h"
#include "ui/widgets/floating_menu.h"
#include "ui/widgets/quarn_mobile_input.h"
#include "util/text_helper.h"
#include "view_test.h"

namespace client {

namespace {

std::string eventLog;

void RecordEvent(const std::string& word) { eventLog += (eventLog.empty() ? "" : " ") + word; }
std::string TakeEventLog() { return std::exchange(eventLog, {}); }

// Logs its steps under the name set in the template. handlesBackButton decides whether the back
// button stops here or goes on to the screen below.
class RecordingScreen : public ScreenBase {
 public:
  void OnPush() override { RecordEvent(*_name + "-push"); }
  void OnActivate() override {
    RecordEvent(*_name + "-activate");
    ScreenBase::OnActivate();
  }
  void OnDeactivate() override {
    RecordEvent(*_name + "-deactivate");
    ScreenBase::OnDeactivate();
  }
  void OnRemove() override {
    RecordEvent(*_name + "-remove");
    ScreenBase::OnRemove();
  }
  HandleBackButtonResult HandleBackButton() override {
    RecordEvent(*_name + "-back");
    return *_handlesBackButton ? HandleBackButtonResult::Block : HandleBackButtonResult::PassThrough;
  }

 private:
  Setting<std::string> _name{"name"};
  Setting<bool> _handlesBackButton{"handlesBackButton"};
};

class Low : public RecordingScreen {};
class High : public RecordingScreen {};
// Declared but never defined, which is enough for a template argument.
class Unregistered;

/// Records its number with each event. Number 13 fails when it is shown. Tests can run code when it is initialized.
class RecordingPopup : public PopupBase {
 public:
  // Runs inside Initialize, before the popup is shown, so a test can close a popup at that point.
  inline static std::function<void(RecordingPopup&, int)> initialize;

  void Initialize(int number) {
    _number = number;
    if (initialize) {
      initialize(*this, number);
    }
  }
  void OnActivate() override {
    RecordEvent("show" + std::to_string(_number));
    PopupBase::OnActivate();
    if (_number == 13) {
      throw std::runtime_error("The popup fails on purpose");
    }
  }
  void OnRemove() override {
    RecordEvent("remove" + std::to_string(_number));
    PopupBase::OnRemove();
  }
  HandleBackButtonResult HandleBackButton() override {
    RecordEvent("back" + std::to_string(_number));
    return HandleBackButtonResult::Block;
  }

 private:
  int _number = 0;
};

class Hint : public PopupBase {};

class ActionsMenu : public FloatingMenuBase {};

class Leave : public ConfirmActionDialog {
 public:
  // DoAction stays suspended until a test sets this, which leaves time for a second tap.
  CompletionSource<bool> answer;

 private:
  Task<bool> DoAction() override {
    RecordEvent("do");
    co_return co_await answer.Wait();
  }
};

// The examples of src/ui/README.md. The test reads their templates from there.
class LeaveDialog : public ConfirmActionDialog {
  Task<bool> DoAction() override {
    _application->Quit();
    co_return true;
  }
  Inject<IApplicationServices> _application;
};

class PrizePopup : public PopupBase {
 public:
  void Initialize(const data::ResourceData& prize) { _amount->SetText(ToShortString(prize.Amount)); }

 private:
  Child<Text> _amount{"amount"};
};

class FrameworkTest : public ViewTest {
 protected:
  FrameworkTest() {
    // The log and the hook are static and would carry over from an earlier test.
    TakeEventLog();
    RecordingPopup::initialize = nullptr;
    Write("Low", R"(<Low name="low" layer="Lobby" handlesBackButton="true" anchor="fill"/>)");
    Write("High", R"(<High name="high" layer="GameScreen" anchor="fill"><Use template="DropdownPicker"/></High>)");
    Write("RecordingPopup", R"(<RecordingPopup anchor="fill"/>)");
    // Showing moves x from 0 to 100 in 0.2 seconds, so tests can read the progress of the
    // animation from x.
    Write("Hint", R"(<Hint anchor="fill"><Button id="background" anchor="fill"/>
                       <Animator id="animator"><Flag name="IsShow" x="0 100" seconds="0.2"/></Animator></Hint>)");
    Write("Leave", R"(<Leave anchor="fill"><Use template="Dialog" id="frame" title.text="Leave?">
                        <Use template="Button" id="yes" text="Leave now" anchor="fill"/>
                        <Use template="Button" id="no" text="Stay here" anchor="fill"/>
                      </Use></Leave>)");
    views = &scope->CreateChild("views", [](Scope& inner) {
      RegisterView<Low>(inner, "Low");
      RegisterView<High>(inner, "High");
      RegisterView<RecordingPopup>(inner, "RecordingPopup");
      RegisterViews<Hint, Leave>(inner);
    });
    ui = &views->Get<IUIController>();
  }

  Scope* views = nullptr;
};

TEST_F(FrameworkTest, ScreensOpenAndCloseInOrder) {
  auto* high = ui->PushScreen<High>();
  auto* low = ui->PushScreen<Low>();
  EXPECT_EQ(TakeEventLog(), "high-push high-activate low-push low-activate");
  EXPECT_EQ(ui->PushScreen<Low>(), low);
  EXPECT_EQ(TakeEventLog(), "");
  // Low was pushed last but lies behind High, because the layer decides the order and not the
  // time.
  EXPECT_LT(low->GetNode().Parent()->Index(), high->GetNode().Parent()->Index());

  // With once off, a second Low is made next to the first. GetScreen still returns the older one,
  // while PopScreen below removes the newer, as the word "closed" shows.
  auto* second = ui->PushScreen<Low>({.once = false, .activate = false});
  EXPECT_EQ(ui->GetScreen<Low>(), low);
  scope->Get<ScreensController>().HandleBackButton();
  // High lets the back button through and Low blocks it, so there is one low-back although two Low
  // screens exist.
  EXPECT_EQ(TakeEventLog(), "low-push high-back low-back");
  second->Closed.Add(second, [] { RecordEvent("closed"); });
  EXPECT_TRUE(ui->PopScreen<Low>());
  EXPECT_EQ(TakeEventLog(), "low-deactivate low-remove closed");

  EXPECT_EQ(ui->ShowExclusive<Low>(), low);
  EXPECT_EQ(TakeEventLog(), "high-deactivate high-remove");
  low->Close();
  low->Close();
  EXPECT_EQ(TakeEventLog(), "low-deactivate low-remove");
  EXPECT_FALSE(ui->PopScreen<Low>());
  EXPECT_FALSE(ui->IsScreenOpen<Low>());
}

TEST_F(FrameworkTest, AnUnregisteredViewIsAnError) {
  std::vector<std::string> errors;
  LogListener log{[&errors](LogLevel level, std::string_view line) {
    if (level == LogLevel::Error) {
      errors.emplace_back(line);
    }
  }};
  EXPECT_FALSE(ui->GetScreen<Unregistered>());
  EXPECT_FALSE(ui->PopScreen<Unregistered>());
  EXPECT_FALSE(ui->PushScreen<Unregistered>());
  // Each of the three calls returns null or false and logs the same error once, without an
  // exception.
  EXPECT_EQ(errors, std::vector<std::string>(3, "No template is registered for Unregistered"));
}

TEST_F(FrameworkTest, ScreensEndWithTheirScope) {
  ui->PushScreen<Low>();
  Scope& room = views->CreateChild("room", [](Scope&) {});
  auto& controller = room.Get<IUIController>();
  controller.PushScreen<High>();
  controller.EnqueuePopup<RecordingPopup>(1);
  EXPECT_TRUE(ui->IsScreenOpen<High>());
  ui->EnqueuePopup<RecordingPopup>(2);
  TakeEventLog();
  // The popup of the room held the queue, so number 2 appears in the next step. The log has no
  // words for High and popup 1: views that end with their scope get no OnDeactivate or OnRemove.
  room.Dispose();
  loop.Step();
  EXPECT_FALSE(ui->IsScreenOpen<High>());
  EXPECT_TRUE(ui->IsScreenOpen<Low>());
  EXPECT_EQ(TakeEventLog(), "show2");
}

TEST_F(FrameworkTest, RewardsStayOnTop) {
  // Three queues show their popups at the same time. Back reaches 2 first and, once that is
  // inactive, 1 rather than the later 3, so the order on the stage follows the queues.
  ui->EnqueuePopup<RecordingPopup>(1, {.queue = PopupsQueueType::Rewards});
  auto* toast = ui->EnqueuePopup<RecordingPopup>(2, {.queue = PopupsQueueType::SocialNotification});
  ui->EnqueuePopup<RecordingPopup>(3);
  scope->Get<ScreensController>().HandleBackButton();
  toast->SetActive(false);
  scope->Get<ScreensController>().HandleBackButton();
  EXPECT_EQ(TakeEventLog(), "show1 show2 show3 back2 back1");
}

TEST_F(FrameworkTest, AToastStaysInFrontOfANewDialog) {
  auto* toast = ui->EnqueuePopup<Hint>({.queue = PopupsQueueType::SocialNotification});
  Run(0.8);
  ui->PushScreen<Leave>();
  Run(0.8);
  Tap(*toast);
  EXPECT_TRUE(toast->IsCompleted());
  EXPECT_TRUE(ui->IsScreenOpen<Leave>());
}

TEST_F(FrameworkTest, PopupsOfAQueueAppearOneAfterTheOther) {
  auto* first = ui->EnqueuePopup<RecordingPopup>(1);
  auto* second = ui->EnqueuePopup<RecordingPopup>(2);
  auto* other = ui->EnqueuePopup<RecordingPopup>(3, {.queue = PopupsQueueType::Rewards});
  EXPECT_EQ(TakeEventLog(), "show1 show3");
  EXPECT_EQ(ui->GetActiveOrEnqueuedPopup<RecordingPopup>(), first);
  scope->Get<ScreensController>().HandleBackButton();
  other->Close();
  loop.Step();
  scope->Get<ScreensController>().HandleBackButton();  // closes the visible popup, not the one that is queued
  EXPECT_EQ(TakeEventLog(), "back3 remove3 back1");

  // Number 13 throws below on purpose, and this test expects the queue to go on.
  exceptionCheck.reset();
  CancellationSource cancellation;
  ui->EnqueuePopup<RecordingPopup>(4, {.cancellation = cancellation});
  ui->EnqueuePopup<RecordingPopup>(13);
  ui->EnqueuePopup<RecordingPopup>(5);
  cancellation.Cancel();
  Task<bool> completion = first->Completion();
  first->Close();
  second->Close();  // before it has been shown
  Run(1);           // each one fades out before the next one opens
  EXPECT_TRUE(completion.Result());
  // 2 and 4 leave the queue without being shown, 2 because it was closed and 4 because it was
  // cancelled. 13 is removed after its exception, and then 5 gets its turn.
  EXPECT_EQ(TakeEventLog(), "remove1 remove2 remove4 show13 remove13 show5");

  // Number 6 closes itself inside Initialize. It is removed at once, without waiting for 5, and
  // the caller still gets a pointer that is not null.
  RecordingPopup::initialize = [](RecordingPopup& popup, int) { popup.CloseSilent(); };
  EXPECT_NE(ui->EnqueuePopup<RecordingPopup>(6), nullptr);
  EXPECT_EQ(TakeEventLog(), "remove6");
}

TEST_F(FrameworkTest, PopupsAnimateAndCloseWithoutCode) {
  auto* hint = ui->EnqueuePopup<Hint>();
  Run(0.4);
  Tap(*hint);  // too early, so it was meant for the view below
  EXPECT_FALSE(hint->IsCompleted());
  Run(0.4);
  EXPECT_EQ(hint->GetNode().Get(Property::X), 100);
  Tap(*hint);
  EXPECT_TRUE(hint->IsCompleted());
  Run(0.1);
  EXPECT_TRUE(hint->IsClosing());
  EXPECT_LT(hint->GetNode().Get(Property::X), 100);
  // The popup is destroyed when its animation ends, so a plain pointer must not be used after the
  // next Run.
  WeakRef<Hint> hintRef(hint);
  Run(0.3);
  EXPECT_FALSE(hintRef);

  hint = ui->EnqueuePopup<Hint>();
  scope->Get<ScreensController>().HandleBackButton();
  EXPECT_TRUE(hint->IsCompleted());
}

TEST_F(FrameworkTest, PopupsSlideInWheneverTheyOpen) {
  // A popup can be opened at four points of a frame. After 0.1 seconds, half of the animation, x
  // must lie between its two ends, so the animation has started and was not skipped.
  for (Event<>* moment : {&loop.Input, &loop.Tick, &loop.PostTick, &loop.FrameEnd}) {
    Hint* hint = nullptr;
    auto opened = std::make_shared<Gate>();
    moment->Add(opened, [&] {
      hint = ui->EnqueuePopup<Hint>();
      opened->Open();  // so that this happens only once
    });
    Run(0.1);
    EXPECT_GT(hint->GetNode().Get(Property::X), 0);
    EXPECT_LT(hint->GetNode().Get(Property::X), 100);
    hint->Close();
    Run(0.5);
  }
}

TEST_F(FrameworkTest, AConfirmationActsOnce) {
  auto* dialog = ui->PushScreen<Leave>();
  dialog->ActionPerformed.Add(ui->PushScreen<Low>(), [](bool isDone) { RecordEvent(isDone ? "done" : "not"); });
  TakeEventLog();
  Run(0.3);
  Node& yes = Find("Leave now")->GetNode();
  Tap(yes);
  Tap(yes);
  EXPECT_EQ(TakeEventLog(), "do");
  dialog->answer.Set(true);
  Run(0.1);
  // Two taps bring two results, but DoAction ran once: the event is raised with true and then with
  // false.
  EXPECT_EQ(TakeEventLog(), "done not");
  EXPECT_FALSE(ui->IsScreenOpen<Leave>());

  for (bool isInPlaceOfAnother : {false, true}) {
    dialog = ui->PushScreen<Leave>();
    if (isInPlaceOfAnother) {
      // A dialog that takes the place of another appears without animation, yet it must ignore
      // early taps just the same.
      dialog->GetNode().FindInTree<DialogFrame>()->ShowWithoutAnimation();
    }
    Run(0.2);
    TapAt({10, 10});  // too early, so it was meant for the view below
    EXPECT_TRUE(ui->IsScreenOpen<Leave>());
    TapAt({10, 10});
    EXPECT_FALSE(ui->IsScreenOpen<Leave>());
    // Closing by a tap in this corner does not run DoAction, which would have logged "do".
    EXPECT_EQ(TakeEventLog(), "");
  }
}

TEST_F(FrameworkTest, ADialogClosesAnOpenDropdown) {
  ui->PushScreen<High>();
  stage->Root().FindInTree<DropdownPicker>()->SetOptions({"one", "two"}, 0);
  Run(0.3);
  // The chosen option is visible in the closed picker too, so the test looks for "two" to see
  // whether the list is open.
  const Node& chosen = Find("one")->GetNode();
  Tap(chosen);
  Tap(chosen);  // a double click opens it, too
  Run(0.3);
  // The next popup is built from this text: a strip 50 high at the top instead of the whole stage.
  Write("RecordingPopup", R"(<RecordingPopup anchor="top fill" height="50"/>)");
  ui->EnqueuePopup<RecordingPopup>();
  Run(0.3);
  ASSERT_TRUE(Find("two")) << "a toast must not close the dropdown";
  ui->PushScreen<Leave>();
  Run(0.5);
  EXPECT_FALSE(Find("two"));
  Tap(Find("Stay here")->GetNode());
  Run(0.5);
  EXPECT_FALSE(ui->IsScreenOpen<Leave>()) << "the first tap must close the dialog";
  ui->PushScreen<Leave>();
  Run(0.5);
  scope->Get<ScreensController>().CloseDialogs(true);
  Run(0.3);
  Tap(chosen);
  EXPECT_FALSE(Find("two")) << "a tap right after the dialog has closed was meant for the dialog";
  Run(0.5);
  Tap(chosen);
  EXPECT_TRUE(Find("two"));
}

TEST_F(FrameworkTest, BackClosesAnOpenDropdownFirst) {
  ui->PushScreen<High>();
  stage->Root().FindInTree<DropdownPicker>()->SetOptions({"one", "two"}, 0);
  Tap(Find("one")->GetNode());
  ASSERT_TRUE(Find("two"));
  TakeEventLog();
  // The open list takes this press, so High logs nothing until the next one.
  scope->Get<ScreensController>().HandleBackButton();
  EXPECT_FALSE(Find("two"));
  EXPECT_EQ(TakeEventLog(), "");
  scope->Get<ScreensController>().HandleBackButton();
  EXPECT_EQ(TakeEventLog(), "high-back");
}

TEST_F(FrameworkTest, APopupClosesOpenMenus) {
  scope->Get<Templates>().RegisterComponents<ActionsMenu>();
  Write("Low", R"(<Low name="low" layer="Lobby" anchor="fill" layout="Column" padding="200">
                    <Use template="TextInput"/>
                    <ActionsMenu width="100" height="100">
                      <Animator id="animator"><Flag name="IsShow" opacity="0 1" seconds="0.2"/></Animator>
                      <Node anchor="fill" margin="-3000"><ClickDetector id="background"/></Node>
                    </ActionsMenu>
                  </Low>)");
  ui->PushScreen<Low>();
  auto& field = *stage->Find<QuarnMobileInput>();
  field.SetText("word");
  field.Focus();
  // The selection brings up the menu with "Cut", so two kinds of menu are open when the popup
  // comes.
  field.SelectAll();
  auto& menu = *stage->Find<ActionsMenu>();
  menu.ShowFloatingMenu();
  Run(0.5);
  ASSERT_TRUE(Find("Cut") && menu.IsOpen());
  ui->EnqueuePopup<RecordingPopup>(1);
  Run(0.5);
  EXPECT_FALSE(Find("Cut"));
  EXPECT_FALSE(menu.IsOpen());
}

TEST_F(FrameworkTest, ALongTextKeepsTheButtonsVisible) {
  std::string text;
  for (int i = 0; i < 300; ++i) {
    text += "Many words make a long text. ";
  }
  ConfigurableDialog::Show(*ui, {.HeaderText = "Header", .BodyText = text, .Buttons = {{.TextKey = "stay"}}});
  Run(0.5);
  SaveScreenshot("dialog-long");
  const Node& button = Find("stay")->GetNode();
  // y grows downwards, so the centre of the button must lie above the lower edge of the stage. The
  // tap then shows that the button can be reached.
  EXPECT_LT(button.ToStage()(button.Area().Centre()).y, stage->Root().Size(Height));
  Tap(button);
  Run(0.5);
  EXPECT_FALSE(ui->IsScreenOpen<ConfigurableDialog>());
}

TEST_F(FrameworkTest, DialogsMakeRoomForTheKeyboard) {
  ui->PushScreen<Leave>();
  Run(0.3);
  const Node& yes = Find("Leave now")->GetNode();
  float top = yes.ToStage()({}).y;
  for (float height : {800.0f, 0.0f}) {
    scope->Get<Keyboard>().SetHeight(height);
    Run(0.3);
    // The dialog rises by half of the height of the keyboard, as if centred in the space that is
    // left: 400 for a height of 800. With 0 it returns to its old place.
    EXPECT_NEAR(yes.ToStage()({}).y, top - height / 2, 0.1);
  }
}

TEST_F(FrameworkTest, AReusedDialogIsFullyReset) {
  auto* dialog = ConfigurableDialog::Show(*ui, {.HeaderText = "Header",
                                                .TitleText = "Title",
                                                .BodyText = EscapeMarkup("a</noparse><b>name"),
                                                .PlayerId = 7,
                                                .ShowCloseButton = false,
                                                .Rewards = {{data::Currency::Chips, 500}, {data::Currency::Tickets, 3}},
                                                .Buttons = {{.TextKey = "one"},
                                                            {.TextKey = "two", .Color = ColoredButtonColor::Red},
                                                            {.TextKey = "three"},
                                                            {.TextKey = "four"}},
                                                .OnClose = [] { RecordEvent("closed"); }});
  Run(0.4);
  SaveScreenshot("configurable-dialog");
  EXPECT_TRUE(Find("three"));
  // The dialog has no place for a fourth button and leaves it out.
  EXPECT_FALSE(Find("four"));
  dialog->HandleBackButton();
  EXPECT_TRUE(ui->IsScreenOpen<ConfigurableDialog>());

  auto recordClick = [] { RecordEvent("clicked"); };
  // Show fills the open dialog anew instead of stacking a second one. The first OnClose is
  // dropped, so "closed" does not appear in the log below.
  EXPECT_EQ(dialog,
            ConfigurableDialog::Show(
                *ui, {.BodyTextKey = "ui.common.text.test",
                      .ShowCloseButtonSecondsDelay = 1,
                      .Buttons = {{.TextKey = "stay", .OnClickAction = recordClick, .CloseDialogOnClick = false}},
                      .OnClose = [] { RecordEvent("closed-again"); }}));
  Run(0.4);
  for (const char* gone : {"Header", "Title", "name", "three"}) {
    EXPECT_FALSE(Find(gone)) << gone;
  }
  Tap(Find("stay")->GetNode());
  // The close button comes after a delay of 1 second, which is not over yet, so back is still
  // ignored.
  dialog->HandleBackButton();
  EXPECT_TRUE(ui->IsScreenOpen<ConfigurableDialog>());
  // Presses back until it works. The limit ends the loop if it never does, and the missing
  // "closed-again" then fails the test.
  auto end = std::chrono::steady_clock::now() + std::chrono::seconds(3);
  while (ui->IsScreenOpen<ConfigurableDialog>() && std::chrono::steady_clock::now() < end) {
    Run(0.05);
    dialog->HandleBackButton();
  }
  EXPECT_EQ(TakeEventLog(), "clicked closed-again");
}

TEST_F(FrameworkTest, ResultToastsAreNotRepeated) {
  for (const char* key : {"id_copied", "id_copied", "room_is_filled", ""}) {
    ui->EnqueueResultPopup({.Key = key});
  }
  Run(0.5);
  SaveScreenshot("toast");
  std::string first = ui->GetActiveOrEnqueuedPopup<ActionResultPopup>(PopupsQueueType::ActionResults)->ErrorKey();
  Run(2.5);
  auto* toast = ui->GetActiveOrEnqueuedPopup<ActionResultPopup>(PopupsQueueType::ActionResults);
  ASSERT_TRUE(toast);
  // The second id_copied was dropped, or it would be showing now instead of room_is_filled.
  EXPECT_EQ(first + " " + toast->ErrorKey(), "id_copied room_is_filled");
}

TEST_F(FrameworkTest, TheWaitingScreenFadesOutWithoutBlockingInput) {
  ui->PushScreen<Low>();
  ui->PushScreen<WaitingScreen>()->SetTransitionType(WaitingScreenTransitionType::ToGameTable);
  Run(0.4);
  SaveScreenshot("waiting-screen");
  TakeEventLog();
  scope->Get<ScreensController>().HandleBackButton();
  EXPECT_EQ(TakeEventLog(), "");
  ui->PopScreen<WaitingScreen>();
  // The screen counts as closed at once, while its view stays in the tree to fade out. Back
  // already reaches Low during that time.
  EXPECT_FALSE(ui->IsScreenOpen<WaitingScreen>());
  Run(0.1);
  EXPECT_TRUE(stage->Root().FindInTree<WaitingScreen>());
  scope->Get<ScreensController>().HandleBackButton();
  EXPECT_EQ(TakeEventLog(), "low-back");
  Run(0.6);
  EXPECT_FALSE(stage->Root().FindInTree<WaitingScreen>());
}

TEST_F(FrameworkTest, AnotherClientForcesAReset) {
  ui->EnqueuePopup<ConnectionLostPopup>();
  Run(0.1);
  SaveScreenshot("connection-lost");
  ui->EnqueuePopup<AnotherClientConnectedPopup>({.queue = PopupsQueueType::AnotherClientConnected});
  Run(0.6);
  SaveScreenshot("another-client");
  Tap(stage->Root().FindInTree<AnotherClientConnectedPopup>()->GetNode().FindInTree<Button>()->GetNode());
  // This is the log of the application object, which has a space after each word, not the one of
  // this file.
  EXPECT_EQ(application.eventLog, "reset ");
}

TEST_F(FrameworkTest, TheExamplesInTheReadmeWork) {
  std::string page = *ReadFile("source/src/ui/README.md");
  for (std::string name : {"LeaveDialog", "PrizePopup"}) {
    std::size_t begin = page.find("<" + name);
    std::string end = "</" + name + ">";
    // Cuts out the text from the opening tag to the end of the closing one. If they start at 100
    // and 180 and the closing tag has 14 characters, the length is 180 + 14 - 100 = 94.
    Write(name, page.substr(begin, page.find(end) + end.size() - begin));
  }
  Scope& examples = views->CreateChild("examples", [](Scope& inner) { RegisterViews<LeaveDialog, PrizePopup>(inner); });
  // The two classes are registered in this inner scope alone, so its controller has to build them.
  ui = &examples.Get<IUIController>();
  ui->PushScreen<LeaveDialog>();
  Run(0.4);
  SaveScreenshot("example-dialog");
  Tap(*stage->Root().FindInTree("yes"));
  Run(0.4);
  EXPECT_EQ(application.eventLog, "quit ");
  EXPECT_FALSE(ui->IsScreenOpen<LeaveDialog>());
  auto* popup = ui->EnqueuePopup<PrizePopup>(data::ResourceData{.Amount = 500});
  Run(0.6);
  SaveScreenshot("example-popup");
  EXPECT_TRUE(Find("500"));
  Tap(*stage->Root().FindInTree("close"));
  EXPECT_TRUE(popup->IsCompleted());
}

TEST_F(FrameworkTest, DialogsLeaveNoMemoryBehind) {
  int before = 0;
  for (int i = 0; i < 1000; ++i) {
    // One scope left behind per dialog would make the final count 999 too high, as the first of
    // the 1000 runs comes before the count.
    before = i == 1 ? Scope::LiveCount() : before;  // once their layer exists
    ConfigurableDialog::Show(*ui, {.HeaderText = "Header", .Buttons = {{.TextKey = "one"}}});
    loop.Step(1 / 60.0);
    ui->PopScreen<ConfigurableDialog>();
    loop.Step(1 / 60.0);
  }
  EXPECT_EQ(Scope::LiveCount(), before);
}

/// A phone with a notch and an optional banner.
class PhoneScreen : public device::Screen, public IBanner {
 public:
  void Present() override {}
  int Width() const override { return 1080; }
  int Height() const override { return 2000; }
  // A share of the height, not pixels: 0.05 of 2000 is 100.
  device::Insets SafeAreaInsets() const override { return {.top = 0.05f}; }
  bool IsBannerShown() const override { return banner.has_value(); }
  std::optional<Rect> BannerRect() const override { return banner; }

  std::optional<Rect> banner;
};

TEST_F(FrameworkTest, ScreensAreClearOfNotchAndBanner) {
  PhoneScreen screen;
  Scope& phone =
      scope->CreateChild("phone", [&](Scope& inner) { inner.Existing(screen).As<device::Screen>().As<IBanner>(); });
  stage->Resize({1080, 2000});
  auto& area = *MakeNode(phone, "SafeArea", stage->Root()).Find<SafeArea>();
  area.Changed.Add(&area, [] { RecordEvent("changed"); });
  auto bottom = [&](std::optional<Rect> banner) {
    screen.banner = banner;
    // Raised twice to show that Changed follows a real change of the area, not the event. Four
    // calls of this function give three words, as the first leaves the area as it was.
    screen.BannerStateChanged.Raise();
    screen.BannerStateChanged.Raise();
    EXPECT_EQ(area.GetNode().ToStage()({}).y, 100);
    return area.GetNode().Size(Height) + 100;
  };
  EXPECT_EQ(bottom({}), 2000);
  // The banner is scaled to the width of the screen: 1080 / 320 = 3.375, and 3.375 * 50 = 168.75.
  EXPECT_NEAR(bottom(Rect{0, 0, 320, 50}), 2000 - 168.75f, 0.01f);
  // A banner whose size is still empty gets a strip of 150.
  EXPECT_NEAR(bottom(Rect{}), 1850, 0.01f);
  EXPECT_EQ(bottom({}), 2000);
  EXPECT_EQ(TakeEventLog(), "changed changed changed");
  stage->Resize({1080, 1000});
  stage->LayOut();
  // The inset follows the height of the stage, not the 2000 of the screen: 1000 - 0.05 * 1000 =
  // 950.
  EXPECT_EQ(area.GetNode().Size(Height), 950);
}

}  // namespace

}  // namespace client
