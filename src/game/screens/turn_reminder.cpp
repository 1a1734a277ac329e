/*
 * Turns each presented room update into a low-time reminder for the local player. Refresh runs
 * once at start and again on every update: it drops the pending delay, works out when the reminder
 * is due, then hands the hint to the notification scheduler and starts a delay of its own that
 * closes dialogs. Both use the same moment in server time.
 */
#include "turn_reminder.h"

#include <cmath>

#include "game/cards/release_cards_popup.h"
#include "game/table/in_game_notifications_scheduler.h"
#include "game/table/turn_warnings.h"
#include "room/room_data_model.h"
#include "runtime/time_service.h"
#include "ui/framework/screens_controller.h"

namespace client {

std::int64_t CalculateNotificationShowTime(const data::TimerDataResponse& timer, double fraction) {
  // Start and duration are multiplied by 1000 to get milliseconds, and the product is rounded only
  // after the fraction is applied. With a start of 100, a duration of 30 and a fraction of 0.5,
  // the result is 100000 + 15000 = 115000.
  return timer.StartTime * 1000 + std::llrint(static_cast<double>(timer.Duration() * 1000) * fraction);
}

void TurnReminder::OnStart() {
  _presentedRoom->Updated.Add(this, &TurnReminder::Refresh);
  Refresh();
}

void TurnReminder::Refresh() {
  using enum InGameNotificationType;
  _turnCancellation.Cancel();
  // A cancelled source can't serve the next delay, so each refresh gets a new one. Without the
  // cancellation, a delay from an earlier turn could close dialogs in a later one.
  _turnCancellation = CancellationSource();
  const data::RoomUpdateData* update = _presentedRoom->GeneralRoomUpdateData();
  const data::RoomUpdatePlayerData* self = update ? update->GetPlayerRoomDataById(_room->SelfPlayerId()) : nullptr;
  bool isChecking = update && update->IsCheckingPlayers();
  if (!self || !self->Timer || (isChecking && self->IsReady())) {
    _notifications->HideNotifications(TimerIsLow);
    return;
  }
  std::int64_t showTime = CalculateNotificationShowTime(*self->Timer, ReminderTimerFraction);
  std::int64_t millisecondsUntilReminder = showTime - _timeService->ServerTimestampMs();
  if (millisecondsUntilReminder > 0) {  // otherwise, a visible reminder stays, so that it doesn't blink
    _notifications->HideNotifications(TimerIsLow);
    Start(CloseDialogsAfterDelay(static_cast<double>(millisecondsUntilReminder) / 1000, _turnCancellation));
  }
  // Also runs when the moment has already passed: the hint is then due on the scheduler's next
  // tick, and if the same hint is already visible, it stays as it is.
  ScheduleReminder(*update, *self, showTime);
}

void TurnReminder::ScheduleReminder(const data::RoomUpdateData& update, const data::RoomUpdatePlayerData& self,
                                    std::int64_t showTime) {
  using enum InGameNotificationType;
  bool isChecking = update.IsCheckingPlayers();
  if (isChecking && self.Status().State == data::LobbyRoomPlayerState::Confirmation) {
    _notifications->ScheduleInGameNotification({TimerIsLow, "ui.game_table.bubble.stakes_timeout"}, showTime);
  } else if (isChecking || update.IsInGame()) {  // the player has to respond to a higher bet, or to play
    _notifications->ScheduleInGameNotification({TimerIsLow, "ui.game_table.bubble.turn_timeout"}, showTime);
  }
}

Task<> TurnReminder::CloseDialogsAfterDelay(double delaySeconds, CancellationToken token) {
  co_await Delay(delaySeconds, token);
  _screens->CloseDialogs(/*shouldBlockTaps=*/true);
  if (auto* popup = _uiController->GetActiveOrEnqueuedPopup<ReleaseCardsPopup>(PopupsQueueType::InGameDialogs)) {
    popup->CloseAndBlockTaps();
  }
}

}  // namespace client
