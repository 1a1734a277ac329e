#pragma once

#include <filesystem>
#include <string>
#include <vector>

#include "engine/json/json.h"

namespace client {

enum class Game { Quarn = 0, Domino = 1 };

enum class AppServerEnvironment { Dev = 0, Staging = 1, Production = 2 };

enum class BuildPlatform { None = 0, AndroidPortal = 1, AndroidGooglePlay = 2, AndroidRustore = 3, IosAppStore = 5 };

/// A game and the servers it connects to.
struct GameEnvironmentBuildOptions {
  client::Game Game = client::Game::Quarn;
  AppServerEnvironment ServerEnvironment = AppServerEnvironment::Dev;
  std::string TelegramBotId;
  std::vector<std::string> Hosts;  // in order of preference, with the port unless it is the default
  std::string ApiVersion;
  bool ApplyDebugProxySettings = false;

  JSON(As<ByName>(Game), As<ByName>(ServerEnvironment), TelegramBotId, Hosts, ApiVersion, ApplyDebugProxySettings)
};

/// Keys for third-party services.
struct GameSDKBuildOptions {
  std::string AdMediationSdkKey;
  std::string AnalyticsSdkGameId;
  std::string AnalyticsSdkKey;
  std::string AttributionTrackerId;
  std::string AdUnitRewarded;
  std::string AdUnitInterstitial;
  std::string AdUnitBanner;
  std::string GooglePlayOAuthClientId;
  std::string CrashReportUrl;  // if empty, reports stay on the device

  JSON(AdMediationSdkKey, AnalyticsSdkGameId, AnalyticsSdkKey, AttributionTrackerId, AdUnitRewarded, AdUnitInterstitial,
       AdUnitBanner, GooglePlayOAuthClientId, CrashReportUrl)
};

/// The build settings for a specific app store.
struct BuildProfile {
  std::string Name;
  client::BuildPlatform BuildPlatform = client::BuildPlatform::None;
  int BuildNum = 0;
  bool IsLocal = false;  // connects to the LocalServer
  std::string DefaultLanguage;
  std::string SupportChatUrl;                                                  // shown if the client fails to start
  std::string TelegramShopUrl;                                                 // external shop, may be empty
  std::string TelegramHost = "oauth.telegram.org";                             // host of the sign-in page
  std::vector<std::string> CaptchaHosts{"www.google.com", "www.gstatic.com"};  // hosts that the captcha page may use
  GameSDKBuildOptions SDK;

  JSON(Name, As<ByName>(BuildPlatform), BuildNum, IsLocal, DefaultLanguage, SupportChatUrl, TelegramShopUrl,
       TelegramHost, CaptchaHosts, SDK)
};

/// The address and PEM certificate of a game server that runs on this machine.
struct LocalServer {
  std::string host;  // including the port
  std::string certificate;
};

/// The game, the servers and the app store for which the client is configured. Created once per process, so it keeps
/// its state when the client is reset.
class AppRuntimeConfig {
 public:
  /// Reads `profile` and its environment from `folder`. Throws std::runtime_error if either is missing.
  AppRuntimeConfig(std::filesystem::path folder, const std::string& profile, Game game, LocalServer localServer = {});

  const BuildProfile& Profile() const { return _profile; }
  const GameEnvironmentBuildOptions& Environment() const { return _environment; }

  /// Returns the server's name for this build's app store, such as "unity_android_portal".
  std::string GetEnvironmentName() const;

  static std::string GetVersion();

  /// Whether `host` is an API server. Device ids are sent only to API servers.
  bool IsApiHost(const std::string& host) const;

  /// Returns a certificate to trust in addition to the system's, or an empty string. Only set if the profile is local.
  const std::string& TrustedCertificate() const { return _localServer.certificate; }

  /// Selects another game or server environment. Services switch to it when the client is reset. Returns false and
  /// changes nothing if the environment does not exist.
  bool OverrideEnvironmentOptions(Game game, AppServerEnvironment environment);

 private:
  std::filesystem::path _folder;
  BuildProfile _profile;
  GameEnvironmentBuildOptions _environment;
  LocalServer _localServer;
};

}  // namespace client
