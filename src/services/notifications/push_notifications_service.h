#pragma once

#include "client.h"
#include "engine/core/scope.h"
#include "engine/device/store_services.h"

namespace client {

class GameplayEvents;
class IPlayerStorageService;
class NotificationsServerMethods;

/// The screen that opens when the player taps a push notification.
enum class PushNotificationTarget { None, Chat, Chats, GameTableByInvite, GameTable };

struct PushNotificationProcessResult {
  PushNotificationTarget Target = PushNotificationTarget::None;
  std::optional<std::int64_t> FromPlayerId;
  std::string RoomId;

  bool operator==(const PushNotificationProcessResult&) const = default;
};

/// Registers this device for push notifications, and reports which screen to open when the player taps one.
class PushNotificationsService : public Service {
 public:
  void OnStart() override;

  /// Raised when the player opens a push notification after startup.
  Event<PushNotificationProcessResult> PushNotificationReceived;

  Task<> SendTokenToServer();

  /// Returns the push notification that the player opened before or during startup, if any. Notifications that are
  /// opened later raise PushNotificationReceived instead.
  PushNotificationProcessResult ProcessStartupNotification();

 private:
  void OnMessage(const device::PushMessaging::Message& message);
  Task<> RegisterDevice(std::string token);
  Task<> UpdateRegistration(std::string token);

  Inject<GameplayEvents> _events;
  InjectOptional<device::PushMessaging> _messaging;
  Inject<IPlayerStorageService> _playerStorage;
  Inject<NotificationsServerMethods> _server;
  PushNotificationProcessResult _pendingNotification;
  bool _gameHasStarted = false;  // true once the startup is complete
};

}  // namespace client
