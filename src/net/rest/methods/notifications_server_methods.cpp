/*
 * Links push tokens to device entries on the server. Registration sends one request and falls back
 * on searching the list of registered devices by token, either to learn the outcome of the call or
 * because the entry already exists. Replacing the token of a known entry is a separate, idempotent
 * request.
 */
#include "notifications_server_methods.h"

#include "data/configs.h"
#include "net/rest/authorized_rest_service.h"
#include "net/rest/url.h"
#include "util/result_keys.h"

namespace client {

Task<RequestResultOf<data::FirebaseDeviceSettings>> NotificationsServerMethods::RegisterDevice(std::string pushToken) {
  Path path = Path("/notifications/settings/firebase/add").With("fcmToken", pushToken);
  path.With("value", "true");  // unlike in other calls, not "True"
  constexpr const char* AlreadyRegisteredError = ResultKeys::PlayerFirebaseNotificationSettingsAlreadyExist;
  // The token is copied, not moved, because this lookup can run twice: inside the call below and
  // again after it.
  auto findDevice = [=, this] { return FindDevice(pushToken); };
  auto device = co_await _rest->SendOnceOrFindOutcome<data::FirebaseDeviceSettings>(
      {.url = path, .hasVisibleEffect = false, .handledErrors = {AlreadyRegisteredError}}, findDevice);
  // The error carries no device settings, so the existing entry is loaded to give the caller the
  // same result as a new registration.
  if (device.Error && device.Error->Key == AlreadyRegisteredError) {
    device = co_await findDevice();
  }
  co_return device;
}

Task<RequestResultOf<data::FirebaseDeviceSettings>> NotificationsServerMethods::FindDevice(std::string pushToken) {
  auto devices = co_await GetRegisteredDevices();
  if (!devices.Success()) {
    co_return devices.WithoutItem();
  }
  // The token identifies the entry here, since the caller doesn't know a device id yet.
  auto found = std::ranges::find(devices.Item, pushToken, &data::FirebaseDeviceSettings::FCMToken);
  if (found == devices.Item.end()) {
    co_return ChangeNotMadeError();
  }
  co_return RequestResultOf<data::FirebaseDeviceSettings>::CreateSuccess(*found);
}

Task<RequestResultOf<std::vector<data::FirebaseDeviceSettings>>> NotificationsServerMethods::GetRegisteredDevices(
    CancellationToken token) {
  return _rest->Get<std::vector<data::FirebaseDeviceSettings>>("/notifications/settings/firebase", token);
}

Task<RequestResult> NotificationsServerMethods::UpdateToken(int deviceId, std::string pushToken) {
  Path path("/notifications/settings/firebase/updateToken");
  return _rest->SendIdempotent(
      {.url = path.With("deviceId", deviceId).With("fcmToken", pushToken), .hasVisibleEffect = false});
}

}  // namespace client
