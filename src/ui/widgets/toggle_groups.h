#pragma once

#include "client.h"
#include "engine/ui/controls.h"

namespace client {

/// A group of toggles that behave like radio buttons: switching one on switches the others off.
///
///   <ToggleGroup id="sorting">
///     <Option toggle="bySuit" value="BySuit"/>
///     <Option toggle="byValue" value="ByValue"/>
///   </ToggleGroup>
class ToggleGroup : public Component {
 public:
  ToggleGroup();

  /// Raised with the value of the newly selected toggle.
  Event<std::string> Changed;

  void Set(std::string_view value);  // raises Changed only if the value changes
  void SetWithoutNotifying(std::string_view value);
  const std::string& Value() const { return _value; }

 private:
  struct Option {
    Node* toggle = nullptr;
    std::string value;
  };

  void OnToggle(const Option& option, bool isOn);

  std::vector<Option> _options;
  std::string _value;
};

/// Keeps at most one of its toggles on. The player can't switch off the selected toggle without selecting another one,
/// unless `allowsToggleOff` is set. Each toggle raises its own events.
///
///   <ToggleSwitcher id="tabs" toggles="chats|friends" allowsToggleOff="true"/>
class ToggleSwitcher : public Component {
 public:
  ToggleSwitcher();

  void Add(Toggle& toggle);
  void Remove(Toggle& toggle);

  /// Returns the index of the toggle that is on. Toggles are numbered in the order in which they were added.
  std::optional<std::size_t> SelectedIndex() const;

 private:
  void OnToggle(Toggle& toggle, bool isOn);

  Setting<bool> _allowsToggleOff{"allowsToggleOff"};
  std::vector<WeakRef<Toggle>> _toggles;
};

/// A toggle in a ToggleSwitcher that represents a group of items.
template <class T>
class ToggleGroupPreview : public Toggle {
 public:
  void Init(T group) {
    _group = std::move(group);
    Initialize(_group);
  }

  const T& Group() const { return _group; }

 protected:
  virtual void Initialize(const T& group) = 0;

 private:
  T _group{};
};

}  // namespace client
