#pragma once

#include "engine/ui/controls.h"
#include "ui/widgets/currency_widgets.h"
#include "ui/widgets/ui_experiment.h"

namespace client {

class IGameRoomActions;
class PlayerProfileService;
class SoundsAndVibrations;
class TableSettings;

/// Where one says for how much and by which rules one wants to play. The part of the slider that the player's chips
/// reach is lit.
class TableSettingsPanel : public Component {
 public:
  TableSettingsPanel();

  /// What its button does in place of the usual way to a table. It tells whether the player is there.
  void SetPlayButtonCallback(std::function<Task<bool>()> play) { _callback = std::move(play); }

  void OnCreate() override;
  void OnEnable() override;

 private:
  void Refresh();
  void ShowAffordable();
  void OnSliderMoved(float position);
  void OnSliderReleased();
  Task<> Play();

  Inject<TableSettings> _settings;
  Inject<PlayerProfileService> _playerProfileService;
  Inject<SoundsAndVibrations> _sounds;
  Inject<IGameRoomActions> _roomActions;
  Child<CurrencyContainer> _amount{"amount"};
  Child<Slider> _slider{"slider"};
  Child<Box> _affordable{"affordable"};
  Child<UIExperiment> _options{"options"};  // in one of the designs of option_views.h
  Child<Node> _playHint{"playHint"};
  Child<Button> _play{"play"};
  std::function<Task<bool>()> _callback;
  bool _isGoing = false;  // to a table
};

}  // namespace client
