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

/// Google Play Games, which only some Android phones have. Methods that return a GooglePlayGamesResult report errors in
/// it instead of throwing.
class GooglePlayGames : public Service {
 public:
  /// Returns a code with which the server can identify the player.
  Task<GooglePlayGamesResult<std::string>> AuthAndGetToken(std::string googlePlayOAuthClientId);

  /// Asks the player to rate the game in the store.
  Task<GooglePlayGamesResult<bool>> CallNativeRateUs();

  /// Lets the player sign in to Google Play Games. Throws if it is not available.
  void TryAuthorizeInGooglePlayGames();

 private:
  Task<device::NativeBridge::Response> SendRequest(device::NativeBridge::Request request, double timeoutSeconds);

  Inject<device::NativeBridge> _nativeBridge;
};

}  // namespace client
