#pragma once

#include <filesystem>
#include <string>
#include <vector>

#include "engine/json/json.h"

namespace client {

enum class Game { Quarn = 0, Domino = 1 };

enum class AppServerEnvironment { Dev = 0, Staging = 1, Production = 2 };

enum class BuildPlatform { None = 0, AndroidPortal = 1, AndroidGooglePlay = 2, AndroidRustore = 3, IosAppStore = 5 };

/// Which game is played on which servers.
struct GameEnvironmentBuildOptions {
  client::Game Game = client::Game::Quarn;
  AppServerEnvironment ServerEnvironment = AppServerEnvironment::Dev;
  std::string TelegramBotId;
  std::vector<std::string> Hosts;  // in the order of preference, with a port where it is not the usual one
  std::string ApiVersion;
  bool ApplyDebugProxySettings = false;

  JSON(As<ByName>(Game), As<ByName>(ServerEnvironment), TelegramBotId, Hosts, ApiVersion, ApplyDebugProxySettings)
};

/// The keys of services outside.
struct GameSDKBuildOptions {
  std::string AdMediationSdkKey;
  std::string AnalyticsSdkGameId;
  std::string AnalyticsSdkKey;
  std::string AttributionTrackerId;
  std::string AdUnitRewarded;
  std::string AdUnitInterstitial;
  std::string AdUnitBanner;
  std::string GooglePlayOAuthClientId;
  std::string CrashReportUrl;  // without one, reports stay on the device

  JSON(AdMediationSdkKey, AnalyticsSdkGameId, AnalyticsSdkKey, AttributionTrackerId, AdUnitRewarded, AdUnitInterstitial,
       AdUnitBanner, GooglePlayOAuthClientId, CrashReportUrl)
};

/// What is decided when the client is built for a store.
struct BuildProfile {
  std::string Name;
  client::BuildPlatform BuildPlatform = client::BuildPlatform::None;
  int BuildNum = 0;
  bool IsLocal = false;  // plays with a service on this machine, whose address and certificate come with the start
  std::string DefaultLanguage;
  std::string SupportChatUrl;                                                  // for who can't even start
  std::string TelegramShopUrl;                                                 // a shop outside, if there is one
  std::string TelegramHost = "oauth.telegram.org";                             // which asks who the player is
  std::vector<std::string> CaptchaHosts{"www.google.com", "www.gstatic.com"};  // with which its page speaks
  GameSDKBuildOptions SDK;

  JSON(Name, As<ByName>(BuildPlatform), BuildNum, IsLocal, DefaultLanguage, SupportChatUrl, TelegramShopUrl,
       TelegramHost, CaptchaHosts, SDK)
};

/// Where a service on this machine is, and the certificate by which it is trusted, as PEM.
struct LocalServer {
  std::string host;  // with its port
  std::string certificate;
};

/// Knows for which game, servers and store the client was built. It is made once, and so outlives a reset.
class AppRuntimeConfig {
 public:
  /// Reads `profile` and the environments from `folder`. Throws std::runtime_error for what is not there.
  AppRuntimeConfig(std::filesystem::path folder, const std::string& profile, Game game, LocalServer local = {});

  const BuildProfile& Profile() const { return _profile; }
  const GameEnvironmentBuildOptions& Environment() const { return _environment; }

  /// What the servers call the store, as in "unity_android_portal".
  std::string GetEnvironmentName() const;

  static std::string GetVersion();

  /// Whether it is one of the servers of the API, to which this device names itself.
  bool IsApiHost(const std::string& host) const;

  /// The certificate that is trusted beside those of the system. There is one in a local profile alone.
  const std::string& TrustedCertificate() const { return _local.certificate; }

  /// Takes other servers or the other game from the next reset on. Tells whether there is such an environment; if not,
  /// all stays as it is.
  bool OverrideEnvironmentOptions(Game game, AppServerEnvironment environment);

 private:
  std::filesystem::path _folder;
  BuildProfile _profile;
  GameEnvironmentBuildOptions _environment;
  LocalServer _local;
};

}  // namespace client
