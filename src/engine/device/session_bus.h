#pragma once

#include <string>

using GVariant = struct _GVariant;

namespace device {

/// Where a service of the user's session is to be found.
struct SessionService {
  const char* name;
  const char* path;
  const char* interface;
};

/// Calls a service of the session and waits for it, so this is for a worker. Tells whether there is one that answers.
bool CallSession(const SessionService& service, const char* method, GVariant* arguments);

}  // namespace device
