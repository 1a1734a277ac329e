/*
 * Calls the Java class for Google Play Games through the native bridge. Calls that need an answer
 * go through SendRequest, which turns exceptions and missing answers into ordinary responses, so
 * that callers only have to look at isSuccess. The sign-in window is instead opened with a plain
 * call that reports nothing back.
 */
#include "google_play_games.h"

namespace client {

namespace {

using Native = device::NativeBridge;

Native::Request MakeRequest(std::string method) {
  return {.className = "orvanta.gpg.GpgController",
          .method = std::move(method),
          .takesActivity = true,
          .receiver = "GooglePlayGamesBridge"};
}

}  // namespace

Task<Native::Response> GooglePlayGames::SendRequest(Native::Request request, double timeoutSeconds) {
  try {
    auto response = co_await _nativeBridge->SendRequest(request, timeoutSeconds);
    // There are three cases: success, a failure reported by the native side, and no response at
    // all. The last one isn't logged here, but gets the text "no answer" below.
    if (response && response->isSuccess) {
      LogInfo("{0} call from native", request.successMessage);
    } else if (response) {
      LogError("{0} call from native with error: \"{1}\"", request.failureMessage, response->text);
    }
    co_return response.value_or(Native::Response{.text = "no answer"});
  } catch (const std::exception& exception) {
    LogError(exception.what());
    co_return Native::Response{.text = exception.what()};
  }
}

Task<GooglePlayGamesResult<std::string>> GooglePlayGames::AuthAndGetToken(std::string googlePlayOAuthClientId) {
  constexpr double TimeoutSeconds = 30;  // after that, the player can choose another way to sign in
  LogInfo("Sign in with gpg");
  Native::Request request = MakeRequest("authAndGetToken");
  request.arguments = {googlePlayOAuthClientId};
  request.successMessage = "OnAuthCodeSuccess";
  request.failureMessage = "OnAuthCodeError";
  Native::Response response = co_await SendRequest(request, TimeoutSeconds);
  if (!response.isSuccess) {
    // The text has two meanings: the reason after a failure, and the token after a success. It
    // must not reach Item here, because GooglePlayAuthProvider passes Item on as the token.
    co_return GooglePlayGamesResult<std::string>{.Error = response.text};
  }
  co_return GooglePlayGamesResult<std::string>{.Success = true, .Item = response.text};
}

Task<bool> GooglePlayGames::CallNativeRateUs() {
  // 3600 seconds are one hour.
  constexpr double TimeoutSeconds = 3600;  // in practice, as long as the player needs
  Native::Request request = MakeRequest("tryShowRateUs");
  request.successMessage = "OnRateUsSuccess";
  request.failureMessage = "OnRateUsError";
  co_return (co_await SendRequest(request, TimeoutSeconds)).isSuccess;
}

void GooglePlayGames::TryAuthorizeInGooglePlayGames() {
  LogInfo("Try authorize in Google Play Games");
  // No success or failure message is set, because this call doesn't wait for an outcome.
  _nativeBridge->Call(MakeRequest("showGooglePlaySignIn"));
}

}  // namespace client
