#include "dropdown_picker.h"

#include "engine/core/loop.h"

namespace client {

namespace {

void Show(LocalizedText& label, const std::string& text, bool isLocalized) {
  if (isLocalized) {
    label.SetText(text);
  } else {
    label.SetTextRaw(text);
  }
}

}  // namespace

void DropdownPickerEntry::SetValue(const std::string& text, bool isLocalized) { Show(*_text, text, isLocalized); }

DropdownPicker::DropdownPicker() {
  Open(false);
  _button->Clicked.Add(this, [this] { Open(!_animator->IsOn("Open")); });
  _beside->Clicked.Add(this, [this] { Open(false); });
}

void DropdownPicker::Open(bool isOpen) {
  _list->SetActive(isOpen);
  _list->SetInFront(isOpen);
  _beside->SetActive(isOpen);
  _animator->Set("Open", isOpen);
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
  _selected = {index, _texts.at(index)};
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
