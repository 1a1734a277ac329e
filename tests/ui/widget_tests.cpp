/*
 * Tests widgets by building small templates, driving them with taps and frames, and comparing the
 * visible texts, the state of controls and the logged events. The fixture creates its views in a
 * child scope whose clock stands still until a test moves it, while animations advance with the
 * steps of the loop. A test of a timer therefore has to move the clock and also step the loop.
 * Callbacks append words to one log, which lets a single comparison check their order and their
 * number.
 */
#include "data/player_profile_data.h"
#include "engine/device/system.h"
#include "services/configs/configs_keeper.h"
#include "services/player/player_profile_service.h"
#include "services/texts/localization_service.h"
#include "tests/engine/draw/lottie_samples.h"
#include "ui/states/states.h"
#include "ui/widgets/countdown_timer.h"
#include "ui/widgets/currency_particles.h"
#include "ui/widgets/currency_widgets.h"
#include "ui/widgets/dropdown_picker.h"
#include "ui/widgets/floating_menu.h"
#include "ui/widgets/lottie_player_quarn.h"
#include "ui/widgets/numeric_text_animation.h"
#include "ui/widgets/quarn_mobile_input.h"
#include "ui/widgets/space_helpers.h"
#include "ui/widgets/switch_container_localization.h"
#include "ui/widgets/tabs_controller.h"
#include "ui/widgets/toggle_groups.h"
#include "ui/widgets/widget_timer.h"
#include "view_test.h"

namespace client {

namespace {

// A clock that moves only when a test changes `nowMs`. Uptime and device time are the same value,
// so they cannot drift apart. The start is a whole second, so dividing it by 1000 loses nothing.
class FakeTimeService : public TimeService {
 public:
  std::int64_t nowMs = 1'000'000'000'000;
  std::int64_t UptimeMs() const override { return nowMs; }
  std::int64_t DeviceTimestampMs() const override { return nowMs; }
};

// Gives templates a `<Menu>` tag with the plain behaviour of the base class, once the fixture has
// registered it.
class Menu : public FloatingMenuBase {};

class WidgetTest : public ViewTest {
 protected:
  WidgetTest() {
    // Views made from this child scope get the fake clock as their TimeService, although the
    // parent registers the real one. `Menu` has to be registered before a template that uses it is
    // built.
    views = &scope->CreateChild("views", [](Scope& inner) {
      inner.Singleton<FakeTimeService>().As<TimeService>();
      inner.Get<Templates>().RegisterComponents<Menu>();
    });
    time = &views->Get<FakeTimeService>();
  }

  // Numbers the templates Test1, Test2 and so on, so that several in one test do not overwrite
  // each other. The node is added to the stage root beside earlier ones, whose labels
  // VisibleTexts() then reports too.
  Node& Make(const std::string& xml) {
    std::string path = "Test" + std::to_string(++_made);
    Write(path, xml);
    return MakeNode(*views, path, stage->Root());
  }

  // Joins the shown labels with "|" in the order of the walk. An empty label after some text still
  // adds its separator, as in "Off|", but empty labels at the very start leave no trace.
  std::string VisibleTexts() {
    std::string texts;
    stage->Root().ForEachInTree<Text>([&](Text& label) {
      if (label.GetNode().IsShown()) {
        texts += (texts.empty() ? "" : "|") + label.GetText();
      }
    });
    return texts;
  }

  Scope* views = nullptr;
  FakeTimeService* time = nullptr;
  std::string eventLog;

 private:
  int _made = 0;
};

TEST_F(WidgetTest, AShrinkToFitRowShortensOnlyTheLongest) {
  Node& row = Make(R"(<ShrinkToFitRow width="110" height="10" spacing="10">
    <Node width="90"/><Node width="20"/><Node width="80" active="false"/><Node width="50"/></ShrinkToFitRow>)");
  auto sizes = [&] {
    stage->LayOut();
    std::string text;
    for (const Node* part : row.Children()) {
      // Inactive children are left out of the result, so the 80 wide node never appears in it.
      text += part->IsActive() ? std::to_string(std::lround(part->Size(Width))) + " " : "";
    }
    return text;
  };
  // Two gaps of 10 leave 90 of the 110 for the three active nodes. The 20 wide one keeps its size,
  // and the other two share the remaining 70 as 35 each. The inactive node takes neither width nor
  // a gap.
  EXPECT_EQ(sizes(), "35 20 35 ");
  row.SetSize(Width, 400);
  // The nodes need 90 + 20 + 50 and two gaps, 180 in all, so they get their own widths back.
  // Shrinking must not overwrite the widths they asked for.
  EXPECT_EQ(sizes(), "90 20 50 ");
}

TEST_F(WidgetTest, AShortenedTextInAShrinkToFitRowLeavesNoGap) {
  Node& row = Make(R"(<ShrinkToFitRow width="150" height="40"><Text wraps="false" minScale="1" text="WWWWWWWWWW"/>
    <Node width="10"/></ShrinkToFitRow>)");
  auto& text = *row.FindInTree<Text>();
  // A shortened text ends after a whole letter, usually before the limit. The node has to shrink
  // to what is really drawn, or a gap would open before its neighbour. Trying widths from 100 to
  // 149 in steps of 7 puts the limit at different places within a letter.
  for (float width = 100; width < 150; width += 7) {
    row.SetSize(Width, width);
    stage->LayOut();
    float shownWidth = text.GetNode().Size(Width);
    EXPECT_NEAR(shownWidth, text.MeasureWidth(shownWidth), 1) << width;
    EXPECT_TRUE(text.IsTruncated());
  }
}

TEST_F(WidgetTest, FontsCoverTheLettersOfAllPlayers) {
  auto& fonts = scope->Get<draw::Fonts>();
  // A private use character that the fonts are expected to lack, so its glyph is the one drawn for
  // missing letters. No sample below may contain that glyph id.
  const draw::Text unknown(fonts, "\uE0FF", {});
  // Covers Kazakh and Georgian letters, combining accents and strokes, a letter written as base
  // plus breve, and mathematical script letters, which lie beyond the 16-bit range.
  for (const char* content : {"Қайрат", "Ағай Әлия", "за́мок", "n̶o̶", "𝓐𝓵𝓮𝔁", "и\u0306", "გამარჯობა"}) {
    const draw::Text text(fonts, content, {});
    EXPECT_EQ(std::ranges::count(text.Glyphs(), unknown.Glyphs()[0].id, &draw::Text::Glyph::id), 0) << content;
  }
}

TEST_F(WidgetTest, LabelsFollowTheLanguage) {
  Node& root = Make(R"(<Column><LocalizedText key="ui.modal.button.yes"/><LocalizedText id="two"/></Column>)");
  auto& label = *root.Children()[1]->Find<LocalizedText>();
  auto& localization = scope->Get<LocalizationService>();
  localization.SetLanguage("en");
  // English takes the last of the four forms for 2. The value of `m` is itself "{n}" and must be
  // inserted as it stands, not replaced a second time, which gives "2 of {n}".
  label.SetTextWithPlurals(2, {"a {n}", "b", "c", "{n} of {m}"}, {{"m", "{n}"}, {"n", 2}});
  EXPECT_EQ(VisibleTexts(), "Yes|2 of {n}");
  // The label remembers its key, not the translation, so the language change below turns it into
  // "Нет".
  label.SetText("ui.modal.button.no");
  localization.SetLanguage("ru");
  EXPECT_EQ(VisibleTexts(), "Да|Нет");
  // An unknown key falls back to the given pattern. An inserted "{1}" is not expanded again, and
  // "{2}" stays because there is no third value.
  label.SetTextWithFallback("unknown", "{0} and {1} and {2}", {"{1}", 5});
  EXPECT_EQ(label.GetText(), "{1} and 5 and {2}");
  // Values that are keys are translated, and others such as "IV" are kept.
  label.SetTextWithLocalizedValues("{0} {1}", {"ui.modal.button.yes", "IV"});
  EXPECT_EQ(label.GetText(), "Да IV");
  // Raw text is never looked up, even if it equals a key, and so survives the change of language.
  label.SetTextRaw("ui.modal.button.yes");
  localization.SetLanguage("en");
  EXPECT_EQ(VisibleTexts(), "Yes|ui.modal.button.yes");
  // This text contains a line break written as markup. Escaped, the markup is drawn as plain
  // letters on one line, which makes the label wider than before.
  constexpr const char* TwoLines = "ui.global_chat.text.global_chat_access_violation";
  label.SetText(TwoLines);
  float width = label.PreferredSize(Width);
  label.SetText("{0}", {draw::EscapeMarkup(localization.GetTranslation(TwoLines))});
  EXPECT_GT(label.PreferredSize(Width), width) << "escaped markup must not break the line";
  // Follows the Russian plural rules although the language is English by now. 21 ends in 1 and
  // counts as "one", but 11 and 111 end in 11 and count as "many".
  for (auto [days, key] : std::initializer_list<std::pair<int, std::string_view>>{
           {1, "one"}, {21, "one"}, {11, "many"}, {3, "few"}, {12, "many"}, {0, "many"}, {111, "many"}}) {
    EXPECT_TRUE(GetDaysKey(days).ends_with(key)) << days;
  }
}

TEST_F(WidgetTest, AViewSwitchesItsStates) {
  Node& root = Make(R"(<Node>
                         <States default="Far">
                           <State name="Near" mark.width="90" text.tint="gold" text.active="false" mark.opacity="0.5"/>
                           <State name="Far" mark.width="30" text.tint="white"/>
                         </States>
                         <Box id="mark" width="10" height="10"/><Text id="text" text="far"/>
                       </Node>)");
  auto& states = *root.Find<States>();
  // Multiplies width by opacity so that one number checks both, and appends the text if it is
  // shown.
  auto describeView = [&] {
    stage->LayOut();
    const Node& mark = *root.Children()[0];
    return std::to_string(std::lround(mark.Size(Width) * mark.Get(Property::Opacity))) + VisibleTexts();
  };
  // State names ignore case. The mark is 90 wide at half opacity, which gives 45, and the inactive
  // text adds nothing.
  EXPECT_TRUE(states.ApplyItems("NEAR"));
  EXPECT_EQ(describeView(), "45");
  // An unknown name applies the default state. "Far" mentions neither the opacity nor the activity
  // of the text, so what "Near" changed there must return to its original value: 30 at full
  // opacity, with the text shown.
  EXPECT_TRUE(states.ApplyItems("unknown"));
  EXPECT_EQ(describeView(), "30far");
}

TEST_F(WidgetTest, OneToggleOfAGroupIsOn) {
  Node& root = Make(R"(<ToggleGroup anchor="fill" layout="Column">
                         <Option toggle="a" value="A"/><Option toggle="b" value="B"/>
                         <Toggle id="a" width="200" height="200"/><Toggle id="b" width="200" height="200"/>
                       </ToggleGroup>)");
  auto& group = *root.Find<ToggleGroup>();
  auto& a = *root.Children()[0]->Find<Toggle>();
  auto& b = *root.Children()[1]->Find<Toggle>();
  group.Changed.Add(&group, [this](const std::string& value) { eventLog += value; });
  // Leaves no entry in the log, so the first "A" there comes from Set("A") further down.
  group.SetWithoutNotifying("A");
  Tap(b);
  // Tapping the toggle that is already on neither turns it off nor reports it again.
  Tap(b);
  EXPECT_EQ(eventLog + (a.IsOn() ? "a" : "") + (b.IsOn() ? "b" : ""), "Bb");
  // This value is already set and is not reported. Only the change to "A" adds to the log.
  group.Set("B");
  group.Set("A");
  EXPECT_EQ(eventLog, "BA");

  for (bool allows : {false, true}) {
    Node& other = Make(std::string("<ToggleSwitcher allowsToggleOff=\"") + (allows ? "true" : "false") +
                       R"(" toggles="a"><Toggle id="a"/><Toggle on="true"/></ToggleSwitcher>)");
    auto& switcher = *other.Find<ToggleSwitcher>();
    auto& first = *other.Children()[0]->Find<Toggle>();
    auto& second = *other.Children()[1]->Find<Toggle>();
    // The toggle comes in already switched on, so it becomes the selected one, at index 1 behind
    // the toggle from the template.
    switcher.Add(second);
    EXPECT_EQ(switcher.SelectedIndex(), 1u);
    first.Set(true);
    EXPECT_FALSE(second.IsOn());
    // Without `allowsToggleOff` the switcher keeps its last toggle on, so this has no effect. With
    // it, the toggle goes off.
    first.Set(false);
    EXPECT_EQ(first.IsOn(), !allows);
    // Once removed, the toggle keeps its state when another one of the group is switched on.
    switcher.Remove(first);
    second.Set(true);
    EXPECT_EQ(first.IsOn(), !allows);
  }
}

TEST_F(WidgetTest, TabsShowOneContent) {
  Node& root = Make(R"(<TabsController anchor="fill" layout="Column">
                         <Tab toggle="a" content="first"/><Tab toggle="b" content="second"/>
                         <Toggle id="a" width="200" height="200"/><Toggle id="b" width="200" height="200"/>
                         <Text id="first" text="first"/><LocalizedText id="second" text="second"/>
                       </TabsController>)");
  auto& tabs = *root.Find<TabsController>();
  Run(0.1);
  EXPECT_EQ(VisibleTexts(), "first");
  Tap(*root.Children()[1]);
  // A second tap on the selected tab must leave it selected.
  Tap(*root.Children()[1]);
  EXPECT_EQ(VisibleTexts(), "second");
  EXPECT_TRUE(root.Children()[1]->Find<Toggle>()->IsOn());
  // Tabs are found by the type of component in their content: here LocalizedText means the second
  // tab, Text the first, and Button none.
  EXPECT_TRUE(tabs.TryGetSelectedTab<LocalizedText>());
  EXPECT_TRUE(tabs.TrySelectTab<Text>());
  EXPECT_EQ(VisibleTexts(), "first");
  EXPECT_FALSE(tabs.TrySelectTab<Button>());
  // Clears the selection but leaves the last content visible.
  tabs.DeselectCurrentTab();
  EXPECT_EQ(VisibleTexts(), "first");
  EXPECT_FALSE(tabs.TryGetSelectedTab<Text>());
}

TEST_F(WidgetTest, AnInputTakesFocusOnlyWhenAllowed) {
  Make(R"(<Column anchor="fill" fill="night" padding="40 200" spacing="40">
                         <Use template="TextInput" id="first" placeholder.key="ui.modal.button.yes" maxLength="99"/>
                         <Use template="TextInput" placeholder.key="ui.modal.button.no" lines="4"/>
                         <Use template="TextInput" placeholder.key="ui.modal.button.no" autoSelect="true"/>
                       </Column>)");
  std::vector<QuarnMobileInput*> inputs = stage->FindAll<QuarnMobileInput>();
  auto& keyboard = scope->Get<Keyboard>();
  EXPECT_EQ(keyboard.FocusedControl(), inputs[2]);
  inputs[0]->Tapped.Add(inputs[0], [this] { eventLog += "tapped "; });
  // The input still reports the tap but does not take the focus, which stays where `autoSelect`
  // put it. This is why the log below holds two taps.
  inputs[0]->SetCanSend(false);
  Tap(*inputs[0]);
  EXPECT_EQ(keyboard.FocusedControl(), inputs[2]);
  inputs[0]->SetCanSend(true);
  Tap(*inputs[0]);
  EXPECT_EQ(keyboard.FocusedControl(), inputs[0]);
  EXPECT_EQ(eventLog, "tapped tapped ");
  inputs[1]->SetText("Several lines\nare as high as they are, and wrap where there is no room left for them");
  keyboard.OnText("Hello 👋 world");
  // Two taps in a row count as a double click and select one word. The frames after them give the
  // menu with "Cut" and "Copy" time to appear.
  Tap(*inputs[0]);
  Tap(*inputs[0]);
  Run(0.3);
  SaveScreenshot("text-input");
  EXPECT_EQ(inputs[0]->SelectedText(), "world");
  Tap(Find("Cut")->GetNode());
  // Only the word is removed, and the space before it stays. With nothing selected any more, the
  // menu has to go.
  EXPECT_EQ(inputs[0]->GetText(), "Hello 👋 ");
  EXPECT_FALSE(Find("Copy"));
  // Selecting from code opens the menu as well, without a tap.
  inputs[0]->SelectAll();
  EXPECT_TRUE(Find("Copy"));
  inputs[0]->SetText("");  // as if the text had been sent
  EXPECT_FALSE(Find("Copy"));
}

TEST_F(WidgetTest, APickerReportsTheLastChoice) {
  Node& root = Make(R"(<Column anchor="fill" padding="40">
                         <Use template="DropdownPicker" id="picker"/>
                         <Use template="Button" text="Below" anchor="fill"/>
                       </Column>)");
  auto& picker = *root.FindInTree<DropdownPicker>();
  auto& buttonBelow = *root.Children()[1]->Find<Button>();
  picker.OptionChanged.Add(&picker, [this](const DropdownPickerOption& option) { eventLog += option.Text; });
  buttonBelow.Clicked.Add(&buttonBelow, [this] { eventLog += "below"; });
  picker.SetOptions({"one", "two", "three"}, 1);
  EXPECT_EQ(VisibleTexts(), "two|Below");
  Tap(Find("two")->GetNode());
  Run(0.3);
  SaveScreenshot("dropdown-picker");
  // Choosing does not report at once. A second choice made before the report replaces the first,
  // so "one" never reaches the log.
  Tap(Find("one")->GetNode());
  Tap(Find("three")->GetNode());
  EXPECT_EQ(eventLog, "");
  Run(0.5);
  EXPECT_EQ(eventLog, "three");
  EXPECT_EQ(VisibleTexts(), "three|Below");
  Tap(Find("three")->GetNode());
  Run(0.3);
  // Lies outside the list but over the button below. The tap must close the list without reaching
  // the button, and do so before the next frame, as no step follows. The log at the end therefore
  // holds "below" only once.
  stage->GetPointerInput().Press({500, 1800});
  stage->GetPointerInput().Release({500, 1800});
  EXPECT_EQ(VisibleTexts(), "three|Below");
  Tap(buttonBelow);
  EXPECT_EQ(eventLog, "threebelow");
}

TEST_F(WidgetTest, APickerAtTheBottomShowsItsWholeList) {
  Node& root = Make(R"(<Column anchor="fill" justify="end"><Use template="DropdownPicker"/></Column>)");
  root.FindInTree<DropdownPicker>()->SetOptions({"one", "two", "three"}, 0);
  Tap(Find("one")->GetNode());
  Run(0.3);
  const Node& last = Find("three")->GetNode();
  // Takes the lower edge of the last option to the stage, where y grows downwards. It must end
  // above the bottom of the 1920 high stage, though the picker itself sits there.
  EXPECT_LT(last.ToStage()({0, last.Size(Height)}).y, 1920);
}

TEST_F(WidgetTest, TimersCountDown) {
  Node& root = Make(R"(<Column>
                         <CountdownTimer/>
                         <WidgetTimer layout="Row">
                           <Text id="days"/><Node id="hours"><Text id="hoursText"/></Node>
                           <Node id="minutes"><Text id="minutesText"/></Node><Text id="secondsText"/>
                         </WidgetTimer>
                       </Column>)");
  auto& countdown = *root.FindInTree<CountdownTimer>();
  auto& timer = *root.FindInTree<WidgetTimer>();
  constexpr std::int64_t Hour = 3600;
  std::int64_t now = time->nowMs / 1000;
  // 26 hours, 5 minutes and 3 seconds are shown as "26:05:03", since this timer has no days.
  countdown.RunForSeconds(26 * Hour + 5 * 60 + 3, [&] {
    eventLog += "over ";
    // Starting again from within the finished callback must work. The new run must not be cleared
    // once the callback of the old one returns.
    countdown.RunForSeconds(1, [this] { eventLog += "again "; });
  });
  timer.SetFinishDate(now + 2 * 24 * Hour + 3 * Hour, [this] { eventLog += "date "; });
  loop.Step();
  // The days label is shown but empty, hence the two separators. The hours are what is left after
  // two whole days, with a leading zero.
  EXPECT_EQ(VisibleTexts(), "26:05:03||03|00|00");
  // Passes the end of the countdown but not the finish date, which is 51 hours away.
  time->nowMs += (27 * Hour) * 1000;
  loop.Step();
  time->nowMs += 1000;
  loop.Step();
  EXPECT_EQ(std::exchange(eventLog, ""), "over again ");
  // With no days before them, the hours lose their leading zero. The texts change at once, without
  // a step of the loop.
  timer.SetFinishDate(time->nowMs / 1000 + 5 * Hour + 7 * 60);
  EXPECT_TRUE(VisibleTexts().ends_with("|5|07|00")) << VisibleTexts();
  timer.SetFinishDate(time->nowMs / 1000 + 45 * 60 + 1, [this] { eventLog += "date "; });
  EXPECT_TRUE(VisibleTexts().ends_with("|45|01")) << VisibleTexts();
  time->nowMs += Hour * 1000;
  // More than two seconds of frames after the date has passed must bring a single report.
  Run(2.1);
  EXPECT_EQ(eventLog, "date ");
  // The placeholders stand for hours, minutes, seconds and days, in the order 0 to 3. The largest
  // unit in the pattern takes in all the time above it: 93661 seconds are 1561 minutes and 1
  // second if hours and days are not used.
  constexpr std::int64_t LongDuration = 26 * Hour + 61;
  EXPECT_EQ(FormatDuration(LongDuration, "{3}d {0:02}:{1:02}") + "|" + FormatDuration(LongDuration, "{1}:{2:02}") +
                "|" + FormatDuration(LongDuration, "{2}"),
            "1d 02:01|1561:01|93661");
}

TEST_F(WidgetTest, ATimerSkipsNoSecondAtLowFrameRates) {
  auto& timer = *Make(R"(<WidgetTimer><Text id="secondsText"/></WidgetTimer>)").Find<WidgetTimer>();
  std::int64_t end = time->nowMs / 1000 + 40;
  timer.SetFinishDate(end);
  while (time->nowMs < end * 1000) {
    // Makes each frame as long as the loop would wait for its next alarm, but between 16 and 100
    // milliseconds. The clock moves by the same amount, so an alarm set too late shows up as a
    // wrong number.
    double frameSeconds = std::clamp(loop.GameTime.TimeToNextAlarm(), 0.016, 0.1);
    time->nowMs += std::lround(frameSeconds * 1000);
    loop.Step(frameSeconds);
    std::int64_t millisecondsLeft = end * 1000 - time->nowMs;
    // Leaves 50 milliseconds after each change of the number. At 38970 milliseconds left the label
    // may still say 39, but at 38940 it must say 38. Below ten seconds a zero is put in front.
    if (millisecondsLeft > 0 && millisecondsLeft % 1000 < 950) {  // not while the number changes
      ASSERT_EQ(VisibleTexts(), (millisecondsLeft < 10000 ? "0" : "") + std::to_string(millisecondsLeft / 1000));
    }
  }
}

TEST_F(WidgetTest, AmountsAreAbbreviated) {
  Node& root = Make(R"(<Column><CurrencyContainer template="+{0}"/><PlayerChipsWidget/>
                         <Use template="Reward"/><NumericTextAnimation/></Column>)");
  auto& price = *root.FindInTree<CurrencyContainer>();
  auto& reward = *root.FindInTree<ResourceRewardComponent>();
  auto& number = *root.FindInTree<NumericTextAnimation>();
  // Passing false leaves out the icon. The later call without it shows one before the amount.
  price.SetCurrency({data::Currency::Tickets, 1234567}, false);
  reward.ShowShortReward(data::MultipliedResource{{data::Currency::LeaguePoints, 50}, {}, 2}, true);
  scope->Get<PlayerProfileService>().UpdatePlayerProfile([](auto& profile) { profile.Wallet.Chips = 1234; });
  auto count = [this] { eventLog += "counted "; };
  // The first value appears at once, without counting up to it.
  number.SetValue(500, count);
  EXPECT_EQ(VisibleTexts(), "+1.23M|1 234|<color=#FFEB04><sprite name=resource_rating> 50</color>|500");
  EXPECT_EQ(price.ContainerCurrency(), data::Currency::Tickets);
  price.SetCurrency({data::Currency::Chips, -500});
  EXPECT_EQ(price.GetText(), "+<sprite name=resource_chips> −500");
  number.SetValue(20'000'001, count);
  Run(0.5);
  EXPECT_GT(number.GetValue(), 500);
  EXPECT_LT(number.GetValue(), 20'000'001);
  // A new value during counting first completes the running count, so the number jumps to the old
  // goal and then counts towards 7. Three calls with this callback lead to two reports.
  number.SetValue(7, count);
  EXPECT_EQ(number.GetValue(), 20'000'001);
  Run(0.6);
  EXPECT_EQ(number.GetText() + eventLog, "7counted counted ");
}

TEST_F(WidgetTest, ASwitchLabelsItsState) {
  Node& root = Make(R"(<Column><Toggle id="sound"/><LocalizedText id="caption"/><LocalizedText id="other"/>
                         <SwitchContainerLocalization toggle="sound" text="caption"/>
                         <LocalizedTextGroup texts="caption|other"/>
                       </Column>)");
  // The caption follows the toggle from the start, before any change. The separator at the end
  // belongs to the other label, which is still empty.
  EXPECT_EQ(VisibleTexts(), "Off|");
  root.FindInTree<Toggle>()->Set(true);
  EXPECT_EQ(VisibleTexts(), "On|");
  // The group sets all its labels and so replaces the caption written by the switch.
  root.Find<LocalizedTextGroup>()->SetText("ui.modal.button.yes");
  EXPECT_EQ(VisibleTexts(), "Yes|Yes");
}

TEST_F(WidgetTest, CoinsFlyToTheirTarget) {
  Node& root = Make(R"(<Node anchor="fill">
                         <Particles id="chips" anchor="top" autoPlay="false" burst="20" speed="300 700" lifetime="1 1"
                                    gravity="900">
                           <CurrencyParticlesTargetManager toTarget="0 0  0.5 0  1 1"/>
                         </Particles>
                         <Particles id="bank" anchor="top" autoPlay="false" burst="20" speed="300 700" lifetime="2 2">
                           <BankCurrencyParticles destination="place" speed="4000"/>
                         </Particles>
                         <Node id="place" anchor="left bottom" width="100" height="100"/>
                       </Node>)");
  auto& chips = *root.Children()[0]->Find<Particles>();
  auto& bank = *root.Children()[1]->Find<Particles>();
  Point target;
  // Gives the distance of the farthest particle from `target`. Without particles it is 0, so the
  // checks for closeness below first assert that some are alive.
  auto maxDistance = [&](Particles& particles) {
    float distance = 0;
    for (const auto& particle : particles.LiveParticles()) {
      Point offset = particle.position - target;
      distance = std::max(distance, std::hypot(offset.x, offset.y));
    }
    return distance;
  };
  stage->LayOut();
  // The centre of `place`, a square of 100 at the bottom left of the stage, in the coordinates of
  // the emitter. It serves for both emitters, as they have the same anchor.
  target = chips.GetNode().ToStage().Inverse()({50, 1870});
  chips.GetNode().Find<CurrencyParticlesTargetManager>()->SetTarget(*root.Children()[2]);
  EXPECT_EQ(chips.Gravity(), -900);
  // Only the chips are started here. The bank particles are expected to fly without a call to
  // Play().
  chips.Play();
  // The pull starts at half of the one second lifetime, so at 0.45 the chips are still far away.
  Run(0.45);
  EXPECT_GT(maxDistance(chips), 1000);
  EXPECT_GT(maxDistance(bank), 300);
  // At 0.95 seconds the pull is almost complete and the chips must be close to the target, just
  // before they expire.
  Run(0.5);
  ASSERT_FALSE(chips.LiveParticles().empty());
  EXPECT_LT(maxDistance(chips), 60);
  // After 1.55 of their 2 seconds the bank particles have arrived, and they must stay exactly on
  // the target.
  Run(0.6);
  ASSERT_FALSE(bank.LiveParticles().empty());
  EXPECT_EQ(maxDistance(bank), 0);
}

TEST_F(WidgetTest, PositionersPlaceTheirBodies) {
  Node& root = Make(R"(<Space anchor="fill">
                         <Body id="card" position="300 0 0"/>
                         <Body><FakeShadow body="card" light="0 0 400" distance="50"/></Body>
                         <Body>
                           <AspectRatioPositioner minRatio="0.5" maxRatio="0.625" minPosition="10 0 0"
                                                  maxPosition="20 8 0"/>
                         </Body>
                       </Space>)");
  loop.Step();
  auto position = [&](int child) { return root.Children()[child]->Find<Body>()->GetPose().position; };
  // From the light to the card is (300, 0, -400), which is 500 long. Going 50 further in that
  // direction adds (30, 0, -40) to the position of the card.
  EXPECT_EQ(position(1), (Vector{330, 0, -40}));
  // The stage ratio 1080 / 1920 = 0.5625 lies halfway between the two limits, and so does the
  // position between its two ends.
  EXPECT_EQ(position(2), (Vector{15, 4, 0}));
}

TEST_F(WidgetTest, AMenuClosesOnATapOutside) {
  // The negative margin stretches the background far beyond the menu, so that it catches taps
  // meant for the button below.
  Node& root = Make(R"(<Column anchor="fill"><Menu width="100" height="100">
                         <Animator id="animator"><Flag name="IsShow" opacity="0 1" seconds="0.2"/></Animator>
                         <Node anchor="fill" margin="-3000"><ClickDetector id="background"/></Node>
                       </Menu><Button anchor="fill" height="300"/></Column>)");
  auto& menu = *root.FindInTree<Menu>();
  auto& buttonBelow = *root.Children()[1]->Find<Button>();
  menu.Closed.Add(&menu, [this] { eventLog += "closed "; });
  buttonBelow.Clicked.Add(&buttonBelow, [this] { eventLog += "below "; });
  loop.Step();
  menu.ShowFloatingMenu();
  Run(0.3);
  Tap(buttonBelow);
  Tap(buttonBelow);
  // Showing the menu during its 0.2 second fade cancels the closing, so `Closed` is not raised for
  // it.
  menu.ShowFloatingMenu();  // before it has closed
  Run(0.3);
  EXPECT_EQ(eventLog, "") << "the second tap of a double click must be ignored";
  menu.ToggleFloatingMenu();
  Run(0.3);
  // After the menu has closed, its background no longer catches taps and the button is reached.
  Tap(buttonBelow);
  EXPECT_EQ(eventLog, "closed below ");
}

TEST_F(WidgetTest, ADoubleClickChoosesFromAMenuOnlyOnce) {
  Node& root = Make(R"(<Menu width="100" height="100">
                         <Animator id="animator"><Flag name="IsShow" opacity="0 1" seconds="0.2"/></Animator>
                         <Node anchor="fill"><ClickDetector id="background"/></Node>
                         <Button id="delete" anchor="fill"/>
                       </Menu>)");
  auto& menu = *root.Find<Menu>();
  auto& button = *root.FindInTree<Button>();
  // The menu starts to hide on the first tap but is still fading when the second arrives. The
  // button must not be clicked again during that time.
  button.Clicked.Add(&button, [&] {
    menu.HideFloatingMenu();
    eventLog += "deleted ";
  });
  loop.Step();
  menu.ShowFloatingMenu();
  Run(0.3);
  Tap(button);
  Tap(button);
  EXPECT_EQ(eventLog, "deleted ");
}

TEST_F(WidgetTest, LottiePlaysMarkersAndLoops) {
  struct Case {
    const char* attributes;
    std::string expectedLog;  // within three seconds
  };
  const Case cases[] = {
      {"", "played()"},       {R"(stateName="green")", "played(green)"}, {R"(stateName="none")", "played()"},
      {R"(loop="true")", ""}, {R"(stateName="empty" loop="true")", ""},
  };
  // Each case builds its own player. A finished playback reports the name of its state, an unknown
  // name plays as if none were given, and a loop never reports.
  for (const Case& it : cases) {
    auto& player =
        *Make("<LottiePlayerQuarn resolution=\"8\" " + std::string(it.attributes) + "/>").Find<LottiePlayerQuarn>();
    eventLog = "";
    player.OnAnimationFinished.Add(&player, [&](const std::string& state) { eventLog += "played(" + state + ")"; });
    Task<bool> loading = player.SetAnimation(samples::Squares);
    // This request fails at once and must not disturb the load already running, which still has to
    // end with true.
    EXPECT_FALSE(player.SetAnimation("").Result());
    // Called while the animation is still loading. Playback must start by itself once the load is
    // done.
    player.PlayAnimation();
    while (!loading.IsDone()) {
      Run(0.01);
    }
    EXPECT_TRUE(loading.Result());
    Run(0.4);
    EXPECT_TRUE(player.IsPlaying()) << it.attributes;
    Run(2.6);
    EXPECT_EQ(eventLog, it.expectedLog) << it.attributes;
    // A case without an expected report is a loop, which must still be playing after three
    // seconds.
    EXPECT_EQ(player.IsPlaying(), it.expectedLog.empty());
    player.Stop();
    EXPECT_FALSE(player.IsPlaying());

    // Deactivating ends the playback, and activating again must not resume it.
    player.PlayAnimation();
    player.SetActive(false);
    player.SetActive(true);
    EXPECT_FALSE(player.IsPlaying());
    EXPECT_EQ(player.FrameCount(), 0) << "a deactivated player must release the animation";
    // Takes the player off the stage before the next case adds its own.
    player.Destroy();
  }
}

}  // namespace

}  // namespace client
