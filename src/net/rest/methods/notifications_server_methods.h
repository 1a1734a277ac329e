/*
 * Offers registration, listing and token replacement for push notifications. The private lookup
 * serves registration alone: it finds the entry for a token when the server's answer doesn't
 * provide it. A later token change needs the id of an entry.
 */
#pragma once

#include "net/rest/rest_caller.h"

namespace data {
struct FirebaseDeviceSettings;
}  // namespace data

namespace client {

class AuthorizedRestService;

/// Registers this device for push notifications.
class NotificationsServerMethods : public Service {
 public:
  Task<RequestResultOf<data::FirebaseDeviceSettings>> RegisterDevice(std::string pushToken);
  Task<RequestResultOf<std::vector<data::FirebaseDeviceSettings>>> GetRegisteredDevices(CancellationToken token = {});
  Task<RequestResult> UpdateToken(int deviceId, std::string pushToken);

 private:
  Task<RequestResultOf<data::FirebaseDeviceSettings>> FindDevice(std::string pushToken);

  Inject<AuthorizedRestService> _rest;
};

}  // namespace client
