/*
 * Remembers whether a group of settings has changed, so that closing the dialog sends only changed
 * groups.
 */
#include "client_settings_component.h"

#include "services/saves/client_settings_service.h"

namespace client {

void ClientSettingsComponent::SaveChanges() {
  if (_hasChanges) {
    Start(_clientSettings->Save(Key()));
  }
}

void ClientSettingsComponent::MarkChanged() {
  _hasChanges = true;
  // Marked right away rather than on closing, so that a change survives if the client quits first.
  _clientSettings->MarkUnsaved(Key());
}

}  // namespace client
