#pragma once

#include "engine/ui/controls.h"
#include "room/room_data_model.h"
#include "ui/framework/screen_base.h"
#include "ui/widgets/currency_widgets.h"

namespace client {

class ConfigsKeeper;
class ISettingsDoor;
class SurrenderDialog;
class TechnicalWorksWatcher;

/// The ways out of a table, and to the settings. Who plays can only give up, and then go.
class GameScreenHeaderButtons : public Component {
 public:
  GameScreenHeaderButtons();

  void OnCreate() override;

  Event<> ExitClicked;

  void ShowExit(bool isShown);
  void SetExitInteractable(bool isInteractable) { _exit->SetInteractable(isInteractable); }

  /// Closes what lies in front of the table or, if there is nothing, leaves it, as if the player had touched the exit.
  void HandleBackButton();

 private:
  void OpenSurrenderDialog();
  void ShowTechnicalWorks();

  Inject<IUIController> _uiController;
  Inject<ISettingsDoor> _settingsDoor;
  Inject<TechnicalWorksWatcher> _technicalWorks;
  Child<Button> _exit{"exit"};
  Child<Button> _surrender{"surrender"};
  Ref<SurrenderDialog> _dialog;
};

/// The cards and the mode, as a line with signs.
std::string DescribeQuarnRules(const data::QuarnSettings& settings, const ConfigsKeeper& configs);

/// The strip above a table of the lobby: the buttons, the stake or what is in the bank, and the rules.
template <class Game>
class LobbyGameScreenHeader : public ScreenBase {
 public:
  Event<>& ExitButtonClicked() { return _buttons->ExitClicked; }

  void OnCreate() override;

  /// Never goes on to the table below.
  HandleBackButtonResult HandleBackButton() override;

 protected:
  virtual std::string DescribeRules(const typename Game::Settings& settings) const = 0;
  virtual void OnPresentedRoomDataModelUpdated();

  Inject<PresentedRoomDataModelOf<Game>> _presentedRoom;

 private:
  void OnRoomDataModelUpdated();

  Inject<RoomDataModelOf<Game>> _room;
  Setting<bool> _keepsExit{"keepsExit"};  // for who does not play
  Child<GameScreenHeaderButtons> _buttons{"buttons"};
  Child<CurrencyContainer> _bet{"bet"};
  Child<CurrencyContainer> _bank{"bank"};
  Child<Text> _rules{"rules"};
};

}  // namespace client
