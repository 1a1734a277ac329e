#include "notifications_server_methods.h"

#include "data/configs.h"
#include "net/rest/authorized_rest_service.h"
#include "net/rest/url.h"

namespace client {

Task<RequestResultOf<data::FirebaseDeviceSettings>> NotificationsServerMethods::RegisterDevice(
    std::string pushToken, CancellationToken token) {
  Path path = Path("/notifications/settings/firebase/add").With("fcmToken", pushToken).With("value", "true");
  return _rest->Post<data::FirebaseDeviceSettings>(path, "null", token);
}

Task<RequestResultOf<std::vector<data::FirebaseDeviceSettings>>> NotificationsServerMethods::GetRegisteredDevices(
    CancellationToken token) {
  return _rest->Get<std::vector<data::FirebaseDeviceSettings>>("/notifications/settings/firebase", token);
}

Task<RequestResult> NotificationsServerMethods::UpdateToken(int deviceId, std::string pushToken,
                                                            CancellationToken token) {
  Path path("/notifications/settings/firebase/updateToken");
  return _rest->Post(path.With("deviceId", deviceId).With("fcmToken", pushToken), {}, token);
}

}  // namespace client
