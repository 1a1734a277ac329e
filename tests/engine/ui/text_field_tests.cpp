#include "engine/device/system.h"
#include "ui_test.h"

namespace ui {

namespace {

using device::Key;

/// Writes down what is asked of it.
class FakeScreen : public device::Screen {
 public:
  void Show() override {}
  int Width() const override { return 1000; }
  int Height() const override { return 1000; }
  void SetWriting(const std::optional<device::Writing>& writing) override {
    Screen::SetWriting(writing);
    returnKey = writing ? std::optional(writing->returnKey) : std::nullopt;
  }

  std::optional<device::ReturnKey> returnKey;
};

class TextFieldTest : public UiTest {
 protected:
  TextFieldTest() {
    scope->Existing(screen).As<device::Screen>();
    keyboard = &scope->Get<Keyboard>();
  }

  TextField& MakeField(const std::string& attributes) {
    Node& node = Make("<TextField anchor=\"left top\" width=\"300\" " + attributes + "/>");
    auto& field = *node.Find<TextField>();
    field.TextChanged.Add(&field, [](const std::string& text) { Tell(text); });
    field.FocusChanged.Add(&field, [](bool isFocused) { Tell(isFocused ? "+" : "-"); });
    field.Submitted.Add(&field, [] { Tell("!"); });
    stage->LayOut();
    return field;
  }

  void Tap(Point place) {
    stage->GetPointers().Press(place);
    stage->GetPointers().Release(place);
  }

  void Type(std::initializer_list<Key> keys, bool isShifted = false) {
    for (Key key : keys) {
      keyboard->OnKey(key, isShifted);
    }
  }

  FakeScreen screen;
  Keyboard* keyboard = nullptr;
};

TEST_F(TextFieldTest, LettersAreWhatOneSees) {
  Draft draft({.length = 4});
  draft.Insert("ae\u0301👨‍👩‍👧");
  EXPECT_EQ(draft.Length(), 3u);
  draft.Insert("\x01\xFF 👍🏽xy");
  EXPECT_EQ(draft.Text(), "ae\u0301👨‍👩‍👧 ");
  draft.Insert("\u0301");  // joins the last letter, so there is room for it
  EXPECT_EQ(draft.Length(), 4u);
  draft.EraseBefore();
  draft.EraseBefore();
  EXPECT_EQ(draft.Text(), "ae\u0301");
  draft.MoveTo(0);
  draft.EraseBehind();
  EXPECT_EQ(draft.Text(), "e\u0301");

  Draft words({.hasLines = true});
  words.Set("one two, три\r\nfour");
  for (auto [place, word] : std::initializer_list<std::pair<std::size_t, std::string>>{
           {0, "one"}, {5, "two"}, {7, ","}, {10, "три"}, {17, "four"}}) {
    words.SelectWord(place);
    EXPECT_EQ(words.Selected(), word);
  }
  Draft digits({.onlyDigits = true});
  digits.Insert("+380 (44) 1\n٣");
  EXPECT_EQ(digits.Text(), "380441");
}

TEST_F(TextFieldTest, KeysMoveSelectAndChange) {
  TextField& field = MakeField("");
  keyboard->OnText("nobody listens");
  field.Select();
  keyboard->OnText("hello");
  EXPECT_EQ(TakeStory(), "+ hello");
  Type({Key::Left, Key::Left});
  Type({Key::Left, Key::Left}, true);
  EXPECT_EQ(field.Selected(), "el");
  Type({Key::Cut, Key::End, Key::Paste});
  EXPECT_EQ(field.GetText(), "hloel");
  Type({Key::Home}, true);
  Type({Key::Copy, Key::Left});  // to where the selection began
  keyboard->OnText("<");
  Type({Key::SelectAll, Key::Right, Key::Paste, Key::Backspace, Key::Home, Key::Delete});
  EXPECT_EQ(field.GetText(), "hloelhloe");
  TakeStory();
  field.SetText("from the code");
  Type({Key::Enter});
  EXPECT_EQ(TakeStory(), "!");
  keyboard->SetHeight(400);  // which hides what comes of it
  Type({Key::Enter});
  EXPECT_EQ(TakeStory(), "! -");
  EXPECT_FALSE(screen.returnKey);
}

TEST_F(TextFieldTest, AnInputMethodWritesIntoTheText) {
  TextField& field = MakeField("most=\"6\"");
  field.SetText("ab");
  field.Select();
  field.SetCaretPosition(1);
  TakeStory();
  for (const char* part : {"n", "ni", "你", ""}) {
    keyboard->OnComposition(part);
  }
  keyboard->OnText("你好");
  EXPECT_EQ(TakeStory(), "anb anib a你b ab a你好b");
  keyboard->OnComposition("xyz");  // there is room for two
  Tap({299, 10});                  // leaves it as it is
  keyboard->OnComposition("");
  EXPECT_EQ(TakeStory(), "a你好xyb");
  EXPECT_EQ(field.CaretPosition(), field.Length());
}

TEST_F(TextFieldTest, FingersPlaceTheCaretAndSelect) {
  TextField& field = MakeField("padding=\"10\"");
  field.SetText("wide words");
  stage->LayOut();
  Tap({12, 20});
  EXPECT_EQ(field.CaretPosition(), 0u);
  Run(1);
  Tap({12, 20});
  Tap({50, 30});  // as a finger does not come down at the same place
  EXPECT_EQ(field.Selected(), "wide");
  stage->GetPointers().Press({12, 20});
  stage->GetPointers().Move({290, 24});
  stage->GetPointers().Release({290, 24});
  EXPECT_EQ(field.Selected(), "wide words");
  TakeStory();
  Make(R"(<Button anchor="right top" width="100" height="100"/>)");
  stage->LayOut();
  Tap({950, 50});
  Tap({500, 500});
  EXPECT_EQ(TakeStory(), "");  // one may write on after a button, or a click beside everything
  keyboard->SetHeight(400);    // which hides what is below
  Tap({500, 500});
  EXPECT_EQ(TakeStory(), "-");
}

TEST_F(TextFieldTest, ScrollsToTheCaret) {
  TextField& field = MakeField("padding=\"10\"");
  field.SetText("much more than there is room for in one line");
  stage->LayOut();
  auto caret = [&] {  // as it is drawn, last of all
    std::string drawn = Draw();
    std::istringstream last(drawn.substr(drawn.rfind("box")));
    std::string word;
    float x = 0;
    last >> word >> x;
    return x;
  };
  field.Select();
  EXPECT_NEAR(caret(), 286, 1);
  Type({Key::Home});
  EXPECT_NEAR(caret(), 10, 1);
  Type({Key::End});
  keyboard->OnText("   ");
  EXPECT_NEAR(caret(), 286, 1);

  TextField& lines = MakeField("lines=\"3\" size=\"40\"");
  float line = lines.GetNode().Size(Height);
  lines.Select();
  keyboard->OnText("one\ntwo");
  Type({Key::Enter});
  keyboard->OnText("three\nfour with words that wrap");
  stage->LayOut();
  EXPECT_NEAR(lines.GetNode().Size(Height), 3 * line, 1);
  std::size_t end = lines.CaretPosition();
  Type({Key::Home, Key::Up, Key::Up, Key::Up, Key::Up, Key::Up, Key::Up, Key::End}, true);
  EXPECT_EQ(lines.CaretPosition(), 3u);
  Type({Key::Down, Key::Down, Key::Down, Key::Down, Key::Down, Key::Down});
  EXPECT_EQ(lines.CaretPosition(), end);
  Draw();
}

TEST_F(TextFieldTest, SecretsAreNeitherShownNorCopied) {
  device::SetClipboard("before");
  TextField& field = MakeField("content=\"password\"");
  Node& dots = Make(R"(<Text anchor="left top" text="••••"/>)");
  field.Select();
  keyboard->OnText("пāss");
  Type({Key::SelectAll, Key::Copy, Key::Cut, Key::Home, Key::Right});
  EXPECT_EQ(device::GetClipboard(), "before");
  EXPECT_EQ(field.GetText(), "пāss");
  EXPECT_EQ(field.CaretPosition(), 1u);
  stage->LayOut();
  EXPECT_EQ(field.Fit(Width), dots.Size(Width) + 4);
}

TEST_F(TextFieldTest, OneControlHasTheFocus) {
  Node& root = Make(R"(<Column anchor="fill">
                         <TextField id="a" height="100" anchor="fill" returnKey="next"/>
                         <Button height="100" anchor="fill"/>
                         <Slider height="100" anchor="fill" to="4" step="1"/>
                         <Toggle height="100" anchor="fill" interactable="false"/>
                         <TextField id="b" height="100" anchor="fill" returnKey="send"/>
                       </Column>)");
  std::vector<Control*> controls = stage->FindAll<Control>();
  auto& button = *root.FindBelow<Button>();
  button.Clicked.Add(&button, [] { Tell("clicked"); });
  Type({Key::Tab});
  EXPECT_EQ(keyboard->Focused(), controls[0]);
  EXPECT_EQ(screen.returnKey, device::ReturnKey::Next);
  Type({Key::Enter});
  EXPECT_EQ(keyboard->Focused(), controls[4]);
  Type({Key::Enter});
  EXPECT_EQ(keyboard->Focused(), controls[4]);
  Type({Key::Tab, Key::Tab, Key::Tab, Key::Enter, Key::Tab, Key::Right, Key::Right});
  EXPECT_EQ(root.FindBelow<Slider>()->Value(), 2);
  Type({Key::Tab, Key::Tab}, true);
  EXPECT_EQ(TakeStory(), "clicked");
  EXPECT_EQ(keyboard->Focused(), controls[0]);
  keyboard->Focus(&button);
  EXPECT_FALSE(keyboard->OnKey(Key::Back, false)) << "which closes what is open";
  Make(R"(<Button anchor="fill" fill="#FFFFFF"/>)");  // covers all
  stage->LayOut();
  Type({Key::Tab});
  EXPECT_EQ(keyboard->Focused(), stage->FindAll<Control>().back());
}

TEST_F(TextFieldTest, TheKeyboardOfAPhoneTellsItsHeight) {
  struct Listener : device::InputListener {
    void OnKeyboard(float height) override { Tell(std::to_string(std::lround(100 * height))); }
  } listener;
  TextField& field = MakeField("");
  screen.SimulateKeyboard(0.4f);
  screen.TakeInput(listener, 0);
  field.Select();
  screen.TakeInput(listener, 0);
  screen.TakeInput(listener, 0);
  field.GetNode().SetActive(false);
  screen.TakeInput(listener, 0);
  EXPECT_EQ(TakeStory(), "+ 40 0");
  EXPECT_FALSE(keyboard->Focused());
  field.GetNode().SetActive(true);
  field.Select();
  EXPECT_FALSE(keyboard->OnKey(Key::Back, false)) << "which closes what is open";
  keyboard->SetHeight(400);
  EXPECT_TRUE(keyboard->OnKey(Key::Back, false)) << "which hides the keyboard first";
  EXPECT_FALSE(keyboard->Focused());
  field.Select();
  field.Destroy();
  EXPECT_FALSE(screen.returnKey);
}

}  // namespace

}  // namespace ui
