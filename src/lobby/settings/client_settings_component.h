#pragma once

#include "client.h"
#include "engine/scene/template.h"

namespace client {

class ClientSettingsService;

/// A group of settings that are synced between the player's devices. Changes apply immediately. They are sent to the
/// server when the settings close, or at the next start if the client quits before that.
class ClientSettingsComponent : public Component {
 public:
  /// Sends the settings if the player has changed any since they were opened.
  void SaveChanges();

 protected:
  void MarkChanged();

  /// The key of the settings group on the server.
  virtual std::string Key() const = 0;

  Inject<ClientSettingsService> _clientSettings;

 private:
  bool _hasChanges = false;
};

}  // namespace client
