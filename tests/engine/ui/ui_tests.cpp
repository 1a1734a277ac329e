/*
 * Drives buttons, toggles, sliders, scroll views, lists and pagers with simulated touches and
 * checks where things end up on the stage and which events are reported. Make() builds a tree from
 * markup, the test presses, moves and releases at stage coordinates, and Run() lets animations and
 * flings advance. Handlers write to an event log, which TakeEventLog() returns and empties. The
 * list tests share a fixture whose rows carry a number that also sets their height; its Rows()
 * checks on each call that the visible rows follow each other without a gap.
 */
#include <random>

#include "ui_test.h"

namespace ui {

namespace {

TEST_F(UiTest, HandlersMayDestroyTheirDialog) {
  Node& dialog = Make(R"(<Box fill="#FFFFFF" anchor="fill"><Button anchor="fill"/></Box>)");
  auto& button = *dialog.FindInTree<Button>();
  // Runs while the button is still reporting the click; destroying the dialog destroys the button,
  // and the second handler, bound to that button, must then be skipped.
  button.Clicked.Add(&button, [&] { dialog.Destroy(); });
  button.Clicked.Add(&button, [] { RecordEvent("too-late"); });
  stage->GetPointerInput().Press({5, 5});
  stage->GetPointerInput().Release({5, 5});
  EXPECT_EQ(eventLog, "");
  EXPECT_TRUE(stage->Root().Children().empty());
}

/// Whatever the fingers do, a button is clicked at most once and does not stay pressed.
TEST_F(UiTest, OneTouchIsOneClick) {
  constexpr Point OnButton{50, 50};
  constexpr Point OnOtherButton{150, 50};
  constexpr Point Outside{500, 500};
  PointerInput& fingers = stage->GetPointerInput();
  Button* button = nullptr;
  struct Case {
    const char* name;
    // What the fingers do after the common start in the loop, which leaves finger 0 pressed on the
    // button.
    std::function<void()> touch;
    const char* expectedLog;
  };
  // button is captured by reference, since each round of the loop assigns a new one before it
  // calls touch.
  const Case cases[] = {
      {"a tap", [&] { fingers.Release(OnButton); }, "clicked"},
      {"slides out and back", [&] { fingers.Move(Outside), fingers.Move(OnButton), fingers.Release(OnButton); },
       "clicked"},
      {"released outside", [&] { fingers.Move(Outside), fingers.Release(Outside); }, ""},
      {"released on another button", [&] { fingers.Release(OnOtherButton); }, ""},
      {"a second finger on it",
       [&] { fingers.Press(OnButton, 1), fingers.Release(OnButton, 1), fingers.Release(OnButton); }, "clicked"},
      {"a second finger stays",
       [&] { fingers.Press(OnButton, 1), fingers.Release(OnButton), fingers.Release(OnButton, 1); }, "clicked"},
      {"one finger each",
       [&] { fingers.Press(OnOtherButton, 1), fingers.Release(OnButton), fingers.Release(OnOtherButton, 1); },
       "clicked other"},
      {"cancelled by the system", [&] { fingers.Cancel(), fingers.Release(OnButton); }, ""},
      {"disabled meanwhile", [&] { button->SetInteractable(false), fingers.Release(OnButton); }, ""},
      {"hidden meanwhile", [&] { button->SetActive(false), fingers.Release(OnButton); }, ""},
      {"its dialog closes", [&] { button->GetNode().TemplateRoot().Destroy(), fingers.Release(OnButton); }, ""},
  };
  for (const Case& test : cases) {
    SCOPED_TRACE(test.name);
    // Lies under the dialog; "below" is in no expected log, so a touch that falls through fails
    // the case.
    Make(R"(<Button anchor="fill"/>)").Find<Button>()->Clicked.Add(stage, [] { RecordEvent("below"); });
    Node& dialog = Make(R"(<Box anchor="left top" width="200" height="100" fill="#FFFFFF" layout="Row">
                             <Button width="100" height="100"><Animator><Flag name="Pressed" y="0 8"/></Animator></Button>
                             <Button width="100" height="100"/>
                           </Box>)");
    // Becomes empty when a case destroys the dialog; animator then refers to a destroyed component
    // and must not be used.
    core::WeakRef<Node> openDialog = &dialog;
    button = dialog.Children()[0]->Find<Button>();
    button->Clicked.Add(button, [] { RecordEvent("clicked"); });
    dialog.Children()[1]->Find<Button>()->Clicked.Add(button, [] { RecordEvent("other"); });
    auto& animator = *button->GetNode().Find<Animator>();
    fingers.Press(OnButton);
    EXPECT_TRUE(animator.IsOn("Pressed"));
    fingers.Move(OnButton + Point{30, 0});
    EXPECT_TRUE(animator.IsOn("Pressed"));
    fingers.Move(Outside);
    EXPECT_FALSE(animator.IsOn("Pressed"));
    fingers.Move(OnButton);
    EXPECT_TRUE(animator.IsOn("Pressed"));
    test.touch();
    EXPECT_EQ(TakeEventLog(), test.expectedLog);
    if (openDialog) {
      EXPECT_FALSE(animator.IsOn("Pressed"));
    }
    stage->Root().DestroyChildren();
    loop.Step(1);  // so that the next touch is not part of a double click
  }
}

TEST_F(UiTest, AButtonThatShrinksWhenPressedIsClickedUpToItsEdge) {
  Make(R"(<Button anchor="left top" width="100" height="100">
            <Animator><Flag name="Pressed" scale="1 0.9" seconds="0.08"/></Animator></Button>)")
      .Find<Button>()
      ->Clicked.Add(stage, [] { RecordEvent("clicked"); });
  // At scale 0.9 the button is 90 wide, so x = 97 lies outside what is drawn but inside the 100 it
  // had at the press.
  stage->GetPointerInput().Press({97, 50});
  Run(0.2);
  stage->GetPointerInput().Release({97, 50});
  EXPECT_EQ(TakeEventLog(), "clicked");
}

TEST_F(UiTest, ControlsFollowTheFinger) {
  Node& root = Make(R"(<Column anchor="left top" width="200">
                         <Button height="100" anchor="fill"/>
                         <Toggle height="100" anchor="fill"><Animator><Flag name="On" x="0 9"/></Animator></Toggle>
                         <Slider height="100" anchor="fill" from="10" to="20" step="2" value="12">
                           <Node id="knob" anchor="left"/>
                         </Slider>
                       </Column>)");
  auto& button = *root.FindInTree<Button>();
  auto& toggle = *root.FindInTree<Toggle>();
  auto& slider = *root.FindInTree<Slider>();
  button.Clicked.Add(&button, [] { RecordEvent("clicked"); });
  toggle.Changed.Add(&toggle, [](bool isOn) { RecordEvent(isOn ? "on" : "off"); });
  slider.Changed.Add(&slider, [](float value) { RecordEvent(std::to_string(std::lround(value))); });
  slider.ChangeFinished.Add(&slider, [] { RecordEvent("finished"); });
  auto swipe = [&](Point from, Point to) {
    stage->GetPointerInput().Press(from);
    stage->GetPointerInput().Move(to);
    stage->GetPointerInput().Release(to);
    return TakeEventLog();
  };
  // The controls are 100 high each, so y = 50, 150 and 250 hit the middle of the button, the
  // toggle and the slider.
  EXPECT_EQ(swipe({50, 50}, {50, 50}), "clicked");
  EXPECT_EQ(swipe({50, 150}, {50, 150}), "on");
  // Half of the width is 15, or 2.5 steps of 2 from 10; it rounds up to 3 steps, 16.
  EXPECT_EQ(swipe({100, 250}, {100, 250}), "16 finished");  // not 15, because the slider moves in steps
  EXPECT_EQ(swipe({100, 250}, {100, 900}), "");
  // Beyond the right end the value stops at 20, and the knob at the full width of 200.
  EXPECT_EQ(swipe({100, 250}, {900, 250}), "20 finished");
  EXPECT_EQ(root.Children()[2]->Children()[0]->Position().x, 200);
  loop.Step();
  EXPECT_EQ(toggle.GetNode().Position().x, 9);

  toggle.Set(true);
  toggle.SetWithoutNotifying(false);
  slider.SetWithoutNotifying(14);
  slider.SetRange(14, 14);
  EXPECT_EQ(root.Children()[2]->Children()[0]->Position().x, 0);  // the range is empty
  slider.SetRange(14, 18);
  EXPECT_EQ(root.Children()[2]->Children()[0]->Position().x, 0);
  EXPECT_EQ(TakeEventLog(), "");
  for (Control* control : std::initializer_list<Control*>{&button, &toggle, &slider}) {
    control->SetInteractable(false);
    EXPECT_EQ(swipe(control->GetNode().ToStage()({50, 50}), control->GetNode().ToStage()({50, 50})), "");
  }
}

/// Only a click can be the first half of a double click.
TEST_F(UiTest, ATapAfterADragIsNoDoubleClick) {
  Make(R"(<ScrollView anchor="fill"><Toggle anchor="fill top" height="3000"/></ScrollView>)");
  // 30 units are enough for the scroll view to take over, so the toggle gets no click; the tap
  // after it is what turns it on.
  stage->GetPointerInput().Press({500, 250});
  stage->GetPointerInput().Release({500, 220});
  stage->GetPointerInput().Press({500, 250});
  stage->GetPointerInput().Release({500, 250});
  EXPECT_TRUE(stage->Root().FindInTree<Toggle>()->IsOn());
}

TEST_F(UiTest, ScrollFlingsAndSpringsBack) {
  scope->Get<Templates>().RegisterComponents<TouchRecorder>();
  Node& root =
      Make(R"(<ScrollView anchor="fill"><TouchRecorder name="content" anchor="fill top" height="3100"/></ScrollView>)");
  auto& scroll = *root.Find<ScrollView>();
  Node& content = *root.Children()[0];
  auto top = [&] { return content.ToStage()({}).y; };
  auto drag = [&](float from, float to) {
    // Spread over 8 frames of 1/64 s, so that the finger has a speed at the release, which the
    // fling continues.
    stage->GetPointerInput().Press({500, from});
    for (int i = 1; i <= 8; ++i) {
      stage->GetPointerInput().Move({500, std::lerp(from, to, static_cast<float>(i) / 8)});
      Run(1 / 64.0);
    }
    stage->GetPointerInput().Release({500, to});
  };
  drag(100, 500);  // past the start
  // The finger went 400 past the start, but the content follows by less, between 100 and 300.
  EXPECT_GT(top(), 100);
  EXPECT_LT(top(), 300);
  Run(2);
  EXPECT_NEAR(top(), 0, 0.1);
  drag(900, 500);
  EXPECT_LT(top(), -300);
  Run(0.25);
  EXPECT_LT(top(), -500);  // keeps moving after the release
  TakeEventLog();
  stage->GetPointerInput().Press({500, 500});
  float heldTop = top();
  Run(0.25);
  EXPECT_EQ(top(), heldTop);
  stage->GetPointerInput().Release({500, 500});
  EXPECT_EQ(TakeEventLog(), "");  // this touch only stopped the content
  stage->GetPointerInput().Press({500, 500});
  stage->GetPointerInput().Release({500, 500});
  EXPECT_EQ(TakeEventLog(), "content-press content-release content-click");
  EXPECT_TRUE(scroll.OnWheel(100));
  EXPECT_EQ(top(), 0);
  drag(900, 500);
  // Hiding the view ends the fling; without that, the content would go on moving when shown again.
  root.SetActive(false);
  root.SetActive(true);
  float topWhenShownAgain = top();
  Run(0.25);
  EXPECT_EQ(top(), topWhenShownAgain);
  // Far past the end: it springs back to 1000 - 3100 = -2100, where the bottom of the content
  // meets that of the view.
  scroll.ScrollBy(9000);
  Run(2);
  EXPECT_NEAR(top(), -2100, 0.1);
  Recorder recorder;
  stage->Draw(recorder);
  Run(1);
  EXPECT_FALSE(stage->NeedsRedraw());  // everything has stopped
}

TEST_F(UiTest, TheWidgetsOfTheExampleLoad) {
  // A scope of its own, so that the widgets load with what InstallUi() sets up and not with the
  // fixture's templates. The paths are relative to the working directory.
  auto example =
      core::Scope::Create("example", [](core::Scope& example) { InstallUi(example, {"source/examples/ui"}); });
  Stage& stage = example->Get<Stage>();
  for (const auto& file : std::filesystem::directory_iterator("source/examples/ui/widgets")) {
    MakeNode(*example, file.path().stem(), stage.Root());
  }
  // Proves that the loop found files: with an empty folder it would pass without loading anything.
  EXPECT_TRUE(stage.Root().FindInTree<Slider>());
}

class NumberRow : public Component {
 public:
  // Gives rows different but repeatable heights: number 5 gets 40 + 185 % 160 = 65. From 0 up they
  // lie between 40 and 199.
  void Show(int number) {
    this->number = number;
    GetNode().SetSize(Height, static_cast<float>(40 + number * 37 % 160));
  }

  int number = -1;
};

// Holds a list that fills the 1000 x 1000 stage, with 10 between rows and 20 of padding above and
// below, so rows at rest lie between y = 20 and y = 980. Tests that need other attributes point
// list to a new one, and Rows() follows it.
class ListTest : public UiTest {
 protected:
  ListTest() {
    Write("Row", R"(<NumberRow/>)");
    RegisterView<NumberRow>(*scope, "Row");
    list = Make(R"(<List anchor="fill" spacing="10" padding="0 20"/>)").Find<List>();
    stage->LayOut();
  }

  static std::vector<int> Numbers(int from, int to) {
    std::vector<int> numbers;
    for (int i = from; i < to; ++i) {
      numbers.push_back(i);
    }
    return numbers;
  }

  /// Returns the visible rows from top to bottom. Fails if there is a gap or an overlap.
  std::vector<NumberRow*> Rows() {
    std::vector<NumberRow*> rows;
    list->GetNode().ForEachInTree<NumberRow>([&](NumberRow& row) {
      if (row.IsActive()) {
        rows.push_back(&row);
      }
    });
    // The tree need not hold the rows in the order of their numbers, and the checks below compare
    // neighbours.
    std::ranges::sort(rows, {}, &NumberRow::number);
    for (std::size_t i = 1; i < rows.size(); ++i) {
      EXPECT_EQ(rows[i]->number, rows[i - 1]->number + 1);
      EXPECT_NEAR(Top(*rows[i]), Top(*rows[i - 1]) + rows[i - 1]->GetNode().Size(Height) + 10, 0.01);
    }
    return rows;
  }

  static float Top(const Component& row) { return row.GetNode().ToStage()({}).y; }

  List* list = nullptr;
};

TEST_F(ListTest, RowsFillTheViewHoweverFastItIsFlung) {
  std::set<int> shownNumbers;
  std::size_t maxRowCount = 0;
  list->ShowRows(10'000, [&](std::size_t index) -> Component& {
    auto& row = list->TakeRow<NumberRow>();
    row.Show(static_cast<int>(index));
    shownNumbers.insert(row.number);
    return row;
  });
  // Small steps, jumps of several views, and both directions. 30 times 60,000 goes past the end,
  // as 10,000 rows average 119.5 plus 10 of spacing, about 1.3 million in all.
  for (float distance : {7.0f, 90.0f, 4000.0f, -300.0f, 60'000.0f, -2500.0f}) {
    for (int i = 0; i < 30; ++i) {
      NumberRow* middleRow = Rows()[Rows().size() / 2];
      int number = middleRow->number;
      float top = Top(*middleRow);
      list->ScrollBy(distance);
      std::vector<NumberRow*> rows = Rows();
      // While the view is pulled past an end, a gap there is expected. 970 is the lower padding
      // edge, 980, less the spacing: if the last row ends there, the next one would start right at
      // the edge.
      if (list->Overshoot() == 0) {
        EXPECT_LE(Top(*rows.front()), 20);
        EXPECT_GE(Top(*rows.back()) + rows.back()->GetNode().Size(Height), 970);
      }
      if (middleRow->IsActive() && middleRow->number == number) {
        EXPECT_NEAR(Top(*middleRow), top - distance, 0.1);
      }
      // Children include the inactive rows, so the limit below shows that rows are reused and do
      // not pile up.
      maxRowCount = std::max(maxRowCount, list->GetNode().Children().size());
    }
  }
  EXPECT_LT(maxRowCount, 30u);
  EXPECT_EQ(shownNumbers.size(), static_cast<std::size_t>(*shownNumbers.rbegin()) + 1);  // no row was skipped
  EXPECT_GT(shownNumbers.size(), 9000u);
}

TEST_F(ListTest, CellsOfAGridKeepToTheirRow) {
  // The child in the markup becomes the head: it takes the full width and scrolls away with the
  // rows. The columns share 1000 less two gaps of 10, so they start 1010 / 3, about 336.7, apart.
  list = Make(R"(<List anchor="fill" spacing="10" columns="3"><Node height="300"/></List>)").Find<List>();
  Node& head = *list->GetNode().Children()[0];
  stage->LayOut();
  EXPECT_EQ(head.Size(), (Point{1000, 300}));
  list->Show<NumberRow>(Numbers(0, 1000));
  for (float distance : {0.0f, 7.0f, 250.0f, 9000.0f, -40.0f, -3000.0f, 80'000.0f, 400.0f, -90'000.0f}) {
    list->ScrollBy(distance);
    list->ScrollBy(-list->Overshoot());
    stage->LayOut();
    std::map<int, std::vector<Rect>> rows;
    list->GetNode().ForEachInTree<NumberRow>([&](NumberRow& cell) {
      if (cell.IsActive()) {
        Point corner = cell.GetNode().ToStage()({});
        EXPECT_NEAR(corner.x, static_cast<float>(cell.number % 3) * 1010 / 3, 0.1);
        rows[cell.number / 3].push_back({corner.x, corner.y, cell.GetNode().Size(Width), cell.GetNode().Size(Height)});
        // Cells are as high as the tallest in their row, so one may be higher than its own number
        // asks for.
        EXPECT_GE(cell.GetNode().Size(Height), static_cast<float>(40 + cell.number * 37 % 160));
      }
    });
    Rect top{0, head.ToStage()({}).y, 1000, 300};
    const Rect* above = head.IsActive() ? &top : nullptr;
    // The head shows exactly while row 0 is in view and its top, less the spacing of 10, is at or
    // below the upper edge.
    EXPECT_EQ(head.IsActive(), rows.begin()->first == 0 && rows.begin()->second[0].y >= 10);
    for (const auto& [number, cells] : rows) {
      EXPECT_EQ(cells.size(), number == 333 ? 1u : 3u);
      for (const Rect& cell : cells) {
        EXPECT_EQ(cell.y, cells[0].y);
        EXPECT_EQ(cell.height, cells[0].height);
        EXPECT_TRUE(!above || std::abs(above->Bottom() + 10 - cell.y) < 0.1f);
      }
      above = &cells[0];
    }
  }
  list->Show<NumberRow>(Numbers(-3, 1000), 3);
  EXPECT_TRUE(head.IsActive());  // at the top, new items appear below the head
}

TEST_F(ListTest, HasAtLeastOneColumn) {
  list = Make(R"(<List anchor="fill" spacing="10" columns="0"/>)").Find<List>();
  stage->LayOut();
  list->Show<NumberRow>(Numbers(0, 2));
  // Rows() also checks that the two lie below each other, as in a list with one column.
  EXPECT_EQ(Rows().size(), 2u);
}

TEST_F(ListTest, RefreshKeepsTheScrollPosition) {
  list->Show<NumberRow>(Numbers(0, 100));
  list->ScrollBy(2000);
  std::vector<NumberRow*> rows = Rows();
  float top = Top(*rows[1]);
  int number = rows[1]->number;
  list->Show<NumberRow>(Numbers(0, 120));
  // Compares pointers: the same components must stay in use for the same places.
  EXPECT_EQ(Rows(), rows);
  // Seven items come above, so the index of each old item grows by 7; given that count, the list
  // keeps its rows where they are.
  list->Show<NumberRow>(Numbers(-7, 120), 7);
  EXPECT_EQ(Rows(), rows);
  EXPECT_EQ(rows[1]->number, number);
  EXPECT_EQ(Top(*rows[1]), top);
  list->Show<NumberRow>(Numbers(0, 2));
  Run(2);
  EXPECT_EQ(Rows().size(), 2u);
  EXPECT_NEAR(Top(*Rows()[0]), 20, 0.2);
  list->Show<NumberRow>(Numbers(0, 0));
  EXPECT_TRUE(Rows().empty());
}

TEST_F(ListTest, StaysNearTheTopWhenTheFirstRowIsRemoved) {
  std::vector<int> oldNumbers = Numbers(0, 100);
  list->Show<NumberRow>(oldNumbers);
  // Row 0 is 40 high and started at 20, so it now ends at 30, still in view, when it is removed.
  list->ScrollBy(30);
  std::vector<int> newNumbers = Numbers(1, 100);
  list->Show<NumberRow>(newNumbers, list->CountItemsAddedAbove(oldNumbers, newNumbers));
  EXPECT_EQ(Rows()[0]->number, 1);
}

TEST_F(ListTest, RowsMayGrowOrGo) {
  list->Show<NumberRow>(Numbers(0, 100));
  NumberRow* row = Rows()[2];
  NumberRow* next = Rows()[3];
  float top = Top(*row);
  // A row may change its size by itself; the next layout must move those below it.
  row->GetNode().SetSize(Height, 700);
  stage->LayOut();
  EXPECT_EQ(Top(*next), top + 700 + 10);
  Rows();
  // Destroyed from outside, so the list must drop it and close the gap, which puts the next row in
  // its place.
  row->Destroy();
  list->ScrollBy(0);
  Run(1);
  EXPECT_EQ(Top(*next), top);
}

TEST_F(ListTest, JumpsAsFarAsItCan) {
  list->Show<NumberRow>(Numbers(0, 100));
  stage->GetPointerInput().Press({500, 900});
  stage->GetPointerInput().Move({500, 500});
  Run(1 / 64.0);
  stage->GetPointerInput().Release({500, 500});
  list->JumpTo(50);
  Run(0.25);                         // the fling does not continue
  EXPECT_EQ(Rows()[1]->number, 50);  // the end of the previous row is visible in the padding
  EXPECT_EQ(Top(*Rows()[1]), 20);
  // No rows follow the last one, so it cannot go up to 20; it stops with its end at the padding,
  // 1000 - 20 = 980.
  list->JumpTo(99);
  EXPECT_EQ(Rows().back()->number, 99);
  EXPECT_NEAR(Top(*Rows().back()) + Rows().back()->GetNode().Size(Height), 980, 0.1);
}

TEST_F(ListTest, ScrollsToAnItem) {
  list->Show<NumberRow>(Numbers(0, 3000));
  std::set<std::size_t> shownIndices;
  list->RowShown.Add(list, [&](std::size_t index) { shownIndices.insert(index); });
  // expectedY is where the aligned points of item and view meet: 20 for tops, 500 for middles, 980
  // for bottoms. 0 marks items too near an end of the list to get there, whose position is not
  // compared.
  for (auto [index, alignment, expectedY] : std::initializer_list<std::tuple<int, ScrollAlignment, float>>{
           {2000, {}, 20}, {1999, {0.5f, 0.5f}, 500}, {12, {1, 1}, 980}, {2, {1, 1}, 0}, {2999, {}, 0}}) {
    for (float seconds : {0.0f, 0.5f}) {
      shownIndices.clear();
      if (seconds > 0) {
        list->JumpTo(index > 1000 ? 1 : 2500);
        Motion motion = list->ScrollTo(index, seconds, alignment);
        Run(0.25);
        Rows();
        EXPECT_TRUE(motion.IsPlaying());
        Run(0.3);
        EXPECT_FALSE(motion.IsPlaying());
        // The way is about 2,000 rows or more, so fewer than 200 shown means that the animation
        // leaves most of them out.
        EXPECT_LT(shownIndices.size(), 200u);
      } else {
        list->JumpTo(index, alignment);
      }
      Rows();
      auto* row = list->Find<NumberRow>(index);
      ASSERT_TRUE(row);
      if (expectedY > 0) {
        EXPECT_NEAR(Top(*row) + alignment.itemFraction * row->GetNode().Size(Height), expectedY, 0.5) << index;
      }
      EXPECT_EQ(list->Overshoot(), 0);
    }
  }
  EXPECT_NEAR(list->DistanceToEnd(), 0, 0.1);
  EXPECT_GT(list->DistanceToStart(), 3000 * 100);
  list->ScrollTo(0, 1);
  Run(0.3);
  stage->GetPointerInput().Press({500, 500});  // a touch stops the animation
  float before = list->DistanceToStart();
  Run(0.3);
  EXPECT_EQ(list->DistanceToStart(), before);
  stage->GetPointerInput().Release({500, 500});
  list->JumpTo(0);
  list->SetPadding({0, 300, 0, 0});
  EXPECT_EQ(Top(*Rows()[0]), 300);
}

TEST_F(ListTest, RowsComeAtBothEndsOfAFling) {
  int from = 0;
  int to = 10'000;
  list->Show<NumberRow>(Numbers(from, to));
  list->JumpTo(5000);
  std::minstd_rand random(7);
  for (int fling = 0; fling < 40; ++fling) {
    float distance = fling % 3 == 0 ? 700 : -700;
    stage->GetPointerInput().Press({500, 500});
    for (int i = 1; i <= 4; ++i) {
      stage->GetPointerInput().Move({500, 500 + distance * static_cast<float>(i) / 4});
      Run(1 / 64.0);
    }
    stage->GetPointerInput().Release({500, 500 + distance});
    for (int frame = 0; frame < 30; ++frame) {
      Run(1 / 64.0);
      std::vector<NumberRow*> rows = Rows();
      // Item 5000 is far from both ends, so the view must be filled on each frame. ASSERT ends the
      // test at the first failure instead of repeating it for up to 1,200 frames.
      ASSERT_LE(Top(*rows.front()), 20);
      ASSERT_GE(Top(*rows.back()) + rows.back()->GetNode().Size(Height), 980);
      int addedBefore = static_cast<int>(random() % 3);
      int addedAfter = static_cast<int>(random() % 3);
      int number = rows[1]->number;
      float top = Top(*rows[1]);
      from -= addedBefore;
      to += addedAfter;
      // Items arrive at both ends during the fling; the count of those above lets the list keep
      // the second row exactly in place.
      list->Show<NumberRow>(Numbers(from, to), addedBefore);
      ASSERT_EQ(Rows()[1]->number, number);
      ASSERT_EQ(Top(*Rows()[1]), top);
    }
  }
}

TEST_F(ListTest, StaysScrolledToTheEnd) {
  list = Make(R"(<List anchor="fill" spacing="10" padding="0 20" keepsEnd="true"/>)").Find<List>();
  list->Show<NumberRow>(Numbers(0, 2));
  stage->LayOut();
  EXPECT_EQ(Top(*Rows()[0]), 20);  // everything fits
  for (int count : {50, 51, 40}) {
    list->Show<NumberRow>(Numbers(0, count));
    EXPECT_EQ(Rows().back()->number, count - 1);
    EXPECT_NEAR(list->DistanceToEnd(), 0, 0.1);
  }
  stage->Resize({1000, 600});  // as if a keyboard had opened
  stage->LayOut();
  EXPECT_EQ(Rows().back()->number, 39);
  EXPECT_NEAR(list->DistanceToEnd(), 0, 0.1);
  stage->Resize({1000, 1000});
  stage->LayOut();
  EXPECT_NEAR(list->DistanceToEnd(), 0, 0.1);
  list->ScrollBy(-700);
  float top = Top(*Rows()[1]);
  list->Show<NumberRow>(Numbers(-5, 60), 5);
  EXPECT_EQ(Top(*Rows()[1]), top);  // the position is kept while the player reads older items
}

TEST_F(ListTest, AGridHasHeadingsAndAsManyColumnsAsFit) {
  Node& root = Make(R"(<List width="1000" height="1000" anchor="left top" cellWidth="300" spacing="10"/>)");
  list = root.Find<List>();
  stage->LayOut();
  auto show = [this](std::size_t index) -> Component& {
    auto& row = list->TakeRow<NumberRow>();
    row.Show(static_cast<int>(index));
    return row;
  };
  // Items 0, 5 and 6 are headings, which take a whole row. Three cells need 3 * 300 + 2 * 10 = 920
  // of the 1000; a fourth would need 1230.
  list->ShowRows(300, show, 0, {0, 5, 6});
  auto describeColumns = [&] {
    stage->LayOut();
    std::string columns;
    list->ForEachVisible<NumberRow>([&](NumberRow& row, std::size_t index) {
      float x = row.GetNode().ToStage()({}).x;
      if (index < 12) {
        // '=' is an item of full width, '|' the first cell of a row and '.' a further cell.
        columns += row.GetNode().Size(Width) == list->GetNode().Size(Width) ? '=' : x == 0 ? '|' : '.';
      }
    });
    return columns;
  };
  EXPECT_EQ(describeColumns(), "=|..|==|..|.");
  // 700 has room for two cells, which need 610, but not for three.
  root.SetSize(Width, 700);
  EXPECT_EQ(describeColumns(), "=|.|.==|.|.|");
}

TEST_F(UiTest, PagerSnapsToAPanel) {
  scope->Get<Templates>().RegisterComponents<TouchRecorder>();
  Write("Panel", R"(<TouchRecorder name="panel" width="400" height="100"/>)");
  RegisterView<TouchRecorder>(*scope, "Panel");
  auto& pager = *Make(R"(<Pager anchor="top fill" height="100" spacing="20"/>)").Find<Pager>();
  std::map<const Node*, float> values;
  pager.PanelMoved.Add(&pager, [&](const Node* panel, float value) { values[panel] = value; });
  pager.PanelSelected.Add(&pager, [](std::size_t index) { RecordEvent(std::to_string(index)); });
  for (int i = 0; i < 5; ++i) {
    pager.AddPanel<TouchRecorder>();
  }
  stage->LayOut();
  const auto& panels = pager.GetNode().Children();
  // A panel of 400 in the middle of 1000 starts at 300; with the spacing, panels are 420 apart.
  EXPECT_EQ(panels[0]->ToStage()({}).x, 300);
  // The frame count sets the speed: 3 frames make a flick, 60 take nearly a second. The half
  // second after the release lets the pager settle.
  auto drag = [&](float distance, int frames) {
    stage->GetPointerInput().Press({500, 50});
    for (int i = 1; i <= frames; ++i) {
      stage->GetPointerInput().Move({500 + distance * static_cast<float>(i) / static_cast<float>(frames), 50});
      Run(1 / 64.0);
    }
    stage->GetPointerInput().Release({500 + distance, 50});
    Run(0.5);
    TakeEventLog();
    return pager.CentredPanel();
  };
  EXPECT_EQ(drag(-100, 3), 1u);   // a flick
  EXPECT_EQ(drag(-100, 60), 1u);  // not far enough
  // 700 / 420 is 1.7, which rounds to two panels on from 1. The next drag, 2.1 panels from 3,
  // stops at the last one, 4.
  EXPECT_EQ(drag(-700, 60), 3u);
  EXPECT_EQ(drag(-900, 60), 4u);
  EXPECT_EQ(drag(900, 3), 2u);
  pager.GoToPanel(3);
  Run(0.5);
  EXPECT_EQ(TakeEventLog(), "3");
  EXPECT_EQ(values[panels[3]], 0);
  EXPECT_EQ(values[panels[2]], -1);
  EXPECT_EQ(panels[3]->ToStage()({}).x, 300);
  // Removes panels 4 and 3, the second of them centred, so the pager must fall back to 2.
  pager.RemoveLastPanel();
  pager.RemoveLastPanel();
  stage->LayOut();
  EXPECT_EQ(pager.CentredPanel(), 2u);
  EXPECT_EQ(panels[2]->ToStage()({}).x, 300);
  pager.GoToPanel(0, 0);
  EXPECT_EQ(panels[0]->ToStage()({}).x, 300);
  stage->GetPointerInput().Press({500, 50});
  stage->GetPointerInput().Move({200, 50});
  // A layout in the middle of a drag must not centre the panel again; the finger has taken it from
  // 300 to 0.
  pager.GetNode().RequestLayout();  // as when the picture of a panel has loaded
  stage->GetPointerInput().Release({200, 50});
  EXPECT_EQ(panels[0]->ToStage()({}).x, 0) << "the pager must continue from where it was released";
}

}  // namespace

}  // namespace ui
