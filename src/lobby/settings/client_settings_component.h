#pragma once

#include "client.h"
#include "engine/scene/template.h"

namespace client {

class ClientSettingsService;

/// A group of settings that are synced between the player's devices. Changes apply immediately. They are sent to the
/// server when the settings dialog closes. If the client quits before that, they are sent at the next launch.
class ClientSettingsComponent : public Component {
 public:
  /// Sends the settings to the server if the player has changed any of them.
  void SaveChanges();

 protected:
  void MarkChanged();

  /// Returns the key that identifies this group of settings on the server.
  virtual std::string Key() const = 0;

  Inject<ClientSettingsService> _clientSettings;

 private:
  bool _hasChanges = false;
};

}  // namespace client
