/*
 * Fills a dropdown list with one toggle per option and tracks which one is selected. A tap updates
 * the selection at once, but OptionChanged follows only after a delay, and only if no later tap or
 * SetOptions call has raised the change id in the meantime. Opening the list shifts it onto the
 * screen and starts a task that checks each frame until the list is closed or the picker is
 * covered.
 */
#include "dropdown_picker.h"

#include "engine/core/loop.h"
#include "engine/scene/stage.h"
#include "ui/framework/view_base.h"

namespace client {

namespace {

void SetLabelText(LocalizedText& label, const std::string& text, bool isLocalized) {
  if (isLocalized) {
    label.SetText(text);
  } else {
    label.SetTextRaw(text);
  }
}

}  // namespace

void DropdownPickerEntry::SetValue(const std::string& text, bool isLocalized) {
  SetLabelText(*_text, text, isLocalized);
}

DropdownPicker::DropdownPicker() {
  SetOpen(false);
  _button->Clicked.Add(this, [this] { SetOpen(!IsOpen()); });
  _backdrop->Clicked.Add(this, [this] { SetOpen(false); });
}

void DropdownPicker::SetOpen(bool isOpen) {
  _list->SetActive(isOpen);
  _list->SetInFront(isOpen);
  _backdrop->SetActive(isOpen);
  _animator->Set("Open", isOpen);
  if (isOpen) {
    KeepOnScreen();
    Start(CloseWhenCovered());
  }
}

/// Moves the list up if it would extend beyond the bottom of the screen.
void DropdownPicker::KeepOnScreen() {
  constexpr float ScreenMargin = 24;
  // Measure from the unshifted position, or the shift of the previous opening would count too.
  // With a stage height of 1000 and a bottom of 1040 including the margin, the list moves to -40.
  _list->Set(Property::Y, 0);
  GetStage().LayOut();
  float listBottom = _entries->ToStage()({0, _entries->Size(Height)}).y + ScreenMargin;
  float spaceBelow = GetStage().Root().Size(Height) - listBottom;
  _list->Set(Property::Y, std::min(spaceBelow, 0.0f));
}

/// Closes the list as soon as another view covers the picker. Otherwise, the list would stay in front of that view.
Task<> DropdownPicker::CloseWhenCovered() {
  while (_list->IsActive() && !IsCovered(GetNode())) {
    co_await NextFrame();
  }
  SetOpen(false);
}

void DropdownPicker::SetOptions(const std::vector<std::string>& texts, int selectedIndex) {
  ++_lastChangeId;  // so that a selection among the old options is no longer reported
  if (texts != _texts) {
    _texts = texts;
    CreateEntries();
  }
  SelectEntryByIndex(selectedIndex, /*notify=*/false);
}

void DropdownPicker::CreateEntries() {
  _entries->DestroyChildren();
  for (int i = 0; i < static_cast<int>(_texts.size()); ++i) {
    auto& entry = Make<DropdownPickerEntry>(*_entries);
    entry.SetValue(_texts[i], _isLocalized);
    // The new state is ignored: if a tap switches the selected entry off, SelectEntryByIndex
    // switches it back on.
    entry.Changed.Add(this, [this, i](bool) { OnEntryTapped(i); });
  }
}

void DropdownPicker::SelectEntryByIndex(int index, bool notify) {
  bool isValidIndex = index >= 0 && index < static_cast<int>(_texts.size());
  // An invalid index is stored as it is, with an empty text, and leaves each toggle off.
  _selectedValue = {index, isValidIndex ? _texts[index] : ""};
  SetLabelText(*_selectedText, _selectedValue.Text, _isLocalized);
  const std::vector<Node*>& entries = _entries->Children();
  for (int i = 0; i < static_cast<int>(entries.size()); ++i) {
    // Notifying would raise Changed and run OnEntryTapped again.
    entries[i]->Find<Toggle>()->SetWithoutNotifying(i == index);
  }
  if (notify) {
    OptionChanged.Raise(_selectedValue);
  }
}

void DropdownPicker::OnEntryTapped(int index) {
  SelectEntryByIndex(index, /*notify=*/false);
  ++_lastChangeId;
  Start(NotifyAfterDelay(_lastChangeId));
}

Task<> DropdownPicker::NotifyAfterDelay(int changeId) {
  co_await DelayScaled(_delayBeforeClose);
  if (changeId == _lastChangeId) {
    OptionChanged.Raise(_selectedValue);
    if (_closesOnSelect) {
      SetOpen(false);
    }
  }
}

}  // namespace client
