#pragma once

#include "client.h"
#include "data/leagues.h"
#include "engine/ui/controls.h"
#include "engine/ui/pager.h"

namespace client {

class IUIController;
class LeaguesService;
class PresetsService;

/// A slider that lets the player select a league. Starts with the player's own league, and moves to their new league
/// after a promotion or relegation.
class LeaguesSlider : public Component {
 public:
  LeaguesSlider();

  /// Raised when another league is selected. Passes null if the leagues have not been loaded.
  Event<const data::LeagueClientConfig*> OnSelectedLeagueChanged;

  void OnEnable() override {
    _ownLeagueId.clear();  // makes UpdateState return to the player's league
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
  Child<Button> _infoButton{"info"};
  std::string _ownLeagueId;  // the player's league that the slider last moved to
};

}  // namespace client
