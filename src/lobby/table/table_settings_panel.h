#pragma once

#include "option_cell.h"
#include "ui/widgets/currency_widgets.h"

namespace client {

class IGameRoomActions;
class IUIController;
class PlayerProfileService;
class SoundsAndVibrations;
class TableSettings;

/// Where one says for how much and by which rules one wants to play. The part of the slider that the player's chips
/// reach is lit.
class TableSettingsPanel : public Component {
 public:
  TableSettingsPanel();

 private:
  void Refresh();
  void ShowAffordable();
  void OnSliderMoved(float position);
  void OnSliderReleased();
  Task<> Play();

  Inject<TableSettings> _settings;
  Inject<PlayerProfileService> _playerProfileService;
  Inject<SoundsAndVibrations> _sounds;
  Inject<IUIController> _uiController;
  InjectIfAny<IGameRoomActions> _roomActions;
  Child<CurrencyContainer> _amount{"amount"};
  Child<Slider> _slider{"slider"};
  Child<Box> _affordable{"affordable"};
  Children<OptionCell> _options{"options"};
  Child<Button> _play{"play"};
};

}  // namespace client
