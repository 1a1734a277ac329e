#pragma once

#include <functional>

#include "client.h"
#include "engine/json/enumerator.h"
#include "engine/scene/template.h"

namespace client {

/// Gives a view one of several looks, which have names. It changes its node and others by their id.
///
///   <States id="look">
///     <State name="Green" face.fill="greenFace" lock.active="false"/>
///     <State name="Grey" face.fill="greyFace"/>
///   </States>
///
/// What can differ: active, x, y, scale, turn, opacity, width, height, fill, colour, tint, picture; and state, which is
/// handed on to the States of another node. Where a look leaves one of the first six out, its node is as if nobody had
/// changed it.
class States : public Attachment {
 public:
  States();

  /// Large and small letters are the same. An unknown name stands for the `default`. Tells whether there is either.
  bool ApplyItems(std::string_view name);

  /// The look that has the name of an enumerator.
  template <class T>
    requires std::is_enum_v<T>
  bool ApplyItems(T state) {
    return ApplyItems(json::NameOf(state));
  }

 private:
  using Change = std::function<void()>;

  struct State {
    std::string name;
    std::map<std::string, Change> changes;  // by what they change
  };

  static Change ChangeOf(Node* node, const std::string& property, const std::string& value, const Theme& theme);

  Setting<std::string> _default{"default"};
  std::vector<State> _states;
};

}  // namespace client
