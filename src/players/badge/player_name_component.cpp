/*
 * Sets the name as text and styles it through the template's states, which are chosen by the
 * profile status.
 */
#include "player_name_component.h"

#include "services/configs/presets_service.h"

namespace client {

void PlayerNameComponent::SetData(const std::string& name, const std::string& statusId) {
  SetText(name);
  UpdateStatus(statusId);
}

void PlayerNameComponent::UpdateStatus(const std::string& statusId) {
  const std::string& status = _presets->StatusPresets.GetStatusPresetOrDefault(statusId).StatusId;
  // Compares the resolved preset's id, not the id passed in, so two ids that fall back to the same
  // preset apply the style only once.
  if (_appliedStatus != status && _states) {
    _states->ApplyItems(status);
    _appliedStatus = status;
  }
}

}  // namespace client
