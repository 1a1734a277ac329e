#include "session_bus.h"

#include <gio/gio.h>

#include <cstdlib>

namespace device {

namespace {

void FreeUnsentArguments(GVariant* arguments) {
  if (arguments) {
    g_variant_unref(g_variant_ref_sink(arguments));
  }
}

bool HasSessionBus() {
  const char* address = std::getenv("DBUS_SESSION_BUS_ADDRESS");
  return address && *address;
}

}  // namespace

bool CallSessionBus(const SessionBusService& service, const char* method, GVariant* arguments,
                    GCancellable* cancellation) {
  constexpr int TimeoutMilliseconds = 2000;
  GDBusConnection* bus = HasSessionBus() ? g_bus_get_sync(G_BUS_TYPE_SESSION, nullptr, nullptr) : nullptr;
  if (!bus) {
    FreeUnsentArguments(arguments);
    return false;
  }
  g_dbus_connection_set_exit_on_close(bus, false);  // or GIO would end this process when the bus closes
  GVariant* response =
      g_dbus_connection_call_sync(bus, service.name, service.path, service.interface, method, arguments, nullptr,
                                  G_DBUS_CALL_FLAGS_NONE, TimeoutMilliseconds, cancellation, nullptr);
  bool hasResponse = response;
  if (response) {
    g_variant_unref(response);
  }
  g_object_unref(bus);
  return hasResponse;
}

}  // namespace device
