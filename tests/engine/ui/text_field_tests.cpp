/*
 * Checks text entry, from the bare TextBuffer up to a field driven by keys, input methods and
 * touches. The fixture puts a fake screen into the scope and takes the Keyboard from there; tests
 * feed that keyboard or the pointer input, then compare the field's state and an event log. In
 * that log a changed text appears as itself, "+" and "-" stand for gained and lost focus, and "!"
 * for a submission. TakeEventLog() also empties the log, so a bare call drops the events of the
 * preparation.
 */
#include "engine/device/system.h"
#include "ui_test.h"

namespace ui {

namespace {

using device::Key;

/// Records what the text field reports.
class FakeScreen : public device::Screen {
 public:
  void Present() override {}
  int Width() const override { return width; }
  int Height() const override { return 1000; }
  void SetTextInput(const std::optional<device::TextInput>& textInput) override {
    Screen::SetTextInput(textInput);
    // Empty means that text input is off, which is how the tests see that a lost focus also ended
    // it on the device.
    returnKey = textInput ? std::optional(textInput->returnKey) : std::nullopt;
  }
  void SetCaret(float x, float, float) override { caretX = x; }

  int width = 1000;
  std::optional<device::ReturnKey> returnKey;
  float caretX = 0;
};

class TextFieldTest : public UiTest {
 protected:
  TextFieldTest() {
    // The fake must be registered before the first Get<Keyboard>(), so that a keyboard created
    // there is given this screen.
    scope->Existing(screen).As<device::Screen>();
    keyboard = &scope->Get<Keyboard>();
  }

  TextField& MakeField(const std::string& attributes) {
    Node& node = Make("<TextField anchor=\"left top\" width=\"300\" " + attributes + "/>");
    auto& field = *node.Find<TextField>();
    field.TextChanged.Add(&field, [](const std::string& text) { RecordEvent(text); });
    field.FocusChanged.Add(&field, [](bool isFocused) { RecordEvent(isFocused ? "+" : "-"); });
    field.Submitted.Add(&field, [] { RecordEvent("!"); });
    stage->LayOut();
    return field;
  }

  void Tap(Point position) {
    stage->GetPointerInput().Press(position);
    stage->GetPointerInput().Release(position);
  }

  void Type(std::initializer_list<Key> keys, bool isShifted = false) {
    for (Key key : keys) {
      keyboard->OnKey(key, isShifted);
    }
  }

  FakeScreen screen;
  Keyboard* keyboard = nullptr;
};

TEST_F(TextFieldTest, CountsVisibleCharacters) {
  TextBuffer buffer({.maxLength = 4});
  // The family emoji joins several code points and the accented e has two, yet they count as one
  // character each: a, é and the family make 3.
  buffer.Insert("ae\u0301👨‍👩‍👧");
  EXPECT_EQ(buffer.Length(), 3u);
  // One place is left: the control character and the invalid byte are dropped, the space takes the
  // place, and the thumb, x and y no longer fit.
  buffer.Insert("\x01\xFF 👍🏽xy");
  EXPECT_EQ(buffer.Text(), "ae\u0301👨‍👩‍👧 ");
  buffer.Insert("\u0301");  // combines with the last letter, so it still fits
  EXPECT_EQ(buffer.Length(), 4u);
  buffer.DeleteBackward();
  buffer.DeleteBackward();
  EXPECT_EQ(buffer.Text(), "ae\u0301");
  buffer.MoveCaret(0);
  buffer.DeleteForward();
  EXPECT_EQ(buffer.Text(), "e\u0301");

  TextBuffer words({.isMultiline = true});
  words.Set("one two, три\r\nfour");
  // An offset inside a word selects the whole word, such as 5, the w of "two"; the comma at 7 is
  // selected alone.
  for (auto [offset, word] : std::initializer_list<std::pair<std::size_t, std::string>>{
           {0, "one"}, {5, "two"}, {7, ","}, {10, "три"}, {17, "four"}}) {
    words.SelectWord(offset);
    EXPECT_EQ(words.SelectedText(), word);
  }
  TextBuffer digits({.allowsOnlyDigits = true});
  digits.Insert("+380 (44) 1\n٣");
  EXPECT_EQ(digits.Text(), "380441");
}

TEST_F(TextFieldTest, KeysMoveTheCaretAndEditTheText) {
  TextField& field = MakeField("");
  keyboard->OnText("nobody listens");
  field.Focus();
  keyboard->OnText("hello");
  EXPECT_EQ(TakeEventLog(), "+ hello");
  Type({Key::Left, Key::Left});
  // From the end of "hello" the caret went to 3, and Shift extends the selection back to 1.
  Type({Key::Left, Key::Left}, true);
  EXPECT_EQ(field.SelectedText(), "el");
  // Cutting "el" leaves "hlo"; pasted at the end, it gives "hloel".
  Type({Key::Cut, Key::End, Key::Paste});
  EXPECT_EQ(field.GetText(), "hloel");
  Type({Key::Home}, true);
  Type({Key::Copy, Key::Left});  // Left moves the caret to the start of the selection
  keyboard->OnText("<");
  // "<hloel" becomes "<hloelhloel"; Backspace then takes the last l, and Delete at the start takes
  // the "<".
  Type({Key::SelectAll, Key::Right, Key::Paste, Key::Backspace, Key::Home, Key::Delete});
  EXPECT_EQ(field.GetText(), "hloelhloe");
  device::SetClipboard("");  // also while it contains a picture
  // Everything is selected, so a paste that replaced the selection with nothing would show up as
  // lost text.
  Type({Key::SelectAll, Key::Paste});
  EXPECT_EQ(field.GetText(), "hloelhloe");
  TakeEventLog();
  // Text set by code is not reported, so the log holds just the "!" of Enter.
  field.SetText("from the code");
  Type({Key::Enter});
  EXPECT_EQ(TakeEventLog(), "!");
  keyboard->SetHeight(400);  // the keyboard hides the result
  Type({Key::Enter});
  EXPECT_EQ(TakeEventLog(), "! -");
  EXPECT_FALSE(screen.returnKey);
}

TEST_F(TextFieldTest, ShowsTheCompositionOfAnInputMethod) {
  TextField& field = MakeField("maxLength=\"6\"");
  field.SetText("ab");
  field.Focus();
  field.SetCaretPosition(1);
  TakeEventLog();
  for (const char* composition : {"n", "ni", "你", ""}) {
    keyboard->OnComposition(composition);
  }
  keyboard->OnText("你好");
  EXPECT_EQ(TakeEventLog(), "anb anib a你b ab a你好b");
  keyboard->OnComposition("xyz");  // only two letters fit
  // The tap turns "xy" into ordinary text, so the empty composition that follows neither removes
  // it nor adds an event.
  Tap({299, 10});                  // keeps the composition
  keyboard->OnComposition("");
  EXPECT_EQ(TakeEventLog(), "a你好xyb");
  EXPECT_EQ(field.CaretPosition(), field.Length());
}

/// On a wide screen, the stage is in the middle.
TEST_F(TextFieldTest, InputMethodsOpenBesideTheCaret) {
  screen.width = 3000;
  MakeField("padding=\"10\"").Focus();
  // The stage is 1000 wide, so it starts at (3000 - 1000) / 2 = 1000, and the padding adds 10; the
  // screen gets the position as a fraction of its width.
  EXPECT_NEAR(screen.caretX * 3000, 1010, 1);
}

TEST_F(TextFieldTest, TouchesPlaceTheCaretAndSelectText) {
  TextField& field = MakeField("padding=\"10\"");
  field.SetText("wide words");
  stage->LayOut();
  Tap({12, 20});
  EXPECT_EQ(field.CaretPosition(), 0u);
  // Separates the taps, so that the two after it, not the first two, form the double tap.
  Run(1);
  Tap({12, 20});
  Tap({50, 30});  // a finger never hits the same spot twice
  EXPECT_EQ(field.SelectedText(), "wide");
  stage->GetPointerInput().Press({12, 20});
  stage->GetPointerInput().Move({290, 24});
  stage->GetPointerInput().Release({290, 24});
  EXPECT_EQ(field.SelectedText(), "wide words");
  TakeEventLog();
  Make(R"(<Button anchor="right top" width="100" height="100"/>)");
  stage->LayOut();
  Tap({950, 50});
  Tap({500, 500});
  EXPECT_EQ(TakeEventLog(), "");  // the field keeps the focus after a tap on a button or outside
  keyboard->SetHeight(400);       // the keyboard hides what is below
  Tap({500, 500});
  EXPECT_EQ(TakeEventLog(), "-");
}

TEST_F(TextFieldTest, ScrollsToTheCaret) {
  TextField& field = MakeField("padding=\"10\"");
  field.SetText("much more than there is room for in one line");
  stage->LayOut();
  auto caretX = [&] {  // the caret is drawn last
    std::string drawing = Draw();
    std::istringstream last(drawing.substr(drawing.rfind("box")));
    std::string word;
    float x = 0;
    last >> word >> x;
    return x;
  };
  field.Focus();
  // The text area ends at 300 - 10 = 290, and the text scrolls so that the caret stays inside it.
  EXPECT_NEAR(caretX(), 286, 1);
  Type({Key::Home});
  EXPECT_NEAR(caretX(), 10, 1);
  Type({Key::End});
  keyboard->OnText("   ");
  EXPECT_NEAR(caretX(), 286, 1);

  TextField& multilineField = MakeField("lines=\"3\" size=\"40\"");
  float lineHeight = multilineField.GetNode().Size(Height);
  multilineField.Focus();
  keyboard->OnText("one\ntwo");
  Type({Key::Enter});
  keyboard->OnText("three\nfour with words that wrap");
  stage->LayOut();
  EXPECT_NEAR(multilineField.GetNode().Size(Height), 3 * lineHeight, 1);
  std::size_t end = multilineField.CaretPosition();
  Type({Key::Home, Key::Up, Key::Up, Key::Up, Key::Up, Key::Up, Key::Up, Key::End}, true);
  EXPECT_EQ(multilineField.CaretPosition(), 3u);
  Type({Key::Down, Key::Down, Key::Down, Key::Down, Key::Down, Key::Down});
  EXPECT_EQ(multilineField.CaretPosition(), end);
  Draw();
}

TEST_F(TextFieldTest, PasswordsAreNeitherShownNorCopied) {
  device::SetClipboard("before");
  TextField& field = MakeField("content=\"password\"");
  Node& dots = Make(R"(<Text anchor="left top" text="••••"/>)");
  field.Focus();
  keyboard->OnText("пāss");
  // Copy and Cut must leave the clipboard alone, and Cut must not delete the text either.
  Type({Key::SelectAll, Key::Copy, Key::Cut, Key::Home, Key::Right});
  EXPECT_EQ(device::GetClipboard(), "before");
  EXPECT_EQ(field.GetText(), "пāss");
  EXPECT_EQ(field.CaretPosition(), 1u);
  stage->LayOut();
  // One dot stands for each of the four characters; the 4 is extra width beyond the text.
  EXPECT_EQ(field.PreferredSize(Width), dots.Size(Width) + 4);
}

TEST_F(TextFieldTest, OnlyOneControlHasTheFocus) {
  Node& root = Make(R"(<Column anchor="fill">
                         <TextField id="a" height="100" anchor="fill" returnKey="next"/>
                         <Button height="100" anchor="fill"/>
                         <Slider height="100" anchor="fill" to="4" step="1"/>
                         <Toggle height="100" anchor="fill" interactable="false"/>
                         <TextField id="b" height="100" anchor="fill" returnKey="send"/>
                       </Column>)");
  // In tree order: 0 is field a, 1 the button, 2 the slider, 3 the disabled toggle and 4 field b.
  std::vector<Control*> controls = stage->FindAll<Control>();
  auto& button = *root.FindInTree<Button>();
  button.Clicked.Add(&button, [] { RecordEvent("clicked"); });
  Type({Key::Tab});
  EXPECT_EQ(keyboard->FocusedControl(), controls[0]);
  EXPECT_EQ(screen.returnKey, device::ReturnKey::Next);
  // returnKey="next" goes on to the next text field, past the button and the slider, while "send"
  // keeps the focus.
  Type({Key::Enter});
  EXPECT_EQ(keyboard->FocusedControl(), controls[4]);
  Type({Key::Enter});
  EXPECT_EQ(keyboard->FocusedControl(), controls[4]);
  // The third Tab reaches the button, which Enter clicks; the fourth reaches the slider, where two
  // steps of 1 to the right give 2.
  Type({Key::Tab, Key::Tab, Key::Tab, Key::Enter, Key::Tab, Key::Right, Key::Right});
  EXPECT_EQ(root.FindInTree<Slider>()->Value(), 2);
  Type({Key::Tab, Key::Tab}, true);
  EXPECT_EQ(TakeEventLog(), "clicked");
  EXPECT_EQ(keyboard->FocusedControl(), controls[0]);
  keyboard->Focus(&button);
  EXPECT_FALSE(keyboard->OnKey(Key::Back, false)) << "Back must be left to the open screen";
  Make(R"(<Button anchor="fill" fill="#FFFFFF"/>)");  // covers everything
  stage->LayOut();
  // The covered controls are passed over, so Tab finds the new button, the last control in the
  // tree.
  Type({Key::Tab});
  EXPECT_EQ(keyboard->FocusedControl(), stage->FindAll<Control>().back());
}

TEST_F(TextFieldTest, ReportsTheHeightOfThePhoneKeyboard) {
  struct Listener : device::InputListener {
    void OnKeyboardHeightChanged(float height) override { RecordEvent(std::to_string(std::lround(100 * height))); }
  } listener;
  TextField& field = MakeField("");
  screen.SimulateKeyboard(0.4f);
  // Nothing is reported yet, because no field has asked for text input; that is why the log starts
  // with "+".
  screen.PollInput(listener, 0);
  field.Focus();
  screen.PollInput(listener, 0);
  screen.PollInput(listener, 0);
  field.GetNode().SetActive(false);
  screen.PollInput(listener, 0);
  EXPECT_EQ(TakeEventLog(), "+ 40 0");
  EXPECT_FALSE(keyboard->FocusedControl());
  field.GetNode().SetActive(true);
  field.Focus();
  EXPECT_FALSE(keyboard->OnKey(Key::Back, false)) << "Back must be left to the open screen";
  // Until here the keyboard's own height is 0, as the polls above told only the local listener.
  keyboard->SetHeight(400);
  EXPECT_TRUE(keyboard->OnKey(Key::Back, false)) << "Back must hide the on-screen keyboard first";
  EXPECT_FALSE(keyboard->FocusedControl());
  field.Focus();
  field.Destroy();
  EXPECT_FALSE(screen.returnKey);
}

}  // namespace

}  // namespace ui
