#include "engine/core/file.h"
#include "ui/framework/action_result_popup.h"
#include "ui/framework/another_client_connected_popup.h"
#include "ui/framework/configurable_dialog.h"
#include "ui/framework/confirm_action_dialog.h"
#include "ui/framework/connection_lost_popup.h"
#include "ui/framework/screens_controller.h"
#include "ui/framework/waiting_screen.h"
#include "ui/widgets/dropdown_picker.h"
#include "ui_test.h"
#include "util/text_helper.h"

namespace client {

namespace {

std::string story;

void Tell(const std::string& word) { story += (story.empty() ? "" : " ") + word; }
std::string TakeStory() { return std::exchange(story, {}); }

/// A screen that tells what happens to it.
class TellingScreen : public ScreenBase {
 public:
  void OnPush() override { Tell(*_name + "-push"); }
  void OnActivate() override {
    Tell(*_name + "-activate");
    ScreenBase::OnActivate();
  }
  void OnDeactivate() override {
    Tell(*_name + "-deactivate");
    ScreenBase::OnDeactivate();
  }
  void OnRemove() override {
    Tell(*_name + "-remove");
    ScreenBase::OnRemove();
  }
  HandleBackButtonResult HandleBackButton() override {
    Tell(*_name + "-back");
    return *_takesBack ? HandleBackButtonResult::Block : HandleBackButtonResult::PassThrough;
  }

 private:
  Setting<std::string> _name{"name"};
  Setting<bool> _takesBack{"takesBack"};
};

class Low : public TellingScreen {};
class High : public TellingScreen {};
class Unregistered;

/// A popup that says its number, or does what a test wants instead.
class TellingPopup : public PopupBase {
 public:
  inline static std::function<void(TellingPopup&, int)> initialize;

  void Initialize(int number) {
    _number = number;
    if (initialize) {
      initialize(*this, number);
    }
  }
  void OnActivate() override {
    Tell("show" + std::to_string(_number));
    PopupBase::OnActivate();
    if (_number == 13) {
      throw std::runtime_error("thirteen");
    }
  }
  void OnRemove() override {
    Tell("remove" + std::to_string(_number));
    PopupBase::OnRemove();
  }
  HandleBackButtonResult HandleBackButton() override {
    Tell("back" + std::to_string(_number));
    return HandleBackButtonResult::Block;
  }

 private:
  int _number = 0;
};

class Hint : public PopupBase {};

class Leave : public ConfirmActionDialog {
 public:
  CompletionSource<bool> answer;

 private:
  Task<bool> DoAction() override {
    Tell("do");
    co_return co_await answer.Wait();
  }
};

// The examples of src/ui/README.md, whose templates the test takes from there.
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

class FrameworkTest : public UiTest {
 protected:
  FrameworkTest() {
    TakeStory();
    TellingPopup::initialize = nullptr;
    Write("Low", R"(<Low name="low" layer="Lobby" takesBack="true" anchor="fill"/>)");
    Write("High", R"(<High name="high" layer="GameScreen" anchor="fill"><Use template="DropdownPicker"/></High>)");
    Write("TellingPopup", R"(<TellingPopup anchor="fill"/>)");
    Write("Hint", R"(<Hint anchor="fill"><Button id="background" anchor="fill"/>
                       <Animator id="animator"><Flag name="IsShow" x="0 100" time="0.2"/></Animator></Hint>)");
    Write("Leave", R"(<Leave anchor="fill"><Use template="Dialog" id="frame" title.text="Leave?">
                        <Use template="Button" id="yes" text="Leave now" anchor="fill"/>
                        <Use template="Button" id="no" text="Stay here" anchor="fill"/>
                      </Use></Leave>)");
    views = &scope->Child("views", [](Scope& inner) {
      RegisterView<Low>(inner, "Low");
      RegisterView<High>(inner, "High");
      RegisterView<TellingPopup>(inner, "TellingPopup");
      RegisterViews<Hint, Leave>(inner);
    });
    ui = &views->Get<IUIController>();
  }

  Scope* views = nullptr;
};

TEST_F(FrameworkTest, ScreensComeAndGoInOrder) {
  auto* high = ui->PushScreen<High>();
  auto* low = ui->PushScreen<Low>();
  EXPECT_EQ(TakeStory(), "high-push high-activate low-push low-activate");
  EXPECT_EQ(ui->PushScreen<Low>(), low);
  EXPECT_EQ(TakeStory(), "");
  EXPECT_LT(low->GetNode().Parent()->Index(), high->GetNode().Parent()->Index());

  auto* second = ui->PushScreen<Low>({.once = false, .activate = false});
  EXPECT_EQ(ui->GetScreen<Low>(), low);
  scope->Get<ScreensController>().HandleBackButton();
  EXPECT_EQ(TakeStory(), "low-push high-back low-back");
  second->Closed.Add(second, [] { Tell("closed"); });
  EXPECT_TRUE(ui->PopScreen<Low>());
  EXPECT_EQ(TakeStory(), "low-deactivate low-remove closed");

  EXPECT_EQ(ui->ShowExclusive<Low>(), low);
  EXPECT_EQ(TakeStory(), "high-deactivate high-remove");
  low->Close();
  low->Close();
  EXPECT_EQ(TakeStory(), "low-deactivate low-remove");
  EXPECT_FALSE(ui->PopScreen<Low>());
  EXPECT_FALSE(ui->IsScreenOpen<Low>());
}

TEST_F(FrameworkTest, AViewThatNobodyHasRegisteredIsAFault) {
  std::vector<std::string> errors;
  LogListener log{[&errors](LogLevel level, std::string_view line) {
    if (level == LogLevel::Error) {
      errors.emplace_back(line);
    }
  }};
  EXPECT_FALSE(ui->GetScreen<Unregistered>());
  EXPECT_FALSE(ui->PopScreen<Unregistered>());
  EXPECT_FALSE(ui->PushScreen<Unregistered>());
  EXPECT_EQ(errors, std::vector<std::string>(3, "There is no template for Unregistered"));
}

TEST_F(FrameworkTest, ScreensEndWithTheirScope) {
  ui->PushScreen<Low>();
  Scope& room = views->Child("room", [](Scope&) {});
  auto& controller = room.Get<IUIController>();
  controller.PushScreen<High>();
  controller.EnqueuePopup<TellingPopup>(1);
  EXPECT_TRUE(ui->IsScreenOpen<High>());
  ui->EnqueuePopup<TellingPopup>(2);
  TakeStory();
  room.Dispose();
  loop.Step();
  EXPECT_FALSE(ui->IsScreenOpen<High>());
  EXPECT_TRUE(ui->IsScreenOpen<Low>());
  EXPECT_EQ(TakeStory(), "show2");
}

TEST_F(FrameworkTest, NothingCoversWhatThePlayerHasJustGot) {
  ui->EnqueuePopup<TellingPopup>(1, {.queue = PopupsQueueType::Rewards});
  auto* toast = ui->EnqueuePopup<TellingPopup>(2, {.queue = PopupsQueueType::SocialNotification});
  ui->EnqueuePopup<TellingPopup>(3);
  scope->Get<ScreensController>().HandleBackButton();
  toast->SetActive(false);
  scope->Get<ScreensController>().HandleBackButton();
  EXPECT_EQ(TakeStory(), "show1 show2 show3 back2 back1");
}

TEST_F(FrameworkTest, PopupsOfAQueueComeOneAfterTheOther) {
  auto* first = ui->EnqueuePopup<TellingPopup>(1);
  auto* second = ui->EnqueuePopup<TellingPopup>(2);
  auto* other = ui->EnqueuePopup<TellingPopup>(3, {.queue = PopupsQueueType::Rewards});
  EXPECT_EQ(TakeStory(), "show1 show3");
  EXPECT_EQ(ui->GetActiveOrEnqueuedPopup<TellingPopup>(), first);
  scope->Get<ScreensController>().HandleBackButton();
  other->Close();
  loop.Step();
  scope->Get<ScreensController>().HandleBackButton();  // and not the one that waits over it
  EXPECT_EQ(TakeStory(), "back3 remove3 back1");

  CancellationSource cancellation;
  ui->EnqueuePopup<TellingPopup>(4, {.cancellation = cancellation});
  ui->EnqueuePopup<TellingPopup>(13);
  ui->EnqueuePopup<TellingPopup>(5);
  cancellation.Cancel();
  Task<bool> completion = first->Completion();
  first->Close();
  second->Close();  // before it has been shown
  Run(1);           // each fades before the next one comes
  EXPECT_TRUE(completion.Result());
  EXPECT_EQ(TakeStory(), "remove1 remove2 remove4 show13 remove13 show5");

  TellingPopup::initialize = [](TellingPopup& popup, int) { popup.CloseSilent(); };
  EXPECT_NE(ui->EnqueuePopup<TellingPopup>(6), nullptr);
  EXPECT_EQ(TakeStory(), "remove6");
}

TEST_F(FrameworkTest, PopupsMoveAndCloseByThemselves) {
  auto* hint = ui->EnqueuePopup<Hint>();
  Run(0.4);
  Tap(*hint);  // which was meant for what had been there before
  EXPECT_FALSE(hint->IsCompleted());
  Run(0.4);
  EXPECT_EQ(hint->GetNode().Get(Property::X), 100);
  Tap(*hint);
  EXPECT_TRUE(hint->IsCompleted());
  Run(0.1);
  EXPECT_TRUE(hint->IsLeaving());
  EXPECT_LT(hint->GetNode().Get(Property::X), 100);
  Ref<Hint> gone(hint);
  Run(0.3);
  EXPECT_FALSE(gone);

  hint = ui->EnqueuePopup<Hint>();
  scope->Get<ScreensController>().HandleBackButton();
  EXPECT_TRUE(hint->IsCompleted());
}

TEST_F(FrameworkTest, AskedOnceItActsOnce) {
  auto* dialog = ui->PushScreen<Leave>();
  dialog->ActionPerformed.Add(ui->PushScreen<Low>(), [](bool isDone) { Tell(isDone ? "done" : "not"); });
  TakeStory();
  Run(0.3);
  Node& yes = Find("Leave now")->GetNode();
  Tap(yes);
  Tap(yes);
  EXPECT_EQ(TakeStory(), "do");
  dialog->answer.Set(true);
  Run(0.1);
  EXPECT_EQ(TakeStory(), "done not");
  EXPECT_FALSE(ui->IsScreenOpen<Leave>());

  for (bool isInPlaceOfAnother : {false, true}) {
    dialog = ui->PushScreen<Leave>();
    if (isInPlaceOfAnother) {
      dialog->GetNode().FindBelow<DialogFrame>()->ShowAtOnce();
    }
    Run(0.2);
    TapAt({10, 10});  // which was meant for what had been there before
    EXPECT_TRUE(ui->IsScreenOpen<Leave>());
    TapAt({10, 10});
    EXPECT_FALSE(ui->IsScreenOpen<Leave>());
    EXPECT_EQ(TakeStory(), "");
  }
}

TEST_F(FrameworkTest, ADialogLiesOverAnOpenList) {
  ui->PushScreen<High>();
  stage->Root().FindBelow<DropdownPicker>()->SetOptions({"one", "two"}, 0);
  Run(0.3);
  const Node& chosen = Find("one")->GetNode();
  Tap(chosen);
  Tap(chosen);  // as a double click opens it, too
  Run(0.3);
  Write("TellingPopup", R"(<TellingPopup anchor="top fill" height="50"/>)");
  ui->EnqueuePopup<TellingPopup>();
  Run(0.3);
  ASSERT_TRUE(Find("two")) << "a toast does not";
  ui->PushScreen<Leave>();
  Run(0.5);
  EXPECT_FALSE(Find("two"));
  Tap(Find("Stay here")->GetNode());
  Run(0.5);
  EXPECT_FALSE(ui->IsScreenOpen<Leave>()) << "the first tap is the dialog's";
  ui->PushScreen<Leave>();
  Run(0.5);
  scope->Get<ScreensController>().CloseDialogs(true);
  Run(0.3);
  Tap(chosen);
  EXPECT_FALSE(Find("two")) << "who is too late has meant the dialog";
  Run(0.5);
  Tap(chosen);
  EXPECT_TRUE(Find("two"));
}

TEST_F(FrameworkTest, BackClosesAnOpenListFirst) {
  ui->PushScreen<High>();
  stage->Root().FindBelow<DropdownPicker>()->SetOptions({"one", "two"}, 0);
  Tap(Find("one")->GetNode());
  ASSERT_TRUE(Find("two"));
  TakeStory();
  scope->Get<ScreensController>().HandleBackButton();
  EXPECT_FALSE(Find("two"));
  EXPECT_EQ(TakeStory(), "");
  scope->Get<ScreensController>().HandleBackButton();
  EXPECT_EQ(TakeStory(), "high-back");
}

TEST_F(FrameworkTest, ALongTextLeavesTheButtonsInSight) {
  std::string text;
  for (int i = 0; i < 300; ++i) {
    text += "Many words make a long text. ";
  }
  ConfigurableDialog::Show(*ui, {.HeaderText = "Header", .BodyText = text, .Buttons = {{.TextKey = "stay"}}});
  Run(0.5);
  Photograph("dialog-long");
  const Node& button = Find("stay")->GetNode();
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
    EXPECT_NEAR(yes.ToStage()({}).y, top - height / 2, 0.1);
  }
}

TEST_F(FrameworkTest, AFilledDialogIsFilledAnewAsAWhole) {
  auto* dialog = ConfigurableDialog::Show(*ui, {.HeaderText = "Header",
                                                .TitleText = "Title",
                                                .BodyText = Literal("a</noparse><b>name"),
                                                .PlayerId = 7,
                                                .ShowCloseButton = false,
                                                .Rewards = {{data::Currency::Chips, 500}, {data::Currency::Tickets, 3}},
                                                .Buttons = {{.TextKey = "one"},
                                                            {.TextKey = "two", .Color = ColoredButtonColor::Red},
                                                            {.TextKey = "three"},
                                                            {.TextKey = "four"}},
                                                .OnClose = [] { Tell("closed"); }});
  Run(0.4);
  Photograph("configurable-dialog");
  EXPECT_TRUE(Find("three"));
  EXPECT_FALSE(Find("four"));
  dialog->HandleBackButton();
  EXPECT_TRUE(ui->IsScreenOpen<ConfigurableDialog>());

  auto tell = [] { Tell("clicked"); };
  EXPECT_EQ(dialog, ConfigurableDialog::Show(
                        *ui, {.BodyTextKey = "ui.common.text.test",
                              .ShowCloseButtonSecondsDelay = 1,
                              .Buttons = {{.TextKey = "stay", .OnClickAction = tell, .CloseDialogOnClick = false}},
                              .OnClose = [] { Tell("closed-again"); }}));
  Run(0.4);
  for (const char* gone : {"Header", "Title", "name", "three"}) {
    EXPECT_FALSE(Find(gone)) << gone;
  }
  Tap(Find("stay")->GetNode());
  dialog->HandleBackButton();
  EXPECT_TRUE(ui->IsScreenOpen<ConfigurableDialog>());
  auto end = std::chrono::steady_clock::now() + std::chrono::seconds(3);
  while (ui->IsScreenOpen<ConfigurableDialog>() && std::chrono::steady_clock::now() < end) {
    Run(0.05);
    dialog->HandleBackButton();
  }
  EXPECT_EQ(TakeStory(), "clicked closed-again");
}

TEST_F(FrameworkTest, ResultsAreToldOnce) {
  for (const char* key : {"id_copied", "id_copied", "room_is_filled", ""}) {
    ui->EnqueueResultPopup({.Key = key});
  }
  Run(0.5);
  Photograph("toast");
  std::string first = ui->GetActiveOrEnqueuedPopup<ActionResultPopup>(PopupsQueueType::ActionResults)->ErrorKey();
  Run(2.5);
  auto* toast = ui->GetActiveOrEnqueuedPopup<ActionResultPopup>(PopupsQueueType::ActionResults);
  ASSERT_TRUE(toast);
  EXPECT_EQ(first + " " + toast->ErrorKey(), "id_copied room_is_filled");
}

TEST_F(FrameworkTest, TheWaitingScreenGoesSlowlyAndInNobodysWay) {
  ui->PushScreen<Low>();
  ui->PushScreen<WaitingScreen>()->SetTransitionType(WaitingScreenTransitionType::ToGameTable);
  Run(0.4);
  Photograph("waiting-screen");
  TakeStory();
  scope->Get<ScreensController>().HandleBackButton();
  EXPECT_EQ(TakeStory(), "");
  ui->PopScreen<WaitingScreen>();
  EXPECT_FALSE(ui->IsScreenOpen<WaitingScreen>());
  Run(0.1);
  EXPECT_TRUE(stage->Root().FindBelow<WaitingScreen>());
  scope->Get<ScreensController>().HandleBackButton();
  EXPECT_EQ(TakeStory(), "low-back");
  Run(0.6);
  EXPECT_FALSE(stage->Root().FindBelow<WaitingScreen>());
}

TEST_F(FrameworkTest, AnotherClientLeavesOnlyANewBeginning) {
  ui->EnqueuePopup<ConnectionLostPopup>();
  Run(0.1);
  Photograph("connection-lost");
  ui->EnqueuePopup<AnotherClientConnectedPopup>({.queue = PopupsQueueType::AnotherClientConnected});
  Run(0.6);
  Photograph("another-client");
  Tap(stage->Root().FindBelow<AnotherClientConnectedPopup>()->GetNode().FindBelow<Button>()->GetNode());
  EXPECT_EQ(application.story, "reset ");
}

TEST_F(FrameworkTest, TheFirstExamplesWorkAsPrinted) {
  std::string page = *ReadFile("source/src/ui/README.md");
  for (std::string name : {"LeaveDialog", "PrizePopup"}) {
    std::size_t begin = page.find("<" + name);
    std::string end = "</" + name + ">";
    Write(name, page.substr(begin, page.find(end) + end.size() - begin));
  }
  Scope& examples = views->Child("examples", [](Scope& inner) { RegisterViews<LeaveDialog, PrizePopup>(inner); });
  ui = &examples.Get<IUIController>();
  ui->PushScreen<LeaveDialog>();
  Run(0.4);
  Photograph("example-dialog");
  Tap(*stage->Root().FindBelow("yes"));
  Run(0.4);
  EXPECT_EQ(application.story, "quit ");
  EXPECT_FALSE(ui->IsScreenOpen<LeaveDialog>());
  auto* popup = ui->EnqueuePopup<PrizePopup>(data::ResourceData{.Amount = 500});
  Run(0.6);
  Photograph("example-popup");
  EXPECT_TRUE(Find("500"));
  Tap(*stage->Root().FindBelow("close"));
  EXPECT_TRUE(popup->IsCompleted());
}

TEST_F(FrameworkTest, DialogsLeaveNoMemoryBehind) {
  int before = 0;
  for (int i = 0; i < 1000; ++i) {
    before = i == 1 ? Scope::Living() : before;  // when there is a layer for them
    ConfigurableDialog::Show(*ui, {.HeaderText = "Header", .Buttons = {{.TextKey = "one"}}});
    loop.Step(1 / 60.0);
    ui->PopScreen<ConfigurableDialog>();
    loop.Step(1 / 60.0);
  }
  EXPECT_EQ(Scope::Living(), before);
}

/// A phone with a notch, and maybe a banner.
class PhoneScreen : public device::Screen, public IBanner {
 public:
  void Show() override {}
  int Width() const override { return 1080; }
  int Height() const override { return 2000; }
  device::Edges HiddenEdges() const override { return {.top = 0.05f}; }
  bool IsBannerShown() const override { return banner.has_value(); }
  std::optional<Rect> BannerRect() const override { return banner; }

  std::optional<Rect> banner;
};

TEST_F(FrameworkTest, ScreensAreClearOfNotchAndBanner) {
  PhoneScreen screen;
  Scope& phone =
      scope->Child("phone", [&](Scope& inner) { inner.Existing(screen).As<device::Screen>().As<IBanner>(); });
  stage->Resize({1080, 2000});
  auto& area = *MakeNode(phone, "SafeArea", stage->Root()).Find<SafeArea>();
  area.Changed.Add(&area, [] { Tell("changed"); });
  auto bottom = [&](std::optional<Rect> banner) {
    screen.banner = banner;
    screen.BannerStateChanged.Raise();
    screen.BannerStateChanged.Raise();
    EXPECT_EQ(area.GetNode().ToStage()({}).y, 100);
    return area.GetNode().Size(Height) + 100;
  };
  EXPECT_EQ(bottom({}), 2000);
  EXPECT_NEAR(bottom(Rect{0, 0, 320, 50}), 2000 - 168.75f, 0.01f);
  EXPECT_NEAR(bottom(Rect{}), 1850, 0.01f);
  EXPECT_EQ(bottom({}), 2000);
  EXPECT_EQ(TakeStory(), "changed changed changed");
  stage->Resize({1080, 1000});
  stage->LayOut();
  EXPECT_EQ(area.GetNode().Size(Height), 950);
}

}  // namespace

}  // namespace client
