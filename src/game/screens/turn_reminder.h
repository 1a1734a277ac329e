#pragma once

#include "client.h"
#include "engine/core/scope.h"

namespace data {
struct RoomUpdateData;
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

/// Returns the server time, in milliseconds, at which `fraction` of the timer has elapsed.
std::int64_t CalculateNotificationShowTime(const data::TimerDataResponse& timer, double fraction);

/// Reminds the player that it is their turn. When part of their time has elapsed, shows a hint and closes any open
/// dialogs.
class TurnReminder : public Service {
 public:
  void OnStart() override;

 private:
  void Refresh();
  void ScheduleReminder(const data::RoomUpdateData& update, const data::RoomUpdatePlayerData& self,
                        std::int64_t showTime);
  Task<> CloseDialogsAfterDelay(double delaySeconds, CancellationToken token);

  Inject<InGameNotificationsScheduler> _notifications;
  Inject<PresentedRoomDataModel> _presentedRoom;
  Inject<RoomDataModel> _room;
  Inject<ScreensController> _screens;
  Inject<TimeService> _timeService;
  Inject<IUIController> _uiController;
  CancellationSource _turnCancellation;  // cancelled when the next update is presented
};

}  // namespace client
