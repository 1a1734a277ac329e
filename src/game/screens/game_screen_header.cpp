/*
 * Keeps a table's header in step with two models. The latest room data decides the exit button,
 * the rules and the bet amount, while the data that the table is presenting decides whether the
 * pot or the bet is visible. The buttons only raise ExitClicked and leave the exit itself to its
 * listeners. Both components subscribe first and then refresh once by hand, so they start from the
 * current data.
 */
#include "game_screen_header.h"

#include <fmt/format.h>

#include "data/configs.h"
#include "raise_bet_dialog.h"
#include "room/base_game_screen.h"
#include "runtime/isettings_navigator.h"
#include "services/configs/configs_keeper.h"
#include "services/configs/technical_works_watcher.h"
#include "social/toasts/technical_works_social_notification_popup.h"
#include "surrender_dialog.h"

namespace client {

GameScreenHeaderButtons::GameScreenHeaderButtons() {
  _exitButton->Clicked.Add(this, [this] { ExitClicked.Raise(); });
  _surrenderButton->Clicked.Add(this, &GameScreenHeaderButtons::OpenSurrenderDialog);
  Child<Button>("settings")->Clicked.Add(this, [this] { _settingsNavigator->OpenSettings(SettingsPage::Game); });
  SetExitShown(true);
}

void GameScreenHeaderButtons::OnCreate() {
  _technicalWorks->TechnicalWorksStarted.Add(this, &GameScreenHeaderButtons::ShowTechnicalWorks);
  ShowTechnicalWorks();
}

/// Announces server maintenance. Players at a table see only a small notification.
void GameScreenHeaderButtons::ShowTechnicalWorks() {
  if (const std::optional<data::TechnicalWorksDataResponse>& works = _technicalWorks->TechnicalWorks()) {
    _uiController->EnqueuePopup<TechnicalWorksSocialNotificationPopup>(*works,
                                                                       {.queue = PopupsQueueType::SocialNotification});
  }
}

// Activates exactly one of the two buttons.
void GameScreenHeaderButtons::SetExitShown(bool isShown) {
  _exitButton->SetActive(isShown);
  _surrenderButton->SetActive(!isShown);
  if (isShown && _surrenderDialog) {  // the game can no longer be surrendered
    _surrenderDialog->Close();
  }
}

void GameScreenHeaderButtons::HandleBackButton() {
  auto tryHandle = [](ScreenBase* screen) {
    return screen && screen->HandleBackButton() == HandleBackButtonResult::Block;
  };
  // The bet dialog is asked before the table, and the first one to return Block ends the search. A
  // null screen counts as not handling the event.
  if (tryHandle(_uiController->GetScreen<RaiseBetDialog>()) || tryHandle(_uiController->GetScreen<BaseGameScreen>())) {
    return;
  }
  // While surrender replaces the exit button, the back button can't leave the game this way.
  // Disabling the exit button has the same effect.
  if (_exitButton->GetNode().IsShown() && _exitButton->IsInteractable()) {
    ExitClicked.Raise();
  }
}

void GameScreenHeaderButtons::OpenSurrenderDialog() {
  // Stays disabled until the dialog reports an answer, so a second tap can't push another dialog.
  // Either answer enables it again.
  _surrenderButton->SetInteractable(false);
  _surrenderDialog = _uiController->PushScreen<SurrenderDialog>();
  _surrenderDialog->ActionPerformed.Add(this, [this](bool) { _surrenderButton->SetInteractable(true); });
}

template <class Game>
void LobbyGameScreenHeader<Game>::OnCreate() {
  _room->Updated.Add(this, &LobbyGameScreenHeader::OnRoomDataModelUpdated);
  _presentedRoom->Updated.Add(this, &LobbyGameScreenHeader::OnPresentedRoomDataModelUpdated);
  OnRoomDataModelUpdated();
  OnPresentedRoomDataModelUpdated();
}

template <class Game>
HandleBackButtonResult LobbyGameScreenHeader<Game>::HandleBackButton() {
  _buttons->HandleBackButton();
  return HandleBackButtonResult::Block;
}

// Without an update, or without the player in it, the exit button is shown. The buttons are set
// before the settings are checked, so they are updated even while there are no settings.
template <class Game>
void LobbyGameScreenHeader<Game>::OnRoomDataModelUpdated() {
  const RoomUpdate<Game>& update = _room->SpecificRoomUpdateData();
  const auto* player = update ? update->GetPlayerGameDataById(_room->SelfPlayerId()) : nullptr;
  _buttons->SetExitShown(_isExitAlwaysShown || !player || player->IsGameFinished());
  const typename Game::Settings* settings = _room->GameSettings();
  if (!settings) {
    return;
  }
  _rules->SetText(DescribeRules(*settings));
  if (update) {
    _bet->SetCurrency({data::Currency::Chips, update->Bet});
  }
}

/// Uses the update that the table is showing, not the latest one, so that the pot doesn't change while the results are
/// shown.
template <class Game>
void LobbyGameScreenHeader<Game>::OnPresentedRoomDataModelUpdated() {
  const RoomUpdate<Game>& update = _presentedRoom->RoomUpdateData();
  const typename Game::Settings* settings = _room->GameSettings();
  bool isInGame = update && update->IsInGame();
  if (isInGame && settings) {
    // A bet of 500 at a table with 4 seats gives a pot of 2000. The product is computed in 64
    // bits, so a large bet doesn't overflow an int.
    _pot->SetCurrency({data::Currency::Chips, std::int64_t{update->Bet} * settings->Seats});
  }
  _pot->SetActive(isInGame);
  _bet->SetActive(!isInGame);
}

// A deck of 36 in Transferring mode gives the cards icon, 36, a bullet and the mode_transition
// icon. If the config enables the throw-in mode, a bullet and the icon "all" or "neighbours"
// follow. The config must be a QuarnLobbyConfig, as static_cast doesn't check its type; null only
// leaves out the last part.
std::string DescribeQuarnRules(const data::QuarnSettings& settings, const ConfigsKeeper& configs) {
  bool isTransferring = settings.Mode == data::QuarnGameMode::Transferring;
  std::string text = fmt::format("<sprite=cards tint> {} • <sprite name={} tint>", settings.DeckSize,
                                 isTransferring ? "mode_transition" : "mode_common");
  const auto* config = static_cast<const data::QuarnLobbyConfig*>(configs.LobbyConfig());
  if (config && config->ThrowInModeEnabled) {  // otherwise, this rule is the same at all tables
    bool canEveryoneThrowIn = settings.ThrowInMode == data::ThrowInMode::All;
    text += fmt::format(" • <sprite name={} tint>", canEveryoneThrowIn ? "all" : "neighbours");
  }
  return text;
}

// The member functions are defined in this .cpp, so each game needs an explicit instantiation here
// for other files to link.
template class LobbyGameScreenHeader<data::QuarnGame>;

template class LobbyGameScreenHeader<data::DominoGame>;

}  // namespace client
