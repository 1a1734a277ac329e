/*
 * Runs a private message bus and answers method calls on it in place of real desktop services. A
 * filter on the fake's own connection intercepts each incoming call, logs it unless it is
 * rejected, and replies from a table of responses. The filter runs on GDBus's worker thread while
 * tests change responses and take the log, so a mutex guards both. Create the object before the
 * clients, because they find the bus through the environment.
 */
#pragma once

#include <gio/gio.h>

#include <cstdlib>
#include <map>
#include <mutex>
#include <string>
#include <vector>

namespace device {

/// Fakes desktop services on a private D-Bus that all clients started later use. Records calls and responds to them.
class Desktop {
 public:
  /// Rejects methods whose response is null. Methods missing from `responses` get an empty response.
  explicit Desktop(std::vector<const char*> names, std::map<std::string, const char*> responses = {})
      : _names(std::move(names)), _responses(std::move(responses)), _bus(g_test_dbus_new(G_TEST_DBUS_NONE)) {
    // Must come first: it starts the bus, whose address StartServices needs.
    g_test_dbus_up(_bus);
    RestoreDisplay();
    StartServices();
  }

  ~Desktop() {
    StopServices();
    g_test_dbus_stop(_bus);
    g_object_unref(_bus);
    RestoreDisplay();
  }

  // The bus and its address stay, so clients remain connected and just see the names lose their
  // owner and get a new one. Responses and the log are kept too.
  void RestartServices() {
    StopServices();
    StartServices();
  }

  // Stores the pointer, not the text, so `response` must outlive its use here. Null makes the
  // method fail from now on.
  void SetResponse(const std::string& method, const char* response) {
    std::lock_guard lock(_mutex);
    _responses[method] = response;
  }

  /// Responds to no calls while the returned lock exists.
  std::unique_lock<std::mutex> Hang() { return std::unique_lock(_mutex); }

  // Empties the log, so that the next call returns just what has arrived since.
  std::string Take() {
    std::lock_guard lock(_mutex);
    return std::exchange(_eventLog, {});
  }

 private:
  static GDBusMessage* OnMessage(GDBusConnection* connection, GDBusMessage* message, gboolean isIncoming,
                                 gpointer self) {
    if (!isIncoming || g_dbus_message_get_message_type(message) != G_DBUS_MESSAGE_TYPE_METHOD_CALL) {
      return message;
    }
    // Replying here and returning null keeps GDBus from handling the call itself, which would
    // answer with an error because no object is registered. The filter owns the message, so it
    // must release what it doesn't return.
    static_cast<Desktop*>(self)->Respond(connection, message);
    g_object_unref(message);
    return nullptr;
  }

  void Respond(GDBusConnection* connection, GDBusMessage* message) {
    // Held for the whole reply. While a test keeps the lock from Hang, the worker thread waits
    // here, and the caller gets no answer.
    std::lock_guard lock(_mutex);
    std::string method = g_dbus_message_get_member(message);
    auto known = _responses.find(method);
    bool isRejected = known != _responses.end() && !known->second;
    GDBusMessage* response = isRejected ? g_dbus_message_new_method_error_literal(
                                              message, "org.freedesktop.DBus.Error.UnknownMethod", "unknown")
                                        : g_dbus_message_new_method_reply(message);
    if (!isRejected) {
      GVariant* arguments = g_dbus_message_get_body(message);
      char* text = arguments ? g_variant_print(arguments, false) : g_strdup("()");
      _eventLog += method + text + "\n";
      g_free(text);
      if (known != _responses.end()) {
        // A message body must be a tuple, so a response with a single value needs a trailing
        // comma, as in "(objectpath '/',)". The message takes over the new variant.
        g_dbus_message_set_body(response, g_variant_new_parsed(known->second));
      }
    }
    g_dbus_connection_send_message(connection, response, G_DBUS_SEND_MESSAGE_FLAGS_NONE, nullptr, nullptr);
    g_object_unref(response);
    if (method == "Dismiss") {  // the client has closed a request for a password
      // The signal comes from the path of the dismissed prompt, where its client listens. Its
      // first value, true, means dismissed.
      g_dbus_connection_emit_signal(connection, nullptr, g_dbus_message_get_path(message),
                                    "org.freedesktop.Secret.Prompt", "Completed",
                                    g_variant_new_parsed("(true, <@ao []>)"), nullptr);
    }
  }

  void StartServices() {
    // A connection of its own, apart from the one that GLib shares within the process, so that
    // calls by the tested code really cross the bus.
    _connection =
        g_dbus_connection_new_for_address_sync(g_test_dbus_get_bus_address(_bus),
                                               GDBusConnectionFlags(G_DBUS_CONNECTION_FLAGS_AUTHENTICATION_CLIENT |
                                                                    G_DBUS_CONNECTION_FLAGS_MESSAGE_BUS_CONNECTION),
                                               nullptr, nullptr, nullptr);
    // Added before the names are requested, because calls can arrive as soon as a name has an
    // owner.
    g_dbus_connection_add_filter(_connection, &Desktop::OnMessage, this, nullptr);
    for (const char* name : _names) {
      g_variant_unref(g_dbus_connection_call_sync(_connection, "org.freedesktop.DBus", "/org/freedesktop/DBus",
                                                  "org.freedesktop.DBus", "RequestName", g_variant_new("(su)", name, 0),
                                                  nullptr, G_DBUS_CALL_FLAGS_NONE, -1, nullptr, nullptr));
    }
  }

  void StopServices() {
    // The bus takes the names away from a closed connection, so they needn't be released one by
    // one.
    g_dbus_connection_close_sync(_connection, nullptr, nullptr);
    g_object_unref(_connection);
  }

  /// Restores DISPLAY, which GTestDBus unsets.
  void RestoreDisplay() const { setenv("DISPLAY", _display.c_str(), 1); }

  // Read during initialization, before the constructor's body starts the bus.
  std::string _display = std::getenv("DISPLAY") ? std::getenv("DISPLAY") : "";
  std::vector<const char*> _names;
  std::map<std::string, const char*> _responses;
  GTestDBus* _bus;
  GDBusConnection* _connection = nullptr;
  // Guards _responses and _eventLog.
  std::mutex _mutex;
  std::string _eventLog;
};

}  // namespace device
