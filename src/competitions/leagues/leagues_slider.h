#pragma once

#include "client.h"
#include "data/leagues.h"
#include "engine/ui/controls.h"
#include "engine/ui/pager.h"

namespace client {

class IUIController;
class LeaguesService;
class PresetsService;

/// A slider with all leagues. Starts at the player's own league, and moves to the new one when it changes.
class LeaguesSlider : public Component {
 public:
  LeaguesSlider();

  /// The argument is null if the leagues are not known.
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
  Child<Button> _infoButton{"info"};
  std::string _ownLeagueId;  // the last league that the slider moved to by itself
};

}  // namespace client
