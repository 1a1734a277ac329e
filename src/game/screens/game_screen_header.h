#pragma once

#include "engine/ui/controls.h"
#include "room/room_data_model.h"
#include "ui/framework/screen_base.h"
#include "ui/widgets/currency_widgets.h"

namespace client {

class ConfigsKeeper;
class ISettingsNavigator;
class SurrenderDialog;
class TechnicalWorksWatcher;

/// The exit and settings buttons. During a game, a surrender button replaces the exit button.
class GameScreenHeaderButtons : public Component {
 public:
  GameScreenHeaderButtons();

  void OnCreate() override;

  Event<> ExitClicked;

  void SetExitShown(bool isShown);
  void SetExitInteractable(bool isInteractable) { _exitButton->SetInteractable(isInteractable); }

  /// Closes the RaiseBetDialog or the list of reactions. If neither is open, acts like the exit button.
  void HandleBackButton();

 private:
  void OpenSurrenderDialog();
  void ShowTechnicalWorks();

  Inject<IUIController> _uiController;
  Inject<ISettingsNavigator> _settingsNavigator;
  Inject<TechnicalWorksWatcher> _technicalWorks;
  Child<Button> _exitButton{"exit"};
  Child<Button> _surrenderButton{"surrender"};
  WeakRef<SurrenderDialog> _surrenderDialog;
};

/// Describes the deck size and the game modes as rich text with icons.
std::string DescribeQuarnRules(const data::QuarnSettings& settings, const ConfigsKeeper& configs);

/// The header of a lobby table, with buttons, the rules and the bet. During a game, the pot replaces the bet.
template <class Game>
class LobbyGameScreenHeader : public ScreenBase {
 public:
  Event<>& ExitButtonClicked() { return _buttons->ExitClicked; }

  void OnCreate() override;

  /// Lets the header's buttons handle the event. Always returns Block, so that no other screen handles it as well.
  HandleBackButtonResult HandleBackButton() override;

 protected:
  virtual std::string DescribeRules(const typename Game::Settings& settings) const = 0;
  virtual void OnPresentedRoomDataModelUpdated();

  Inject<PresentedRoomDataModelOf<Game>> _presentedRoom;

 private:
  void OnRoomDataModelUpdated();

  Inject<RoomDataModelOf<Game>> _room;
  Setting<bool> _isExitAlwaysShown{"isExitAlwaysShown"};  // for spectators
  Child<GameScreenHeaderButtons> _buttons{"buttons"};
  Child<CurrencyContainer> _bet{"bet"};
  Child<CurrencyContainer> _pot{"pot"};
  Child<Text> _rules{"rules"};
};

}  // namespace client
