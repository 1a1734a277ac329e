#pragma once

#include "client.h"
#include "engine/scene/template.h"

namespace client {

class ClientSettingsService;

/// A part of the settings that follows the player to other devices. What the player chooses holds at once; it goes to
/// the server when the settings close or, if the client ends before, at the next start.
class ClientSettingsComponent : public Component {
 public:
  /// Sends what the player has chosen since the settings were opened, if anything.
  void SaveChanges();

 protected:
  void MarkChanged();

  /// The group in which the server keeps it.
  virtual std::string Key() const = 0;

  Inject<ClientSettingsService> _clientSettings;

 private:
  bool _changed = false;
};

}  // namespace client
