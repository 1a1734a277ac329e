/*
 * Reads and writes the proxy settings across two stores: the password goes to the protected store,
 * and the type, address and user name go to the ordinary preferences.
 */
#include "debug_proxy_settings.h"

#include "engine/device/preferences.h"
#include "engine/device/protected_store.h"

namespace client {

namespace {

// Both methods share these keys. Settings already stored under a key are no longer found if it is
// renamed.
constexpr const char* ProxySettingTypeKey = "ovt_debug_proxy_type";
constexpr const char* ProxySettingUriKey = "ovt_debug_proxy_uri";
constexpr const char* ProxySettingUsernameKey = "ovt_debug_proxy_username";
constexpr const char* ProxySettingPasswordKey = "ovt_debug_proxy_password";

}  // namespace

DebugProxy DebugProxySettings::GetSettings() {
  // The type is stored as its number, for example 2 for Socks, so renumbering ProxyType would
  // change the meaning of stored settings.
  return {.Type = static_cast<ProxyType>(_preferences->GetInt(ProxySettingTypeKey)),
          .Uri = _preferences->GetText(ProxySettingUriKey),
          .Username = _preferences->GetText(ProxySettingUsernameKey),
          .Password = _secrets->Get(ProxySettingPasswordKey)};
}

void DebugProxySettings::SaveSettings(const DebugProxy& proxy) {
  _preferences->Set(ProxySettingTypeKey, static_cast<int>(proxy.Type));
  _preferences->Set(ProxySettingUriKey, proxy.Uri);
  _preferences->Set(ProxySettingUsernameKey, proxy.Username);
  _secrets->Set(ProxySettingPasswordKey, proxy.Password);
}

}  // namespace client
