#include "release_visibility_controller.h"

#include "engine/scene/stage.h"
#include "release_cards_popup.h"
#include "room/quarn_game_actions.h"
#include "runtime/time_service.h"
#include "services/player/player_profile_service.h"
#include "services/saves/player_storage_service.h"
#include "util/operation_result.h"
#include "util/text_helper.h"

namespace client {

bool IsReleaseVisibleByTimer(const data::RoomUpdateDataOf<data::QuarnGame>& update,
                             const data::RoomUpdatePlayerData& player, std::int64_t serverSeconds) {
  std::optional<std::int64_t> deadline =
      update.GameData ? update.GameData->ReleaseVisibilityDeadlineTimestamp : std::nullopt;
  return !update.IsGameOver() && (!player.Timer || (deadline && serverSeconds < *deadline));
}

void ReleaseVisibilityController::OnCreate() {
  _purchase->Clicked.Add(this, &ReleaseVisibilityController::Purchase);
  _open->Clicked.Add(this, &ReleaseVisibilityController::Open);
}

void ReleaseVisibilityController::OnStart() {
  GetStage().LayOut();  // it slides as far as it is wide
  UpdateStateWithMotion(false);
  _presentedRoom->Updated.Add(this, &ReleaseVisibilityController::UpdateState);
  _profile->ProfileUpdated.Add(this, &ReleaseVisibilityController::UpdateState);
}

void ReleaseVisibilityController::OnDestroy() {
  if (_popup) {
    _popup->Close();
  }
}

/// Time alone can make it unavailable.
Task<> ReleaseVisibilityController::UpdateAtDeadline(CancellationToken token) {
  std::optional<std::int64_t> deadline = Presented()->GameData->ReleaseVisibilityDeadlineTimestamp;
  double seconds =
      static_cast<double>(deadline.value_or(0)) - static_cast<double>(_timeService->ServerTimestampMs()) / 1000;
  if (seconds > 0) {
    co_await Delay(seconds, token);
    UpdateState();
  }
}

bool ReleaseVisibilityController::IsAvailableByTimer() const {
  const Update* update = Presented();
  const data::RoomUpdatePlayerData* player =
      update ? update->GetPlayerRoomDataById(_profile->PlayerProfile().Id) : nullptr;
  return player && update->GameData &&
         IsReleaseVisibleByTimer(*update, *player, _timeService->ServerTimestampSeconds());
}

bool ReleaseVisibilityController::IsAffordableOrPurchased() const {
  const data::QuarnRoomGameData& data = *Presented()->GameData;
  return data.ReleaseVisibility ||
         (data.ReleaseVisibilityPrice && _profile->PlayerProfile().Wallet.Tickets >= *data.ReleaseVisibilityPrice);
}

void ReleaseVisibilityController::UpdateStateWithMotion(bool isAnimated) {
  const Update* update = Presented();
  if (!update || !update->GameData || !update->GameData->ReleaseVisibilityPrice || _popup) {
    Slide(false, isAnimated);
    return;
  }
  bool isPurchased = update->GameData->ReleaseVisibility;
  if (!isPurchased) {
    _cost->SetText(ToShortCurrencyString(*update->GameData->ReleaseVisibilityPrice, 4, data::Currency::Tickets));
  }
  _state->ApplyItems(isPurchased ? "Purchased" : "PurchaseAvailable");
  _availability->ApplyItems(IsAvailableByTimer() && IsAffordableOrPurchased() ? "Available" : "Unavailable");
  Slide(true, isAnimated);
  _shown.Cancel();
  _shown = {};
  Start(UpdateAtDeadline(_shown));
}

void ReleaseVisibilityController::Slide(bool isShown, bool isAnimated) {
  constexpr float Seconds = 0.5f;
  if (!isShown) {
    _hint->Hide();
  }
  if (std::exchange(_isShown, isShown) != isShown) {
    _appearance.Kill();
    _appearance = Play(Move(*_buttons, {isShown ? 0 : _buttons->Size(Width), 0}, Seconds));
  }
  if (!isAnimated) {
    _appearance.Complete();
  }
}

/// Says what the tickets are for, once, before the first are paid.
Task<> ReleaseVisibilityController::Explain() {
  constexpr double Seconds = 8;  // enough to read it twice
  _playerStorage->Set(&data::QuarnPlayerSave::KnowsReleaseVisibility, true);
  _hint->SetValue("ui.discard.hint.purchase");
  _hint->Show();
  co_await Delay(Seconds);
  _hint->Hide();
}

/// What is bought is shown at once.
Task<> ReleaseVisibilityController::Purchase() {
  _purchase->SetInteractable(false);
  _hint->Hide();
  try {
    if (!IsAvailableByTimer()) {
    } else if (!IsAffordableOrPurchased()) {
      _uiController->EnqueueResultPopup({.Key = "cant_afford_release_visibility"});
    } else if (!_playerStorage->Value().KnowsReleaseVisibility) {
      Start(Explain());
    } else if (co_await _gameActions->PurchaseReleaseCardsVisibility()) {
      Start(ShowPopup());
    }
  } catch (const std::exception& error) {
    LogError("Error during purchase release cards visibility: {0}", error.what());
  }
  _purchase->SetInteractable(true);
}

Task<> ReleaseVisibilityController::Open() {
  _open->SetInteractable(false);
  if (IsAvailableByTimer()) {
    co_await ShowPopup();
  }
  _open->SetInteractable(true);
}

Task<> ReleaseVisibilityController::ShowPopup() {
  _popup = _uiController->EnqueuePopup<ReleaseCardsPopup>({.queue = PopupsQueueType::InGameDialogs});
  UpdateStateWithMotion(false);
  if (_popup) {
    co_await _popup->Completion();
  }
  _popup = {};
  UpdateStateWithMotion(false);
}

}  // namespace client
