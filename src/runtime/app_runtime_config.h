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

/// Build-time settings for a specific store.
struct BuildProfile {
  std::string Name;
  client::BuildPlatform BuildPlatform = client::BuildPlatform::None;
  int BuildNum = 0;
  bool IsLocal = false;  // connects to a service on this machine, see LocalServer
  std::string DefaultLanguage;
  std::string SupportChatUrl;                                                  // shown if the client fails to start
  std::string TelegramShopUrl;                                                 // external shop, may be empty
  std::string TelegramHost = "oauth.telegram.org";                             // host of the sign-in page
  std::vector<std::string> CaptchaHosts{"www.google.com", "www.gstatic.com"};  // hosts that the captcha page may use
  GameSDKBuildOptions SDK;

  JSON(Name, As<ByName>(BuildPlatform), BuildNum, IsLocal, DefaultLanguage, SupportChatUrl, TelegramShopUrl,
       TelegramHost, CaptchaHosts, SDK)
};

/// Address and PEM certificate of a service running on this machine.
struct LocalServer {
  std::string host;  // including the port
  std::string certificate;
};

/// The client's game, servers and target store. Created only once, so it survives a client reset.
class AppRuntimeConfig {
 public:
  /// Reads `profile` and its environment from `folder`. Throws std::runtime_error if either is missing.
  AppRuntimeConfig(std::filesystem::path folder, const std::string& profile, Game game, LocalServer localServer = {});

  const BuildProfile& Profile() const { return _profile; }
  const GameEnvironmentBuildOptions& Environment() const { return _environment; }

  /// Returns the name that the server uses for this build's store, such as "unity_android_portal".
  std::string GetEnvironmentName() const;

  static std::string GetVersion();

  /// Whether `host` is an API server. Device ids are sent only to API servers.
  bool IsApiHost(const std::string& host) const;

  /// A certificate to trust in addition to the system's. Set only in a local profile.
  const std::string& TrustedCertificate() const { return _localServer.certificate; }

  /// Switches to another game or server environment. Services use it after the next client reset. Returns false and
  /// changes nothing if the environment does not exist.
  bool OverrideEnvironmentOptions(Game game, AppServerEnvironment environment);

 private:
  std::filesystem::path _folder;
  BuildProfile _profile;
  GameEnvironmentBuildOptions _environment;
  LocalServer _localServer;
};

}  // namespace client
