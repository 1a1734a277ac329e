#pragma once

#include "client.h"
#include "engine/core/scope.h"
#include "engine/device/native_objects.h"

namespace client {

template <class T>
struct GooglePlayGamesResult {
  bool Success = false;
  T Item{};
  std::string Error;
};

/// Google Play Games, which some Android phones have. What fails there is a result, too.
class GooglePlayGames : public Service {
 public:
  /// Gives a code by which the server learns who the player is.
  Task<GooglePlayGamesResult<std::string>> AuthAndGetToken(std::string googlePlayOAuthClientId);

  /// Asks the player to rate the game in the store.
  Task<GooglePlayGamesResult<bool>> CallNativeRateUs();

  /// Lets the player sign in there. Throws where that is impossible.
  void TryAuthorizeInGooglePlayGames();

 private:
  Task<device::NativeObjects::Answer> Ask(device::NativeObjects::Request request, double seconds);

  Inject<device::NativeObjects> _nativeObjects;
};

}  // namespace client
