#pragma once

#include "client.h"
#include "engine/ui/controls.h"
#include "localized_text.h"

namespace client {

class DropdownPicker;

struct DropdownPickerOption {
  int Index = 0;
  std::string Text;  // or its key

  bool operator==(const DropdownPickerOption&) const = default;
};

/// One line of the list that a picker opens.
class DropdownPickerEntry : public Toggle {
 public:
  void SetValue(const std::string& text, bool isLocalized);

 private:
  Child<LocalizedText> _text{"label"};
};

/// Shows what is chosen of several texts, and lets the player choose another one from a list that opens below it. A tap
/// beside that closes it.
class DropdownPicker : public Component {
 public:
  DropdownPicker();

  /// What the player has chosen, after a moment in which that can be seen.
  Event<DropdownPickerOption> OptionChanged;

  bool IsOpen() const { return _animator->IsOn("Open"); }
  void Open(bool isOpen);

  /// An index of none lets it stand empty.
  void SetOptions(const std::vector<std::string>& texts, int selected);
  void SelectEntryByIndex(int index, bool notify);
  const DropdownPickerOption& SelectedValue() const { return _selected; }

 private:
  void KeepOnScreen();
  Task<> CloseWhenCovered();
  void OnEntry(int index, bool isOn);
  Task<> Report(int report);

  Child<Animator> _animator{"animator"};
  Child<Button> _button{"button"};
  Child<LocalizedText> _selectedText{"selected"};
  Child<Node> _list{"list"};
  Child<Node> _entries{"entries"};
  Child<Button> _beside{"beside"};  // behind the list, as large as the screen
  Setting<bool> _isLocalized{"localized"};
  Setting<bool> _closesOnSelect{"closesOnSelect", true};
  Setting<float> _delayBeforeClose{"delayBeforeClose", 0.25f};
  std::vector<std::string> _texts;
  DropdownPickerOption _selected;
  int _report = 0;  // the last one that was begun; only that is told
};

}  // namespace client
