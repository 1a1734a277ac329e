#pragma once

#include <string>

using GCancellable = struct _GCancellable;
using GVariant = struct _GVariant;

namespace device {

/// Identifies a service on the D-Bus session bus.
struct SessionBusService {
  const char* name;
  const char* path;
  const char* interface;
};

/// Calls a method and returns true if the service responds within 2 s. Blocks until then, so call it on a worker
/// thread.
bool CallSessionBus(const SessionBusService& service, const char* method, GVariant* arguments,
                    GCancellable* cancellation = nullptr);

}  // namespace device
