#pragma once

#include "client.h"
#include "engine/core/scope.h"
#include "engine/device/native_bridge.h"

namespace client {

template <class T>
struct GooglePlayGamesResult {
  bool Success = false;
  T Item{};
  std::string Error;
};

/// Provides access to Google Play Games, which is available on some Android phones. Tasks return errors instead of
/// throwing them.
class GooglePlayGames : public Service {
 public:
  /// Signs the player in, and returns a code that the server can use to identify the player.
  Task<GooglePlayGamesResult<std::string>> AuthAndGetToken(std::string googlePlayOAuthClientId);

  /// Asks the player to rate the game in the store. Returns false if that fails.
  Task<bool> CallNativeRateUs();

  /// Lets the player sign in to Google Play Games. Throws if Google Play Games is not available.
  void TryAuthorizeInGooglePlayGames();

 private:
  Task<device::NativeBridge::Response> SendRequest(device::NativeBridge::Request request, double timeoutSeconds);

  Inject<device::NativeBridge> _nativeBridge;
};

}  // namespace client
