#pragma once

#include <functional>

#include "client.h"
#include "engine/json/enumerator.h"
#include "engine/scene/template.h"

namespace client {

/// Switches a view between named states. Each state sets properties of this node, such as "fill", and of nodes with an
/// id, such as "face.fill":
///
///   <States id="look">
///     <State name="Green" face.fill="greenFace" lock.active="false"/>
///     <State name="Grey" face.fill="greyFace"/>
///   </States>
///
/// Supported properties are active, x, y, scale, rotation, opacity, width, height, fill, colour, tint, picture and
/// state. The last one switches the States of another node. The first six have default values, so not every state needs
/// to set them.
class States : public Attachment {
 public:
  States();

  /// Applies the state with this name, ignoring case. If there is none, applies the state that the attribute `default`
  /// names. Returns false if that doesn't exist, either.
  bool ApplyItems(std::string_view name);

  /// Applies the state with the same name as the enumerator `state`.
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
  static Change MakeChange(const ChangedProperty& changedProperty, const std::string& value, const Theme& theme);
  const State* FindState(std::string_view name) const;

  Setting<std::string> _defaultState{"default"};
  std::vector<State> _states;
};

}  // namespace client
