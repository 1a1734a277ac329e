#pragma once

#include "client.h"
#include "engine/core/scope.h"

namespace data {
struct RoomUpdatePlayerData;
struct TimerDataResponse;
}  // namespace data

namespace client {

class IUIController;
class InGameNotificationsScheduler;
class PresentedRoomDataModel;
class RoomDataModel;
class ScreensController;
class TimeService;

/// When so much of a player's time is over, in milliseconds of the server.
std::int64_t CalculateNotificationShowTime(const data::TimerDataResponse& timer, double fraction);

/// Sees to it that the player does not miss his turn. When so much of his time is over it tells him so, and closes what
/// he has opened over the table.
class TurnReminder : public Service {
 public:
  void OnStart() override;

 private:
  void Refresh();
  Task<> CloseDialogs(double delaySeconds, CancellationToken token);

  Inject<InGameNotificationsScheduler> _notifications;
  Inject<PresentedRoomDataModel> _presentedRoom;
  Inject<RoomDataModel> _room;
  Inject<ScreensController> _screens;
  Inject<TimeService> _timeService;
  Inject<IUIController> _uiController;
  CancellationSource _turn;  // until the table shows something new
};

}  // namespace client
