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

/// Returns true for screens and popups, but not for toasts, which are small, or flying coins, which let touches
/// through.
bool IsLargeView(const Node* node) {
  bool isLarge = node->Size(Height) > node->GetStage().Root().Size(Height) / 2;
  return isLarge && node->IsActive() && node->IsTouchable() && node->Find<ViewBase>();
}

/// Returns true if a screen or a popup covers the view that contains this node.
bool IsCovered(const Node& node) {
  for (const Node* child = &node; const Node* parent = child->Parent(); child = parent) {
    const auto& siblings = parent->Children();
    for (auto sibling = std::ranges::find(siblings, child) + 1; sibling != siblings.end(); ++sibling) {
      if (IsLargeView(*sibling) || std::ranges::any_of((*sibling)->Children(), IsLargeView)) {
        return true;
      }
    }
  }
  return false;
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

/// Moves the list up if there is not enough room below.
void DropdownPicker::KeepOnScreen() {
  constexpr float ScreenMargin = 24;
  _list->Set(Property::Y, 0);
  GetStage().LayOut();
  float listBottom = _entries->ToStage()({0, _entries->Size(Height)}).y + ScreenMargin;
  _list->Set(Property::Y, std::min(GetStage().Root().Size(Height) - listBottom, 0.0f));
}

/// The list is in front of everything, so it must close when something opens over its screen.
Task<> DropdownPicker::CloseWhenCovered() {
  while (_list->IsActive() && !IsCovered(GetNode())) {
    co_await NextFrame();
  }
  SetOpen(false);
}

void DropdownPicker::SetOptions(const std::vector<std::string>& texts, int selectedIndex) {
  ++_lastChangeId;
  if (std::exchange(_texts, texts) == texts) {
    return SelectEntryByIndex(selectedIndex, false);
  }
  _entries->DestroyChildren();
  for (int i = 0; i < static_cast<int>(texts.size()); ++i) {
    auto& entry = Make<DropdownPickerEntry>(*_entries);
    entry.SetValue(texts[i], _isLocalized);
    entry.Changed.Add(this, [this, i](bool isOn) { OnEntryTapped(i, isOn); });
  }
  SelectEntryByIndex(selectedIndex, false);
}

void DropdownPicker::SelectEntryByIndex(int index, bool notify) {
  bool isValidIndex = index >= 0 && index < static_cast<int>(_texts.size());
  _selectedValue = {index, isValidIndex ? _texts[index] : ""};
  SetLabelText(*_selectedText, _selectedValue.Text, _isLocalized);
  for (int i = 0; const Node* entry : _entries->Children()) {
    entry->Find<Toggle>()->SetWithoutNotify(i++ == index);
  }
  if (notify) {
    OptionChanged.Raise(_selectedValue);
  }
}

void DropdownPicker::OnEntryTapped(int index, bool) {
  SelectEntryByIndex(index, false);
  Start(NotifyChange(++_lastChangeId));
}

Task<> DropdownPicker::NotifyChange(int changeId) {
  co_await DelayScaled(_delayBeforeClose);
  if (changeId == _lastChangeId) {
    OptionChanged.Raise(_selectedValue);
    if (_closesOnSelect) {
      SetOpen(false);
    }
  }
}

}  // namespace client
