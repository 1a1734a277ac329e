#pragma once

#include <functional>

#include "client.h"
#include "engine/json/enumerator.h"
#include "engine/scene/template.h"

namespace client {

/// Switches a view between named states. Each state sets properties of this node, and of other nodes by their id:
///
///   <States id="look">
///     <State name="Green" face.fill="greenFace" lock.active="false"/>
///     <State name="Grey" face.fill="greyFace"/>
///   </States>
///
/// Supported properties are active, x, y, scale, rotation, opacity, width, height, fill, colour, tint and picture, and
/// also state, which switches the States of another node. A state can omit the first six, which then have their default
/// values.
class States : public Attachment {
 public:
  States();

  /// Applies the state with this name, ignoring case, or else the one that the attribute `default` names. Returns false
  /// if there is neither.
  bool ApplyItems(std::string_view name);

  /// Applies the state with the name of an enumerator.
  template <class T>
    requires std::is_enum_v<T>
  bool ApplyItems(T state) {
    return ApplyItems(json::NameOf(state));
  }

 private:
  using Change = std::function<void()>;

  struct State {
    std::string name;
    std::map<std::string, Change> changes;  // by attribute, such as face.fill
  };

  struct ChangedProperty {
    Node* node;
    std::string name;
  };

  ChangedProperty ParseProperty(const std::string& attribute, const Theme& theme) const;
  static Change MakeChange(const ChangedProperty& property, const std::string& value, const Theme& theme);
  const State* FindState(std::string_view name) const;

  Setting<std::string> _defaultState{"default"};
  std::vector<State> _states;
};

}  // namespace client
