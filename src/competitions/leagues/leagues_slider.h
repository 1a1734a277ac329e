#pragma once

#include "client.h"
#include "data/leagues.h"
#include "engine/ui/controls.h"
#include "engine/ui/pager.h"

namespace client {

class IUIController;
class LeaguesService;
class PresetsService;

/// All leagues side by side. It begins at that of the player, and goes there again when that is another one.
class LeaguesSlider : public Component {
 public:
  LeaguesSlider();

  /// None if nothing is known of the leagues.
  Event<const data::LeagueClientConfig*> OnSelectedLeagueChanged;

  void OnEnable() override {
    _ownLeagueId.clear();
    UpdateState();
  }

 private:
  void UpdateState();
  void OnPanelSelected(std::size_t index);

  Inject<LeaguesService> _leagues;
  Inject<PresetsService> _presets;
  Inject<IUIController> _uiController;
  Child<Pager> _pager{"pager"};
  Child<Box> _gradient{"gradient"};
  Child<Button> _info{"info"};
  std::string _ownLeagueId;  // to which it has gone
};

}  // namespace client
