#include "quarn_action_buttons_controller.h"

#include "data/quarn_rules.h"
#include "engine/json/enumerator.h"
#include "game/table/turn_warnings.h"
#include "room/quarn_game_actions.h"
#include "runtime/time_service.h"

namespace client {

void QuarnActionButtonsController::OnCreate() {
  Show(nullptr);
  auto act = [this](const Child<Button>& button, Task<bool> (QuarnBaseGameActions::*action)()) {
    button->Clicked.Add(this, [=, this] { Start(Act(&*button, action)); });
  };
  act(_takeButton, &QuarnBaseGameActions::TakeCards);
  act(_passButton, &QuarnBaseGameActions::Pass);
  act(_doneButton, &QuarnBaseGameActions::Pass);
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
  _shown.Cancel();
  _shown = {};
  const Child<Button>* button = FindButton();
  Show(button);
  if (button) {
    Start(ShakeWhenTimeRunsOut(_shown));
  }
}

void QuarnActionButtonsController::Show(const Child<Button>* shown) {
  _animator->Set("IsShow", shown != nullptr);
  if (!shown) {
    _animator->Set("Shaker", false);
  }
  for (const Child<Button>* button : {&_takeButton, &_passButton, &_doneButton}) {
    (*button)->SetInteractable(shown != nullptr);
    if (shown) {  // or else it stays while it fades
      (*button)->SetActive(button == shown);
    }
  }
}

Task<> QuarnActionButtonsController::ShakeWhenTimeRunsOut(CancellationToken token) {
  const data::RoomUpdatePlayerData* player =
      _presentedRoom->RoomUpdateData()->GetPlayerRoomDataById(_room->SelfPlayerId());
  double seconds = std::numeric_limits<double>::infinity();
  if (player && player->Timer) {
    double time = static_cast<double>(player->Timer->StartTime) +
                  static_cast<double>(player->Timer->Duration()) * TimerFractionForShakingButton;
    seconds = time - static_cast<double>(_timeService->ServerTimestampMs()) / 1000;
  }
  _animator->Set("Shaker", seconds <= 0);
  if (seconds > 0 && std::isfinite(seconds)) {
    co_await Delay(seconds, token);
    _animator->Set("Shaker", true);
  }
}

/// If the server refuses, the player may try again, unless something else is due by now.
Task<> QuarnActionButtonsController::Act(Ref<Button> button, Task<bool> (QuarnBaseGameActions::*action)()) {
  CancellationToken shown = _shown;
  button->SetInteractable(false);
  bool isAccepted = co_await ((*_gameActions).*action)();
  if (!isAccepted && !shown.IsCancelled()) {
    button->SetInteractable(true);
  }
}

}  // namespace client
