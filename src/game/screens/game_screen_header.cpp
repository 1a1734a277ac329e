#include "game_screen_header.h"

#include <fmt/format.h>

#include "data/configs.h"
#include "raise_bet_dialog.h"
#include "room/base_game_screen.h"
#include "runtime/isettings_door.h"
#include "services/configs/configs_keeper.h"
#include "services/configs/technical_works_watcher.h"
#include "social/toasts/technical_works_social_notification_popup.h"
#include "surrender_dialog.h"

namespace client {

GameScreenHeaderButtons::GameScreenHeaderButtons() {
  _exit->Clicked.Add(this, [this] { ExitClicked.Raise(); });
  _surrender->Clicked.Add(this, &GameScreenHeaderButtons::OpenSurrenderDialog);
  Child<Button>("settings")->Clicked.Add(this, [this] { _settingsDoor->OpenSettings(SettingsPage::Game); });
  ShowExit(true);
}

void GameScreenHeaderButtons::OnCreate() {
  _technicalWorks->TechnicalWorksStarted.Add(this, &GameScreenHeaderButtons::ShowTechnicalWorks);
  ShowTechnicalWorks();
}

/// Who sits at a table only hears of them.
void GameScreenHeaderButtons::ShowTechnicalWorks() {
  if (const std::optional<data::TechnicalWorksDataResponse>& works = _technicalWorks->TechnicalWorks()) {
    _uiController->EnqueuePopup<TechnicalWorksSocialNotificationPopup>(*works,
                                                                       {.queue = PopupsQueueType::SocialNotification});
  }
}

void GameScreenHeaderButtons::ShowExit(bool isShown) {
  _exit->SetActive(isShown);
  _surrender->SetActive(!isShown);
  if (isShown && _dialog) {
    _dialog->Close();
  }
}

void GameScreenHeaderButtons::HandleBackButton() {
  for (ScreenBase* screen : std::initializer_list<ScreenBase*>{_uiController->GetScreen<RaiseBetDialog>(),
                                                               _uiController->GetScreen<BaseGameScreen>()}) {
    if (screen && screen->HandleBackButton() == HandleBackButtonResult::Block) {
      return;
    }
  }
  if (_exit->GetNode().IsShown() && _exit->IsInteractable()) {
    ExitClicked.Raise();
  }
}

void GameScreenHeaderButtons::OpenSurrenderDialog() {
  _surrender->SetInteractable(false);
  _dialog = _uiController->PushScreen<SurrenderDialog>();
  _dialog->ActionPerformed.Add(this, [this](bool) { _surrender->SetInteractable(true); });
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

template <class Game>
void LobbyGameScreenHeader<Game>::OnRoomDataModelUpdated() {
  const RoomUpdate<Game>& update = _room->SpecificRoomUpdateData();
  const auto* player = update ? update->GetPlayerGameDataById(_room->SelfPlayerId().value_or(0)) : nullptr;
  _buttons->ShowExit(_keepsExit || !player || player->IsGameFinished());
  const typename Game::Settings* settings = _room->GameSettings();
  if (!settings) {
    return;
  }
  _rules->SetText(DescribeRules(*settings));
  if (update) {
    _bet->SetCurrency({data::Currency::Chips, update->Bet}, true);
  }
}

/// The bank stays while the result is shown, though the next game may already be about another stake.
template <class Game>
void LobbyGameScreenHeader<Game>::OnPresentedRoomDataModelUpdated() {
  const RoomUpdate<Game>& update = _presentedRoom->RoomUpdateData();
  bool isInGame = update && update->IsInGame();
  if (const typename Game::Settings* settings = _room->GameSettings(); settings && isInGame) {
    _bank->SetCurrency({data::Currency::Chips, std::int64_t{update->Bet} * settings->Seats}, true);
  }
  _bank->SetActive(isInGame);
  _bet->SetActive(!isInGame);
}

std::string DescribeQuarnRules(const data::QuarnSettings& settings, const ConfigsKeeper& configs) {
  bool isTransferring = settings.Mode == data::QuarnGameMode::Transferring;
  std::string text = fmt::format("<sprite=18 tint> {} • <sprite name={} tint>", settings.DeckSize,
                                 isTransferring ? "mode_transition" : "mode_common");
  const auto* config = static_cast<const data::QuarnLobbyConfig*>(configs.LobbyConfig());
  if (config && config->ThrowInModeEnabled) {
    bool isForAll = settings.ThrowInMode == data::ThrowInMode::All;
    text += fmt::format(" • <sprite name={} tint>", isForAll ? "all" : "neighbours");
  }
  return text;
}

template class LobbyGameScreenHeader<data::QuarnGame>;

template class LobbyGameScreenHeader<data::DominoGame>;

}  // namespace client
