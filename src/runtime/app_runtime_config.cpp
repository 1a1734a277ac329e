/*
 * Loads the build profile and the game environment from JSON assets and answers questions about
 * them. The constructor reads the profile first, since its IsLocal flag decides which environment
 * is loaded and whether the local server replaces the hosts. OverrideEnvironmentOptions can later
 * replace the environment, while the profile stays as it is.
 */
#include "app_runtime_config.h"

#include <algorithm>
#include <stdexcept>

#include "client.h"
#include "engine/core/log.h"
#include "engine/json/enumerator.h"
#include "util/asset.h"

namespace client {

AppRuntimeConfig::AppRuntimeConfig(std::filesystem::path folder, const std::string& profile, Game game,
                                   LocalServer localServer)
    : _folder(std::move(folder)), _profile(ReadAsset<BuildProfile>(_folder / (profile + ".json"))) {
  if (_profile.IsLocal) {
    // Must come before OverrideEnvironmentOptions, which copies the host from _localServer. For
    // other profiles _localServer stays empty, and so does TrustedCertificate.
    _localServer = std::move(localServer);
    _profile.TelegramHost = _localServer.host;
    _profile.CaptchaHosts = {_localServer.host};
    // Does not use HTTPS, because browsers would reject the local server's certificate.
    _profile.SupportChatUrl = "http://" + _localServer.host + "/support";
  }
  AppServerEnvironment environment = _profile.IsLocal ? AppServerEnvironment::Dev : AppServerEnvironment::Production;
  bool hasEnvironment = OverrideEnvironmentOptions(game, environment);
  if (!hasEnvironment || _environment.Hosts.empty()) {
    throw std::runtime_error("The profile " + profile + " has no servers.");
  }
}

std::string AppRuntimeConfig::GetEnvironmentName() const {
  switch (_profile.BuildPlatform) {
    case BuildPlatform::None:
      return "";
    case BuildPlatform::AndroidPortal:
      return "unity_android_portal";
    case BuildPlatform::AndroidGooglePlay:
      return "unity_android_googleplay";
    case BuildPlatform::AndroidRustore:
      return "unity_android_rustore";
    case BuildPlatform::IosAppStore:
      return "unity_ios_appstore";
  }
  // Reached only by a value without an enumerator, such as 4, which the enum skips.
  throw std::out_of_range("BuildPlatform");
}

std::string AppRuntimeConfig::GetVersion() { return CLIENT_VERSION; }

bool AppRuntimeConfig::IsApiHost(const std::string& host) const {
  // Compares the whole string, so a host with a port does not match the same host without one.
  return std::ranges::find(_environment.Hosts, host) != _environment.Hosts.end();
}

bool AppRuntimeConfig::OverrideEnvironmentOptions(Game game, AppServerEnvironment environment) {
  std::string name = std::string(json::NameOf(game)).append(json::NameOf(environment));
  try {
    // If reading throws, the assignment does not happen and the previous environment stays in use.
    _environment = ReadAsset<GameEnvironmentBuildOptions>(_folder / (name + "Environment.json"));
  } catch (const std::exception& exception) {
    LogError(exception.what());
    return false;
  }
  if (_profile.IsLocal) {
    _environment.Hosts = {_localServer.host};
  }
  return true;
}

}  // namespace client
