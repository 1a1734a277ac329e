#include "quarn_action_buttons_controller.h"

#include "data/quarn_rules.h"
#include "engine/json/enumerator.h"
#include "game/table/turn_warnings.h"
#include "room/quarn_game_actions.h"
#include "runtime/time_service.h"

namespace client {

void QuarnActionButtonsController::OnCreate() {
  Show(nullptr);
  auto bindAction = [this](const Child<Button>& button, Task<bool> (QuarnBaseGameActions::*action)()) {
    button->Clicked.Add(this, [=, this] { Start(PerformAction(&*button, action)); });
  };
  bindAction(_takeButton, &QuarnBaseGameActions::TakeCards);
  bindAction(_passButton, &QuarnBaseGameActions::Pass);
  bindAction(_doneButton, &QuarnBaseGameActions::Pass);
}

void QuarnActionButtonsController::OnStart() {
  UpdateState();
  _presentedRoom->Updated.Add(this, &QuarnActionButtonsController::UpdateState);
}

const Child<Button>* QuarnActionButtonsController::FindButton() const {
  const RoomUpdate<data::QuarnGame>& update = _presentedRoom->RoomUpdateData();
  if (!update || !update->IsInGame() || !update->GameData) {
    return nullptr;
  }
  const data::QuarnRoomPlayerGameData* player = update->GetPlayerGameDataById(_room->SelfPlayerId().value_or(0));
  if (!player || !update->GameData->HasAnyAttackCard()) {
    return nullptr;
  }
  LogInfo("Self player role: {0}", json::NameOf(player->State));
  bool isBeaten = update->GameData->IsBeaten();
  if (player->State == data::QuarnRoomPlayerGameplayState::Defender) {
    return isBeaten ? nullptr : &_takeButton;
  }
  if (player->State == data::QuarnRoomPlayerGameplayState::Attacker) {
    return HasTaker(*update) ? &_passButton : isBeaten ? &_doneButton : nullptr;
  }
  return nullptr;
}

void QuarnActionButtonsController::UpdateState() {
  _updateCancellation.Cancel();
  _updateCancellation = {};
  const Child<Button>* button = FindButton();
  Show(button);
  if (button) {
    Start(ShakeWhenTimeRunsOut(_updateCancellation));
  }
}

void QuarnActionButtonsController::Show(const Child<Button>* shownButton) {
  _animator->Set("IsShow", shownButton != nullptr);
  if (!shownButton) {
    _animator->Set("Shaker", false);
  }
  for (const Child<Button>* button : {&_takeButton, &_passButton, &_doneButton}) {
    (*button)->SetInteractable(shownButton != nullptr);
    if (shownButton) {  // otherwise keep the last one while it fades out
      (*button)->SetActive(button == shownButton);
    }
  }
}

Task<> QuarnActionButtonsController::ShakeWhenTimeRunsOut(CancellationToken token) {
  const data::RoomUpdatePlayerData* player =
      _presentedRoom->RoomUpdateData()->GetPlayerRoomDataById(_room->SelfPlayerId());
  double secondsUntilShake = std::numeric_limits<double>::infinity();
  if (player && player->Timer) {
    double shakeTime = static_cast<double>(player->Timer->StartTime) +
                       static_cast<double>(player->Timer->Duration()) * TimerFractionForShakingButton;
    secondsUntilShake = shakeTime - static_cast<double>(_timeService->ServerTimestampMs()) / 1000;
  }
  _animator->Set("Shaker", secondsUntilShake <= 0);
  if (secondsUntilShake > 0 && std::isfinite(secondsUntilShake)) {
    co_await Delay(secondsUntilShake, token);
    _animator->Set("Shaker", true);
  }
}

/// If the server rejects the action, the player can try again, unless a new update has been presented by then.
Task<> QuarnActionButtonsController::PerformAction(WeakRef<Button> button,
                                                   Task<bool> (QuarnBaseGameActions::*action)()) {
  CancellationToken token = _updateCancellation;
  button->SetInteractable(false);
  bool isAccepted = co_await ((*_gameActions).*action)();
  if (!isAccepted && !token.IsCancelled()) {
    button->SetInteractable(true);
  }
}

}  // namespace client
