/*
 * Turns opened push messages into the screen to show, and keeps the server's record of this
 * device's push token up to date. OnMessage parses an opened message through the route table, then
 * either raises the result or, until ProcessStartupNotification has run, holds it in
 * _pendingNotification. Sign-in runs SendTokenToServer, which registers the device if the saved
 * DeviceId is 0 and otherwise checks the saved id against the server's list.
 */
#include "push_notifications_service.h"

#include <algorithm>
#include <charconv>

#include "data/configs.h"
#include "net/rest/methods/notifications_server_methods.h"
#include "runtime/gameplay_events.h"
#include "runtime/iplayer_storage_service.h"

namespace client {

namespace {

struct Route {
  const char* type;
  PushNotificationTarget target;
  // The flags choose which result fields ParseNotification fills. A flag left out of a row is
  // false, as both are for FriendInvite.
  bool hasPlayer = false;
  bool hasRoom = false;
};

constexpr Route Routes[] = {
    {"NewMessage", PushNotificationTarget::Chat, true},
    {"NewReactionMessage", PushNotificationTarget::Chat, true},
    {"NewGift", PushNotificationTarget::Chat, true},
    {"FriendInviteAccepted", PushNotificationTarget::Chat, true},
    {"FriendInvite", PushNotificationTarget::Chats},
    {"RoomInvite", PushNotificationTarget::GameTableByInvite, true, true},
    {"RoomReady", PushNotificationTarget::GameTable, false, true},
    {"SecondRoomReady", PushNotificationTarget::GameTable, false, true},
};

using Texts = std::map<std::string, std::string>;

/// Returns the id of the player who triggered the notification, for example by sending a message. Returns 0 if there is
/// none.
std::int64_t ReadPlayerId(const Texts& content) {
  std::int64_t id = 0;
  if (auto player = content.find("FromPlayerId"); player != content.end()) {
    const char* end = player->second.data() + player->second.size();
    auto [rest, error] = std::from_chars(player->second.data(), end, id);
    // from_chars stops at the first character that can't belong to the number: "12x" yields 12
    // with rest at the x, so the comparison with end rejects it.
    if (error != std::errc() || rest != end) {
      throw std::runtime_error("FromPlayerId is not a number");
    }
  }
  return id;
}

/// Determines which screen to open for a push notification. Throws std::runtime_error if the message is malformed.
PushNotificationProcessResult ParseNotification(const Texts& message) {
  auto data = message.find("notificationData");
  if (data == message.end()) {
    LogInfo("notificationData not found");
    return {};
  }
  // The value is itself JSON text, so it is parsed into a map of its own.
  auto content = json::FromText<Texts>(data->second, json::Plain);
  if (!content) {
    throw std::runtime_error(content.error);
  }
  auto type = content->find("NotificationTypeId");
  if (type == content->end()) {
    LogInfo("NotificationTypeId not found");
    return {};
  }
  LogInfo("NotificationTypeId: {0}", type->second);

  std::int64_t playerId = ReadPlayerId(*content);
  // type->second is a std::string, so this compares text, not the addresses of the literals.
  auto route = std::ranges::find(Routes, type->second, &Route::type);
  if (route == std::end(Routes)) {
    LogWarning("Unhandled notification type: {0}", type->second);
    return {};
  }
  PushNotificationProcessResult result{.Target = route->target};
  if (route->hasPlayer) {
    // If the message has no FromPlayerId, this stores 0, not nullopt.
    result.FromPlayerId = playerId;
  }
  if (route->hasRoom) {
    // operator[] gives an empty RoomId if the key is missing, where at() would throw.
    result.RoomId = (*content)["RoomId"];
  }
  return result;
}

}  // namespace

void PushNotificationsService::OnStart() {
  if (_messaging) {
    _messaging->Received.Add(this, &PushNotificationsService::OnMessage);
    Start(_messaging->RequestPermission());
    _events->SignedIn.Add(this, &PushNotificationsService::SendTokenToServer);
  } else {
    LogWarning("PushNotificationService: Firebase is not available on this device");
  }
}

// Ignores messages that have arrived but weren't opened. An unknown type still passes on a result
// with Target None, so receivers must expect it.
void PushNotificationsService::OnMessage(const device::PushMessaging::Message& message) {
  LogInfo("Firebase push notification received");
  if (!message.isOpened) {
    return;
  }
  LogInfo("Notification opened by user");
  try {
    PushNotificationProcessResult notification = ParseNotification(message.data);
    if (_gameHasStarted) {
      PushNotificationReceived.Raise(notification);
    } else {
      // Another tap before startup completes replaces this one.
      _pendingNotification = notification;
    }
  } catch (const std::exception& exception) {
    LogError("Failed to handle push notification: {0}", exception.what());
  }
}

// Setting the flag makes later taps raise the event. The exchange empties the pending result, so a
// second call returns Target None.
PushNotificationProcessResult PushNotificationsService::ProcessStartupNotification() {
  _gameHasStarted = true;
  return std::exchange(_pendingNotification, {});
}

Task<> PushNotificationsService::SendTokenToServer() {
  if (!_messaging) {
    co_return;
  }
  std::string token;
  try {
    token = co_await _messaging->GetToken();
  } catch (const std::exception& exception) {
    LogWarning(
        "PushNotificationService: Failed to get Firebase token: {0}. This is non-critical and won't block app "
        "initialization.",
        exception.what());
    co_return;
  }
  bool isRegistered = _playerStorage->PlayerSave().DeviceId != 0;
  if (isRegistered) {
    co_await UpdateRegistration(token);
  } else {
    co_await RegisterDevice(token);
  }
}

Task<> PushNotificationsService::RegisterDevice(std::string token) {
  auto result = co_await _server->RegisterDevice(token);
  if (result.Success()) {
    LogInfo("Token sent to server");
    // The saved id sends later calls of SendTokenToServer down the update path. After a failure it
    // keeps its old value.
    _playerStorage->Set(&data::PlayerSave::DeviceId, result.Item.DeviceId);
  } else {
    LogError("Failed to send token to server");
  }
}

/// Updates this device's push token on the server. Registers the device again if the server no longer knows it.
Task<> PushNotificationsService::UpdateRegistration(std::string token) {
  auto result = co_await _server->GetRegisteredDevices();
  // Returning here keeps a failed request from looking like an unknown device, which would be
  // registered again.
  if (!result.Success()) {
    LogError("Failed to get Firebase settings");
    co_return;
  }
  const auto& devices = result.Item;
  auto device =
      std::ranges::find(devices, _playerStorage->PlayerSave().DeviceId, &data::FirebaseDeviceSettings::DeviceId);
  if (device != devices.end()) {
    if (device->FCMToken != token) {
      RequestResult update = co_await _server->UpdateToken(device->DeviceId, token);
      if (!update.Success()) {
        LogError("Failed to send token to server");
      }
    }
    co_return;
  }
  LogInfo("Device not found");
  // The server may list this token under another id. With 7 saved and 9 listed for the token, 9 is
  // adopted instead of registering once more.
  auto deviceWithToken = std::ranges::find(devices, token, &data::FirebaseDeviceSettings::FCMToken);
  if (deviceWithToken != devices.end()) {
    _playerStorage->Set(&data::PlayerSave::DeviceId, deviceWithToken->DeviceId);
  } else {
    co_await RegisterDevice(token);
  }
}

}  // namespace client
