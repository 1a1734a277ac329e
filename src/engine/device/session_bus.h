#pragma once

#include <string>

using GVariant = struct _GVariant;

namespace device {

/// Identifies a service on the D-Bus session bus.
struct SessionBusService {
  const char* name;
  const char* path;
  const char* interface;
};

bool HasSessionBus();

/// Calls a method and returns true if the service responds. Blocks until then, so call it on a worker thread.
bool CallSessionBus(const SessionBusService& service, const char* method, GVariant* arguments);

}  // namespace device
