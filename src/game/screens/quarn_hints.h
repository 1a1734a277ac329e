/*
 * Turns each room update into at most one hint for the local player, chosen from their role, their
 * hand and the table. Timed hints go to the scheduler, and states without a hint hide the old one.
 */
#pragma once

#include "data/quarn_rules.h"
#include "room/room_data_model.h"

namespace client {

class InGameNotificationsScheduler;
class TimeService;

/// Shows hints to the local player when they hesitate during a card game.
class QuarnHints : public Service {
 public:
  void OnStart() override;

 private:
  void HandleGameAdviceNotification();
  // `showTime` is a server timestamp in milliseconds. One that has already passed counts as now in
  // the comparison with the turn reminder.
  void Advise(const data::QuarnPlayer& self, const std::string& key, std::int64_t showTime);
  void AdviseDefender(const data::QuarnRoomUpdate& update, const data::QuarnPlayer& self);
  std::string GetDefenderAdvice(const data::QuarnRoomUpdate& update, const std::vector<int>& hand) const;
  void AdviseAttacker(const data::QuarnRoomUpdate& update, const data::QuarnPlayer& self);

  Inject<InGameNotificationsScheduler> _notifications;
  Inject<PresentedRoomDataModelOf<data::QuarnGame>> _presentedRoom;
  Inject<RoomDataModelOf<data::QuarnGame>> _room;
  Inject<TimeService> _timeService;
};

}  // namespace client
