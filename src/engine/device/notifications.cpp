#include "notifications.h"

#include <gio/gio.h>

#include <cstdlib>
#include <memory>

#include "engine/core/log.h"
#include "engine/core/loop.h"

namespace device {

namespace {

constexpr int TimeoutMilliseconds = 2000;

/// Calls the service of the desktop. Tells whether there is one that answers.
bool Call(const char* method, GVariant* arguments) {
  const char* address = std::getenv("DBUS_SESSION_BUS_ADDRESS");
  GDBusConnection* bus = address && *address ? g_bus_get_sync(G_BUS_TYPE_SESSION, nullptr, nullptr) : nullptr;
  if (!bus) {
    if (arguments) {
      g_variant_unref(g_variant_ref_sink(arguments));
    }
    return false;
  }
  GVariant* answer = g_dbus_connection_call_sync(bus, "org.freedesktop.Notifications", "/org/freedesktop/Notifications",
                                                 "org.freedesktop.Notifications", method, arguments, nullptr,
                                                 G_DBUS_CALL_FLAGS_NONE, TimeoutMilliseconds, nullptr, nullptr);
  bool isAnswered = answer;
  if (answer) {
    g_variant_unref(answer);
  }
  g_object_unref(bus);
  return isAnswered;
}

}  // namespace

core::Task<bool> Notifications::AreAllowed() const {
  return core::OnWorker([] { return Call("GetServerInformation", nullptr); });
}

void Notifications::Schedule(int id, const std::string& title, const std::string& text, double delaySeconds) {
  Cancel(id);
  core::Start(ShowLater(title, text, delaySeconds, _waiting[id].cancellation));
}

core::Task<> Notifications::ShowLater(std::string title, std::string text, double delaySeconds,
                                      core::CancellationToken token) {
  co_await core::Delay(delaySeconds, token);
  co_await core::OnWorker([title, text] {
    const char* none = "";
    std::unique_ptr<char, void (*)(void*)> body(g_markup_escape_text(text.c_str(), -1), g_free);
    Call("Notify", g_variant_new("(susssasa{sv}i)", none, 0u, none, title.c_str(), body.get(), nullptr, nullptr, -1));
  });
}

}  // namespace device
