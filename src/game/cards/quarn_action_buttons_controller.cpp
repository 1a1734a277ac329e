/*
 * Offers the local player the take, pass or done move and sends the clicked one through
 * _gameActions. UpdateState runs at the start and on each room update: it cancels what belonged to
 * the previous update, has FindButton choose from the player's role and the attack cards, then
 * shows that button and starts the wait for its shaking. The tokens of _updateCancellation tell
 * both coroutines whether their update is still the current one.
 */
#include "quarn_action_buttons_controller.h"

#include "data/quarn_rules.h"
#include "engine/json/enumerator.h"
#include "game/table/turn_warnings.h"
#include "room/quarn_game_actions.h"
#include "runtime/time_service.h"

namespace client {

void QuarnActionButtonsController::OnCreate() {
  Hide();
  auto bindAction = [this](Button& button, Action action) {
    button.Clicked.Add(this, [this, &button, action] { Start(PerformAction(button, action)); });
  };
  bindAction(*_takeButton, &QuarnBaseGameActions::TakeCards);
  bindAction(*_passButton, &QuarnBaseGameActions::Pass);
  bindAction(*_doneButton, &QuarnBaseGameActions::Pass);  // the same move, with another label
}

void QuarnActionButtonsController::OnStart() {
  // Sets the buttons from the data already present, without waiting for the next Updated event.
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
  // Tested before the done button, so an attacker gets pass while someone is taking, even if all
  // attacks are beaten.
  if (player->State == data::QuarnRoomPlayerGameplayState::Attacker && HasTaker(*update)) {
    return &*_passButton;
  }
  if (player->State == data::QuarnRoomPlayerGameplayState::Attacker && areAttacksBeaten) {
    return &*_doneButton;
  }
  return nullptr;
}

void QuarnActionButtonsController::UpdateState() {
  // Must precede Token() below, so that the old wait is cancelled and the new one is not.
  _updateCancellation.CancelPending();
  if (const Button* button = FindButton()) {
    Show(*button);
    Start(ShakeWhenTimeRunsOut(_updateCancellation.Token()));
  } else {
    Hide();
  }
}

void QuarnActionButtonsController::Show(const Button& shownButton) {
  _animator->Set("IsShow", true);
  for (Button* button : {&*_takeButton, &*_passButton, &*_doneButton}) {
    // Undoes the disabling by Hide or by a click on an earlier update.
    button->SetInteractable(true);
    button->SetActive(button == &shownButton);
  }
}

/// Lets the current button fade out.
void QuarnActionButtonsController::Hide() {
  _animator->Set("IsShow", false);
  _animator->Set("Shaker", false);
  for (Button* button : {&*_takeButton, &*_passButton, &*_doneButton}) {
    button->SetInteractable(false);
  }
}

Task<> QuarnActionButtonsController::ShakeWhenTimeRunsOut(CancellationToken token) {
  const data::RoomUpdatePlayerData* player =
      _presentedRoom->RoomUpdateData()->GetPlayerRoomDataById(_room->SelfPlayerId());
  if (!player || !player->Timer) {
    _animator->Set("Shaker", false);
    co_return;
  }
  // In seconds, whereas the server time is in milliseconds. For example, with a start of 100, a
  // duration of 20 and a fraction of 0.5, shaking is due at 110; at 104000 ms the wait is 6
  // seconds.
  double shakeTime = static_cast<double>(player->Timer->StartTime) +
                     static_cast<double>(player->Timer->Duration()) * TimerFractionForShakingButton;
  double secondsUntilShake = shakeTime - static_cast<double>(_timeService->ServerTimestampMs()) / 1000;
  if (secondsUntilShake > 0) {  // otherwise, the button may already be shaking, and continues
    _animator->Set("Shaker", false);
    co_await Delay(secondsUntilShake, token);
  }
  _animator->Set("Shaker", true);
}

/// Disables the button until the next update shows it again, or until the server rejects the action.
Task<> QuarnActionButtonsController::PerformAction(Button& button, Action action) {
  // Taken before the request, so that it belongs to the update in which the player clicked. If a
  // newer update arrives before a rejection, UpdateState has already set the buttons, and enabling
  // this one could revive a hidden button.
  CancellationToken token = _updateCancellation.Token();
  button.SetInteractable(false);
  bool isAccepted = co_await ((*_gameActions).*action)();
  if (!isAccepted && !token.IsCancelled()) {
    button.SetInteractable(true);
  }
}

}  // namespace client
