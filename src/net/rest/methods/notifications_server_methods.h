#pragma once

#include "net/rest/rest_caller.h"

namespace data {
struct FirebaseDeviceSettings;
}  // namespace data

namespace client {

class AuthorizedRestService;

/// Tells the server to which devices it may push.
class NotificationsServerMethods : public Service {
 public:
  Task<RequestResultOf<data::FirebaseDeviceSettings>> RegisterDevice(std::string pushToken,
                                                                     CancellationToken token = {});
  Task<RequestResultOf<std::vector<data::FirebaseDeviceSettings>>> GetRegisteredDevices(CancellationToken token = {});
  Task<RequestResult> UpdateToken(int deviceId, std::string pushToken, CancellationToken token = {});

 private:
  Inject<AuthorizedRestService> _rest;
};

}  // namespace client
