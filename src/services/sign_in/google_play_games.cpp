#include "google_play_games.h"

namespace client {

namespace {

using Native = device::NativeObjects;

Native::Request CallOf(std::string method) {
  return {.className = "orvanta.gpg.GpgController",
          .method = std::move(method),
          .takesActivity = true,
          .receiver = "GooglePlayGamesBridge"};
}

}  // namespace

Task<Native::Answer> GooglePlayGames::Ask(Native::Request request, double seconds) {
  try {
    auto answer = co_await _nativeObjects->Ask(request, seconds);
    if (answer && answer->isGood) {
      LogInfo("{0} call from native", request.success);
    } else if (answer) {
      LogError("{0} call from native with error: \"{1}\"", request.failure, answer->text);
    }
    co_return answer.value_or(Native::Answer{.text = "no answer"});
  } catch (const std::exception& failure) {
    LogError(failure.what());
    co_return Native::Answer{.text = failure.what()};
  }
}

Task<GooglePlayGamesResult<std::string>> GooglePlayGames::AuthAndGetToken(std::string googlePlayOAuthClientId) {
  constexpr double Patience = 30;
  LogInfo("Sign in with gpg");
  Native::Request request = CallOf("authAndGetToken");
  request.arguments = {googlePlayOAuthClientId};
  request.success = "OnAuthCodeSuccess";
  request.failure = "OnAuthCodeError";
  Native::Answer answer = co_await Ask(request, Patience);
  co_return GooglePlayGamesResult<std::string>{
      .Success = answer.isGood, .Item = answer.isGood ? answer.text : "", .Error = answer.isGood ? "" : answer.text};
}

Task<GooglePlayGamesResult<bool>> GooglePlayGames::CallNativeRateUs() {
  constexpr double AsLongAsItTakes = 3600;
  Native::Request request = CallOf("tryShowRateUs");
  request.success = "OnRateUsSuccess";
  request.failure = "OnRateUsError";
  Native::Answer answer = co_await Ask(request, AsLongAsItTakes);
  co_return GooglePlayGamesResult<bool>{
      .Success = answer.isGood, .Item = answer.isGood, .Error = answer.isGood ? "" : answer.text};
}

void GooglePlayGames::TryAuthorizeInGooglePlayGames() {
  LogInfo("Try authorize in Google Play Games");
  _nativeObjects->Call(CallOf("showGooglePlaySignIn"));
}

}  // namespace client
