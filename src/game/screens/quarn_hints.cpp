#include "quarn_hints.h"

#include "game/table/in_game_notifications_scheduler.h"
#include "game/table/turn_warnings.h"
#include "runtime/time_service.h"
#include "turn_reminder.h"

namespace client {

using enum InGameNotificationType;

namespace {

/// Checks each attacking card separately, even if the same card in the hand would have to beat several of them.
bool CanBeatAllAttacks(const data::QuarnRoomUpdate& update, const std::vector<int>& hand) {
  data::CardSuit trumpSuit = update.GameData->TrumpSuit();
  for (const data::TableSlot& slot : update.GameData->Table) {
    auto canBeat = [&](int card) { return data::CanBeat(data::AsCard(card), slot.DownCard(), trumpSuit); };
    bool isBeaten = slot.Up.has_value();
    if (!isBeaten && std::ranges::none_of(hand, canBeat)) {
      return false;
    }
  }
  return true;
}

}  // namespace

void QuarnHints::OnStart() {
  _presentedRoom->Updated.Add(this, &QuarnHints::HandleGameAdviceNotification);
  HandleGameAdviceNotification();
}

/// Chooses the advice for the current state of the game, if any.
void QuarnHints::HandleGameAdviceNotification() {
  using enum data::QuarnRoomPlayerGameplayState;
  const RoomUpdate<data::QuarnGame>& update = _presentedRoom->RoomUpdateData();
  auto* self =
      update ? static_cast<const data::QuarnPlayer*>(update->GetPlayerRoomDataById(_room->SelfPlayerId())) : nullptr;
  if (!self) {
    _notifications->HideNotifications(GameAdvice);
    return;
  }
  bool isPlaying = self->GameData && self->GameData->Cards && update->GameData;
  bool isWatchingOthers = IsOut(*update, *self) && CountActivePlayers(*update) > 1;
  bool isLobbyGame = update->RoomType == data::RoomType::Lobby;
  if (isPlaying && self->GameData->State == Defender) {
    AdviseDefender(*update, *self);
  } else if (isPlaying && self->GameData->State == Attacker) {
    AdviseAttacker(*update, *self);
  } else if (isWatchingOthers && isLobbyGame) {  // a tournament has a "Continue" button instead
    Advise(*self, "ui.game_table.bubble.out_advice", _timeService->ServerTimestampMs());
  } else {
    _notifications->HideNotifications(GameAdvice);
  }
}

/// Schedules advice, unless the player is already reminded of their turn by then. The advice would replace the
/// reminder.
void QuarnHints::Advise(const data::QuarnPlayer& self, const std::string& key, std::int64_t showTime) {
  std::int64_t earliestTime = std::max(showTime, _timeService->ServerTimestampMs());
  bool isReminderShown =
      self.Timer && earliestTime >= CalculateNotificationShowTime(*self.Timer, ReminderTimerFraction);
  if (!isReminderShown) {
    _notifications->ScheduleInGameNotification({GameAdvice, key}, showTime);
  }
}

void QuarnHints::AdviseDefender(const data::QuarnRoomUpdate& update, const data::QuarnPlayer& self) {
  constexpr double TimerFraction = 0.1;  // of the player's time
  bool hasToBeat = self.Timer && !update.GameData->IsBeaten();
  if (!hasToBeat) {
    _notifications->HideNotifications(GameAdvice);
    return;
  }
  std::int64_t showTime = CalculateNotificationShowTime(*self.Timer, TimerFraction);
  bool isDueLater = showTime > _timeService->ServerTimestampMs();
  if (isDueLater) {  // until then, an old hint may be wrong
    _notifications->HideNotifications(GameAdvice);
  }
  Advise(self, GetDefenderAdvice(update, *self.GameData->Cards), showTime);
}

/// Returns the localization key of a hint for the defender.
std::string QuarnHints::GetDefenderAdvice(const data::QuarnRoomUpdate& update, const std::vector<int>& hand) const {
  if (CanBeatAllAttacks(update, hand)) {
    return "ui.game_table.bubble.advice_beat_off";
  }
  const data::QuarnSettings* settings = _room->GameSettings();
  bool isTransferAllowed = settings && settings->Mode == data::QuarnGameMode::Transferring;
  if (isTransferAllowed && CanDefenderTransfer(update)) {
    return "ui.game_table.bubble.advice_transfer";
  }
  return "ui.game_table.bubble.advice_take";
}

void QuarnHints::AdviseAttacker(const data::QuarnRoomUpdate& update, const data::QuarnPlayer& self) {
  constexpr int ThrowInHintDelayMs = 2000;
  constexpr int TurnHintDelayMs = 3000;
  _notifications->HideNotifications(GameAdvice);
  std::int64_t now = _timeService->ServerTimestampMs();
  if (CanThrowIn(update, *self.GameData)) {
    Advise(self, "ui.game_table.bubble.advice_throw_in", now + ThrowInHintDelayMs);
  } else if (update.GameData->Table.empty()) {
    Advise(self, "ui.game_table.bubble.your_turn", now + TurnHintDelayMs);
  }
}

}  // namespace client
