#include "quarn_action_buttons_controller.h"

#include "data/quarn_rules.h"
#include "engine/json/enumerator.h"
#include "game/table/turn_warnings.h"
#include "room/quarn_game_actions.h"
#include "runtime/time_service.h"

namespace client {

void QuarnActionButtonsController::OnCreate() {
  Show(nullptr);
  auto bindAction = [this](Button& button, Action action) {
    button.Clicked.Add(this, [this, &button, action] { Start(PerformAction(&button, action)); });
  };
  bindAction(*_takeButton, &QuarnBaseGameActions::TakeCards);
  bindAction(*_passButton, &QuarnBaseGameActions::Pass);
  bindAction(*_doneButton, &QuarnBaseGameActions::Pass);
}

void QuarnActionButtonsController::OnStart() {
  UpdateState();
  _presentedRoom->Updated.Add(this, &QuarnActionButtonsController::UpdateState);
}

Button* QuarnActionButtonsController::FindButton() const {
  const RoomUpdate<data::QuarnGame>& update = _presentedRoom->RoomUpdateData();
  if (!update || !update->IsInGame() || !update->GameData) {
    return nullptr;
  }
  const data::QuarnRoomPlayerGameData* player = update->GetPlayerGameDataById(_room->SelfPlayerId());
  if (!player || !update->GameData->HasAnyAttackCard()) {
    return nullptr;
  }
  LogInfo("Self player role: {0}", json::NameOf(player->State));
  bool areAttacksBeaten = update->GameData->IsBeaten();
  if (player->State == data::QuarnRoomPlayerGameplayState::Defender && !areAttacksBeaten) {
    return &*_takeButton;
  }
  if (player->State == data::QuarnRoomPlayerGameplayState::Attacker && HasTaker(*update)) {
    return &*_passButton;
  }
  if (player->State == data::QuarnRoomPlayerGameplayState::Attacker && areAttacksBeaten) {
    return &*_doneButton;
  }
  return nullptr;
}

void QuarnActionButtonsController::UpdateState() {
  _updateCancellation.Restart();
  Button* button = FindButton();
  Show(button);
  if (button) {
    Start(ShakeWhenTimeRunsOut(_updateCancellation.Token()));
  }
}

/// Shows one button and hides the others. If `shownButton` is null, hides all of them.
void QuarnActionButtonsController::Show(const Button* shownButton) {
  bool isFadingOut = !shownButton;
  _animator->Set("IsShow", !isFadingOut);
  if (isFadingOut) {
    _animator->Set("Shaker", false);
  }
  for (Button* button : {&*_takeButton, &*_passButton, &*_doneButton}) {
    button->SetInteractable(!isFadingOut);
    if (!isFadingOut) {  // otherwise, the last button stays visible while it fades out
      button->SetActive(button == shownButton);
    }
  }
}

Task<> QuarnActionButtonsController::ShakeWhenTimeRunsOut(CancellationToken token) {
  const data::RoomUpdatePlayerData* player =
      _presentedRoom->RoomUpdateData()->GetPlayerRoomDataById(_room->SelfPlayerId());
  if (!player || !player->Timer) {
    _animator->Set("Shaker", false);
    co_return;
  }
  double shakeTime = static_cast<double>(player->Timer->StartTime) +
                     static_cast<double>(player->Timer->Duration()) * TimerFractionForShakingButton;
  double secondsUntilShake = shakeTime - static_cast<double>(_timeService->ServerTimestampMs()) / 1000;
  if (secondsUntilShake > 0) {  // otherwise, the button may already be shaking, and continues
    _animator->Set("Shaker", false);
    co_await Delay(secondsUntilShake, token);
  }
  _animator->Set("Shaker", true);
}

/// If the server rejects the action, the player can press the button again, unless the game has continued in the
/// meantime.
Task<> QuarnActionButtonsController::PerformAction(WeakRef<Button> button, Action action) {
  CancellationToken token = _updateCancellation.Token();
  button->SetInteractable(false);
  bool isAccepted = co_await ((*_gameActions).*action)();
  if (!isAccepted && !token.IsCancelled()) {
    button->SetInteractable(true);
  }
}

}  // namespace client
