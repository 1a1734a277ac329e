#pragma once

#include "client.h"
#include "engine/core/scope.h"
#include "engine/device/store_services.h"

namespace client {

class GameplayEvents;
class IPlayerStorageService;
class NotificationsServerMethods;

/// Where a push leads.
enum class PushNotificationTarget { None, Chat, Chats, GameTableByInvite, GameTable };

struct PushNotificationProcessResult {
  PushNotificationTarget Target = PushNotificationTarget::None;
  std::optional<std::int64_t> FromPlayerId;
  std::string RoomId;

  bool operator==(const PushNotificationProcessResult&) const = default;
};

/// Lets the server push to this device, and tells where the player wants to go who has opened a push.
class PushNotificationsService : public Service {
 public:
  void OnStart() override;

  /// Of every push that is opened once the game has started.
  Event<PushNotificationProcessResult> PushNotificationReceived;

  /// Tells the server by which token it reaches this device.
  Task<> SendTokenToServer();

  /// What was opened before the game had started. The game has, with this.
  PushNotificationProcessResult ProcessStartupNotification();

 private:
  void OnMessage(const device::StoreMessages::Message& message);
  Task<> RegisterDevice(std::string token);
  Task<> EnsureRegistration(std::string token);

  Inject<GameplayEvents> _events;
  InjectIfAny<device::StoreMessages> _messages;
  Inject<IPlayerStorageService> _playerStorage;
  Inject<NotificationsServerMethods> _server;
  PushNotificationProcessResult _pending;
  bool _gameHasStarted = false;
};

}  // namespace client
