/*
 * Runs the buttons for buying and opening the view of the discard pile. Room updates, profile
 * updates and the passing of the deadline all lead to ApplyState, which derives the whole
 * appearance from the current data and then waits for the next deadline. Purchase and Open check
 * the time limit again when tapped, and both end in ShowPopup. While _popup is set, ApplyState
 * keeps the buttons off-screen.
 */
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

bool CanViewDiscardPile(const data::RoomUpdateDataOf<data::QuarnGame>& update, const data::RoomUpdatePlayerData& player,
                        std::int64_t serverSeconds) {
  // A running timer is what marks the player's turn.
  bool isOwnTurn = player.Timer.has_value();
  std::optional<std::int64_t> deadline =
      update.GameData ? update.GameData->ReleaseVisibilityDeadlineTimestamp : std::nullopt;
  // The deadline itself is already too late: with a deadline of 100, second 99 is allowed and 100
  // is not. During the player's own turn, a missing deadline means no access.
  bool isBeforeDeadline = deadline && serverSeconds < *deadline;
  return !update.IsGameOver() && (!isOwnTurn || isBeforeDeadline);
}

void ReleaseVisibilityController::OnCreate() {
  _purchaseButton->Clicked.Add(this, &ReleaseVisibilityController::Purchase);
  _openButton->Clicked.Add(this, &ReleaseVisibilityController::Open);
}

void ReleaseVisibilityController::OnStart() {
  GetStage().LayOut();  // the distance to slide depends on the width
  // Sets the initial state before subscribing, so that the buttons don't slide when the table
  // appears.
  ApplyState(/*isAnimated=*/false);
  _presentedRoom->Updated.Add(this, &ReleaseVisibilityController::UpdateState);
  _profile->ProfileUpdated.Add(this, &ReleaseVisibilityController::UpdateState);
}

void ReleaseVisibilityController::OnDestroy() {
  if (_popup) {
    _popup->Close();
  }
}

/// Updates the buttons when the deadline passes, because the server may not send an update then.
Task<> ReleaseVisibilityController::UpdateAtDeadline(CancellationToken token) {
  // Dereferences the update and GameData unchecked, so it may be started only after ApplyState has
  // found both.
  std::optional<std::int64_t> deadline = GetPresentedUpdate()->GameData->ReleaseVisibilityDeadlineTimestamp;
  // The deadline is in seconds and the clock in milliseconds: a deadline of 100 at 97500 ms gives
  // 100 - 97.5 = 2.5 seconds. Without a deadline, the result is negative and nothing is awaited.
  double seconds =
      static_cast<double>(deadline.value_or(0)) - static_cast<double>(_timeService->ServerTimestampMs()) / 1000;
  if (seconds > 0) {
    co_await Delay(seconds, token);
    UpdateState();
  }
}

bool ReleaseVisibilityController::IsWithinTimeLimit() const {
  const Update* update = GetPresentedUpdate();
  const data::RoomUpdatePlayerData* player =
      update ? update->GetPlayerRoomDataById(_profile->PlayerProfile().Id) : nullptr;
  return player && update->GameData && CanViewDiscardPile(*update, *player, _timeService->ServerTimestampSeconds());
}

// Call this only after IsWithinTimeLimit has returned true or GameData has been checked otherwise.
// Without a price, nothing is affordable.
bool ReleaseVisibilityController::IsAffordable() const {
  const data::QuarnRoomGameData& data = *GetPresentedUpdate()->GameData;
  return data.ReleaseVisibilityPrice && _profile->PlayerProfile().Wallet.Tickets >= *data.ReleaseVisibilityPrice;
}

void ReleaseVisibilityController::ApplyState(bool isAnimated) {
  // Drops the wait of the previous call, so that at most one deadline is pending, even if this
  // call returns early.
  _deadlineCancellation.CancelPending();
  const Update* update = GetPresentedUpdate();
  bool isOffered = update && update->GameData && update->GameData->ReleaseVisibilityPrice;
  if (!isOffered || _popup) {
    SetShown(false, isAnimated);
    return;
  }
  bool isPurchased = update->GameData->ReleaseVisibility;
  if (!isPurchased) {
    constexpr std::size_t MaxLength = 4;
    _cost->SetText(
        ToShortCurrencyString(*update->GameData->ReleaseVisibilityPrice, MaxLength, data::Currency::Tickets));
  }
  _state->ApplyItems(isPurchased ? "Purchased" : "PurchaseAvailable");
  // A player who has already paid needs no more tickets, but the time limit still applies.
  bool isAvailable = IsWithinTimeLimit() && (isPurchased || IsAffordable());
  _availability->ApplyItems(isAvailable ? "Available" : "Unavailable");
  SetShown(true, isAnimated);
  Start(UpdateAtDeadline(_deadlineCancellation.Token()));
}

void ReleaseVisibilityController::SetShown(bool isShown, bool isAnimated) {
  constexpr float SlideSeconds = 0.5f;
  if (!isShown) {
    _hint->Hide();
  }
  // An unchanged target leaves a running slide alone, so frequent updates don't restart it.
  if (isShown != _isShown) {
    _isShown = isShown;
    // Moving the buttons by their own width hides them, which is why OnStart lays out the stage
    // first.
    float offset = isShown ? 0 : _buttons->Size(Width);
    _slideMotion.Kill();
    _slideMotion = Play(Move(*_buttons, {offset, 0}, SlideSeconds));
  }
  if (!isAnimated) {
    // Also finishes a slide that an earlier, animated call has started.
    _slideMotion.Complete();
  }
}

/// Explains what the player would pay for. Called only when the player taps the purchase button for the first time.
Task<> ReleaseVisibilityController::ShowPurchaseHint() {
  constexpr double HintSeconds = 8;  // enough to read it twice
  // Saved before the delay, so that the next tap buys even while the hint is still visible.
  _playerStorage->Set(&data::QuarnPlayerSave::KnowsReleaseVisibility, true);
  _hint->SetValue("ui.discard.hint.purchase");
  _hint->Show();
  co_await Delay(HintSeconds);
  _hint->Hide();
}

Task<> ReleaseVisibilityController::Purchase() {
  constexpr double DoubleClickSeconds = 0.5;
  // Blocks further taps while the purchase is running. Errors are caught below, so that the last
  // line always enables the button again.
  _purchaseButton->SetInteractable(false);
  _hint->Hide();
  try {
    if (IsWithinTimeLimit()) {
      if (!IsAffordable()) {
        _uiController->EnqueueResultPopup({.Key = "cant_afford_release_visibility"});
      } else if (!_playerStorage->Value().KnowsReleaseVisibility) {
        Start(ShowPurchaseHint());
        co_await Delay(DoubleClickSeconds);  // otherwise, a double click would buy before the player can read the hint
      } else if (co_await _gameActions->PurchaseReleaseCardsVisibility()) {
        // Started without waiting, unlike in Open, so the purchase button is enabled again while
        // the popup is open.
        Start(ShowPopup());
      }
    }
  } catch (const std::exception& error) {
    LogError("Error during purchase release cards visibility: {0}", error.what());
  }
  _purchaseButton->SetInteractable(true);
}

Task<> ReleaseVisibilityController::Open() {
  _openButton->SetInteractable(false);
  if (IsWithinTimeLimit()) {
    co_await ShowPopup();
  }
  _openButton->SetInteractable(true);
}

Task<> ReleaseVisibilityController::ShowPopup() {
  _popup = _uiController->EnqueuePopup<ReleaseCardsPopup>({.queue = PopupsQueueType::InGameDialogs});
  // _popup is set now, so this hides the buttons. The same call at the end brings them back once
  // _popup is cleared.
  ApplyState(/*isAnimated=*/false);
  if (_popup) {
    co_await _popup->Completion();
  }
  _popup = {};
  ApplyState(/*isAnimated=*/false);
}

}  // namespace client
