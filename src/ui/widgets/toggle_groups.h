#pragma once

#include "client.h"
#include "engine/ui/controls.h"

namespace client {

/// Toggles of which one is on, as the answers to one question.
///
///   <ToggleGroup id="sorting">
///     <Option toggle="bySuit" value="BySuit"/>
///     <Option toggle="byValue" value="ByValue"/>
///   </ToggleGroup>
class ToggleGroup : public Component {
 public:
  ToggleGroup();

  /// Another answer than before. The toggle that goes off says nothing of its own.
  Event<std::string> Changed;

  void Set(std::string_view value);  // raises Changed if it does change
  void SetQuietly(std::string_view value);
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

/// Toggles that come and go, of which one is on or, if that is allowed, none. Each tells its own changes.
///
///   <ToggleSwitcher id="tabs" toggles="chats|friends" allowsToggleOff="true"/>
class ToggleSwitcher : public Component {
 public:
  ToggleSwitcher();

  void Add(Toggle& toggle);
  void Remove(Toggle& toggle);

  /// The place of the one that is on, in the order in which they have come.
  std::optional<std::size_t> Selected() const;

 private:
  void OnToggle(Toggle& toggle, bool isOn);

  Setting<bool> _allowsToggleOff{"allowsToggleOff"};
  std::vector<Ref<Toggle>> _toggles;
};

/// A toggle that stands for a group of things, as one of several in a ToggleSwitcher.
template <class T>
class ToggleGroupPreview : public Toggle {
 public:
  void Init(T group) {
    _group = std::move(group);
    Initialize(_group);
  }

  const T& Group() const { return _group; }

 protected:
  /// Shows what it stands for.
  virtual void Initialize(const T& group) = 0;

 private:
  T _group{};
};

}  // namespace client
