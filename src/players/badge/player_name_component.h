#pragma once

#include "client.h"
#include "data/player.h"
#include "engine/scene/graphics.h"
#include "ui/states/states.h"

namespace client {

class PresetsService;

/// Shows a player's name in the style that belongs to their profile status.
///
///   <PlayerNameComponent style="name"><States><State name="legend" colour="gold"/>…</States></PlayerNameComponent>
class PlayerNameComponent : public Text {
 public:
  void SetData(const data::PlayerPublic& player) { SetData(player.Name, player.ProfileStatusId); }
  void SetData(const std::string& name, const std::string& statusId);
  void UpdateStatus(const std::string& statusId);

  const std::string& AppliedStatus() const { return _appliedStatus; }

 private:
  Inject<PresetsService> _presets;
  States* const _states = GetNode().Find<States>();
  std::string _appliedStatus = "default";
};

}  // namespace client
