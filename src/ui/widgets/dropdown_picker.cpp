#include "dropdown_picker.h"

#include "engine/core/loop.h"
#include "engine/scene/stage.h"
#include "ui/framework/view_base.h"

namespace client {

namespace {

void Show(LocalizedText& label, const std::string& text, bool isLocalized) {
  if (isLocalized) {
    label.SetText(text);
  } else {
    label.SetTextRaw(text);
  }
}

/// Toasts are small, and coins that fly let fingers through.
bool IsLargeView(const Node* node) {
  bool isLarge = node->Size(Height) > node->GetStage().Root().Size(Height) / 2;
  return isLarge && node->IsActive() && node->IsTouched() && node->Find<ViewBase>();
}

/// Whether a screen or a popup lies over the one of this node.
bool IsCovered(const Node& node) {
  for (const Node* inner = &node; const Node* outer = inner->Parent(); inner = outer) {
    const auto& all = outer->Children();
    for (auto above = std::ranges::find(all, inner) + 1; above != all.end(); ++above) {
      if (IsLargeView(*above) || std::ranges::any_of((*above)->Children(), IsLargeView)) {
        return true;
      }
    }
  }
  return false;
}

}  // namespace

void DropdownPickerEntry::SetValue(const std::string& text, bool isLocalized) { Show(*_text, text, isLocalized); }

DropdownPicker::DropdownPicker() {
  Open(false);
  _button->Clicked.Add(this, [this] { Open(!IsOpen()); });
  _beside->Clicked.Add(this, [this] { Open(false); });
}

void DropdownPicker::Open(bool isOpen) {
  _list->SetActive(isOpen);
  _list->SetInFront(isOpen);
  _beside->SetActive(isOpen);
  _animator->Set("Open", isOpen);
  if (isOpen) {
    KeepOnScreen();
    Start(CloseWhenCovered());
  }
}

/// The list moves up as far as there is no room for it below.
void DropdownPicker::KeepOnScreen() {
  constexpr float Edge = 24;
  _list->Set(Property::Y, 0);
  GetStage().LayOut();
  float end = _entries->ToStage()({0, _entries->Size(Height)}).y + Edge;
  _list->Set(Property::Y, std::min(GetStage().Root().Size(Height) - end, 0.0f));
}

/// The list lies in front of everything, and so has to go when something opens over its screen.
Task<> DropdownPicker::CloseWhenCovered() {
  while (_list->IsActive() && !IsCovered(GetNode())) {
    co_await NextFrame();
  }
  Open(false);
}

void DropdownPicker::SetOptions(const std::vector<std::string>& texts, int selected) {
  ++_report;
  if (std::exchange(_texts, texts) == texts) {
    return SelectEntryByIndex(selected, false);
  }
  _entries->DestroyChildren();
  for (int i = 0; i < static_cast<int>(texts.size()); ++i) {
    auto& entry = Make<DropdownPickerEntry>(*_entries);
    entry.SetValue(texts[i], _isLocalized);
    entry.Changed.Add(this, [this, i](bool isOn) { OnEntry(i, isOn); });
  }
  SelectEntryByIndex(selected, false);
}

void DropdownPicker::SelectEntryByIndex(int index, bool notify) {
  bool isThere = index >= 0 && index < static_cast<int>(_texts.size());
  _selected = {index, isThere ? _texts[index] : ""};
  Show(*_selectedText, _selected.Text, _isLocalized);
  for (int i = 0; const Node* entry : _entries->Children()) {
    entry->Find<Toggle>()->SetQuietly(i++ == index);
  }
  if (notify) {
    OptionChanged.Raise(_selected);
  }
}

void DropdownPicker::OnEntry(int index, bool) {
  SelectEntryByIndex(index, false);
  Start(Report(++_report));
}

Task<> DropdownPicker::Report(int report) {
  co_await DelayScaled(_delayBeforeClose);
  if (report == _report) {
    OptionChanged.Raise(_selected);
    if (_closesOnSelect) {
      Open(false);
    }
  }
}

}  // namespace client
