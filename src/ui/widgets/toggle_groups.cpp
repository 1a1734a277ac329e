/*
 * Keeps toggles exclusive in two ways. ToggleGroup stores the selected value and updates its
 * toggles silently, so it raises one event of its own. ToggleSwitcher stores no selection but asks
 * the toggles, and switches the others off with notifications, so its handler is entered again for
 * them.
 */
#include "toggle_groups.h"

namespace client {

ToggleGroup::ToggleGroup() {
  const BuildContext& context = BuildContext::Current();
  context.component.element->ForEachChild("Option", [&](const Element& element) {
    Option& option = _options.emplace_back();
    Read(element, "toggle", context.theme, option.toggle);
    Read(element, "value", context.theme, option.value);
  });
  for (const Option& option : _options) {
    option.toggle->Find<Toggle>()->Changed.Add(this, [this, option](bool isOn) { OnToggle(option, isOn); });
  }
}

void ToggleGroup::OnToggle(const Option& option, bool isOn) {
  if (isOn) {
    SetWithoutNotifying(option.value);
    Changed.Raise(_value);
  } else if (option.value == _value) {
    option.toggle->Find<Toggle>()->SetWithoutNotifying(true);  // one option must stay selected
  }
}

void ToggleGroup::Set(std::string_view value) {
  std::string previousValue = _value;
  SetWithoutNotifying(value);
  // SetWithoutNotifying leaves the value as it was if no option has the new one, so an unknown
  // value raises nothing either.
  if (_value != previousValue) {
    Changed.Raise(_value);
  }
}

void ToggleGroup::SetWithoutNotifying(std::string_view value) {
  if (std::ranges::find(_options, value, &Option::value) == _options.end()) {
    LogError("Couldn't find toggle with id {0}", value);
    return;
  }
  _value = value;
  for (const Option& option : _options) {
    option.toggle->Find<Toggle>()->SetWithoutNotifying(option.value == value);
  }
}

ToggleSwitcher::ToggleSwitcher() {
  Setting<std::vector<Node*>> toggles{"toggles"};
  for (const Node* toggle : *toggles) {
    Add(*toggle->Find<Toggle>());
  }
}

std::optional<std::size_t> ToggleSwitcher::SelectedIndex() const {
  auto isOn = [](const WeakRef<Toggle>& toggle) { return toggle && toggle->IsOn(); };
  // Toggles that no longer exist are skipped but still count in the index, until Remove() erases
  // them.
  auto found = std::ranges::find_if(_toggles, isOn);
  return found == _toggles.end() ? std::nullopt : std::optional<std::size_t>(found - _toggles.begin());
}

void ToggleSwitcher::Add(Toggle& toggle) {
  _toggles.emplace_back(&toggle);
  toggle.Changed.Add(this, [this, &toggle](bool isOn) { OnToggle(toggle, isOn); });
}

void ToggleSwitcher::Remove(Toggle& toggle) {
  toggle.Changed.Remove(this);
  // The toggles after the removed one move to lower indexes.
  std::erase_if(_toggles, [&](const WeakRef<Toggle>& other) { return !other || other.Get() == &toggle; });
}

void ToggleSwitcher::OnToggle(Toggle& toggle, bool isOn) {
  // When B replaces A, B is already on while A is switched off. The nested call for A therefore
  // finds a toggle that is on and leaves A off.
  bool isAnyOn = SelectedIndex().has_value();
  if (isOn) {
    // Iterates over a copy, because handlers that run during Set() may add or remove toggles.
    for (const WeakRef<Toggle>& other : std::vector(_toggles)) {
      if (other && other.Get() != &toggle) {
        other->Set(false);  // calls OnToggle() again
      }
    }
  } else if (!isAnyOn && !_allowsToggleOff) {
    toggle.SetWithoutNotifying(true);  // one toggle must stay on
  }
}

}  // namespace client
