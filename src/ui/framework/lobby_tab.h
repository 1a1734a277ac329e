#pragma once

#include "client.h"
#include "engine/ui/controls.h"

namespace client {

/// A page that the lobby opens over its tables.
class LobbyTab : public Component {
 public:
  /// Tells whether the page has used the key itself.
  virtual bool HandleBackButton() { return false; }
};

}  // namespace client
