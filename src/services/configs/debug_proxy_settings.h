#pragma once

#include "client.h"
#include "engine/core/scope.h"

namespace device {
class Preferences;
class ProtectedStore;
}  // namespace device

namespace client {

enum class ProxyType { None = 0, Http = 1, Socks = 2 };

struct DebugProxy {
  ProxyType Type = ProxyType::None;
  std::string Uri;
  std::string Username;
  std::string Password;

  bool operator==(const DebugProxy&) const = default;
};

/// Stores the proxy settings that a developer has entered. This build does not use the proxy for requests.
class DebugProxySettings : public Service {
 public:
  DebugProxy GetSettings();
  void SaveSettings(const DebugProxy& proxy);

 private:
  Inject<device::Preferences> _preferences;
  Inject<device::ProtectedStore> _secrets;
};

}  // namespace client
