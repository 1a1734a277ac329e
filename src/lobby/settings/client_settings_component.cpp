#include "client_settings_component.h"

#include "services/saves/client_settings_service.h"

namespace client {

void ClientSettingsComponent::SaveChanges() {
  if (_changed) {
    Start(_clientSettings->Save(Key()));
  }
}

void ClientSettingsComponent::MarkChanged() {
  _changed = true;
  _clientSettings->Keep(Key());
}

}  // namespace client
