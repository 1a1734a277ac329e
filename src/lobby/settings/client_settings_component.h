#pragma once

#include "client.h"
#include "engine/scene/template.h"

namespace client {

/// A part of the settings that follows the player to other devices. What the player chooses holds at once; it goes to
/// the server when the settings close.
class ClientSettingsComponent : public Component {
 public:
  /// Whether the player has chosen something since the settings were opened.
  bool Changed() const { return _changed; }

  virtual void SaveSettings() = 0;

 protected:
  void MarkChanged() { _changed = true; }

 private:
  bool _changed = false;
};

}  // namespace client
