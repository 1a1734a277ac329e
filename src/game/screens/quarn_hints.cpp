#include "quarn_hints.h"

#include "game/table/in_game_notifications_scheduler.h"
#include "runtime/time_service.h"
#include "turn_reminder.h"

namespace client {

using enum InGameNotificationType;

namespace {

/// True if the hand can beat each attacking card on its own, even if several of them need the same card.
bool CanBeatAllAttacks(const data::QuarnRoomUpdate& update, const std::vector<int>& hand) {
  data::CardSuit trumpSuit = data::AsCard(update.GameData->TrumpCard.value_or(0)).Suit;
  return std::ranges::all_of(update.GameData->Table, [&](const data::TableSlot& slot) {
    return slot.Up || std::ranges::any_of(hand, [&](int card) {
             return data::CanBeat(data::AsCard(card), slot.DownCard(), trumpSuit);
           });
  });
}

}  // namespace

void QuarnHints::OnStart() {
  _presentedRoom->Updated.Add(this, &QuarnHints::HandleGameAdviceNotification);
  HandleGameAdviceNotification();
}

void QuarnHints::HandleGameAdviceNotification() {
  using enum data::QuarnRoomPlayerGameplayState;
  const RoomUpdate<data::QuarnGame>& update = _presentedRoom->RoomUpdateData();
  auto* self =
      update ? static_cast<const data::QuarnPlayer*>(update->GetPlayerRoomDataById(_room->SelfPlayerId())) : nullptr;
  bool isPlaying = self && self->GameData && self->GameData->Cards && update->GameData;
  if (isPlaying && self->GameData->State == Defender) {
    AdviseDefender(*update, *self);
  } else if (self && update->RoomType == data::RoomType::Lobby && IsOut(*update, *self) &&
             CountActivePlayers(*update) > 1) {
    _notifications->ScheduleInGameNotification({GameAdvice, "ui.game_table.bubble.out_advice"},
                                               _timeService->ServerTimestampMs());
  } else {
    _notifications->HideNotifications(GameAdvice);
    if (isPlaying && self->GameData->State == Attacker) {
      AdviseAttacker(*update, *self);
    }
  }
}

void QuarnHints::AdviseDefender(const data::QuarnRoomUpdate& update, const data::QuarnPlayer& self) {
  constexpr double TimerFraction = 0.1;  // of the player's time
  std::int64_t showTime = self.Timer ? CalculateNotificationShowTime(*self.Timer, TimerFraction) : 0;
  bool hasToBeat = self.Timer && !update.GameData->IsBeaten();
  if (!hasToBeat || showTime > _timeService->ServerTimestampMs()) {
    _notifications->HideNotifications(GameAdvice);
  }
  if (hasToBeat) {
    const data::QuarnSettings* settings = _room->GameSettings();
    bool canTransfer = settings && settings->Mode == data::QuarnGameMode::Transferring && CanDefenderTransfer(update);
    _notifications->ScheduleInGameNotification(
        {GameAdvice, CanBeatAllAttacks(update, *self.GameData->Cards) ? "ui.game_table.bubble.advice_beat_off"
                     : canTransfer                                    ? "ui.game_table.bubble.advice_transfer"
                                                                      : "ui.game_table.bubble.advice_take"},
        showTime);
  }
}

void QuarnHints::AdviseAttacker(const data::QuarnRoomUpdate& update, const data::QuarnPlayer& self) {
  constexpr int ThrowInHintDelayMs = 2000;
  constexpr int TurnHintDelayMs = 3000;
  std::int64_t now = _timeService->ServerTimestampMs();
  if (CanThrowIn(update, *self.GameData)) {
    _notifications->ScheduleInGameNotification({GameAdvice, "ui.game_table.bubble.advice_throw_in"},
                                               now + ThrowInHintDelayMs);
  } else if (update.GameData->Table.empty()) {
    _notifications->ScheduleInGameNotification({GameAdvice, "ui.game_table.bubble.your_turn"}, now + TurnHintDelayMs);
  }
}

}  // namespace client
