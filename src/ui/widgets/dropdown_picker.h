#pragma once

#include "client.h"
#include "engine/ui/controls.h"
#include "localized_text.h"

namespace client {

class DropdownPicker;

struct DropdownPickerOption {
  int Index = 0;
  std::string Text;  // or its localization key

  bool operator==(const DropdownPickerOption&) const = default;
};

/// An entry in the list of a DropdownPicker.
class DropdownPickerEntry : public Toggle {
 public:
  void SetValue(const std::string& text, bool isLocalized);

 private:
  Child<LocalizedText> _text{"label"};
};

/// Shows the selected option, and lets the player select another one from a dropdown list. A tap outside the list
/// closes it.
class DropdownPicker : public Component {
 public:
  DropdownPicker();

  /// Raised shortly after the player selects an option, so that the player can see the selection first.
  Event<DropdownPickerOption> OptionChanged;

  bool IsOpen() const { return _animator->IsOn("Open"); }
  void SetOpen(bool isOpen);

  /// Replaces the options. If `selectedIndex` is not a valid index, nothing is selected.
  void SetOptions(const std::vector<std::string>& texts, int selectedIndex);
  void SelectEntryByIndex(int index, bool notify);
  const DropdownPickerOption& SelectedValue() const { return _selectedValue; }

 private:
  void KeepOnScreen();
  Task<> CloseWhenCovered();
  void CreateEntries();
  void OnEntryTapped(int index);
  Task<> NotifyAfterDelay(int changeId);

  Child<Animator> _animator{"animator"};
  Child<Button> _button{"button"};
  Child<LocalizedText> _selectedText{"selected"};
  Child<Node> _list{"list"};
  Child<Node> _entries{"entries"};
  Child<Button> _backdrop{"backdrop"};  // behind the list, as large as the screen
  Setting<bool> _isLocalized{"localized"};
  Setting<bool> _closesOnSelect{"closesOnSelect", true};
  Setting<float> _delayBeforeClose{"delayBeforeClose", 0.25f};
  std::vector<std::string> _texts;
  DropdownPickerOption _selectedValue;
  int _lastChangeId = 0;  // so that only the latest selection is reported
};

}  // namespace client
