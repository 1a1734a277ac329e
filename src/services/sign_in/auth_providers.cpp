/*
 * Implements the token request and the binding check for each sign-in provider. VK and OK share
 * one class and differ only in the name, type and binding member passed to its constructor. The
 * tokens go back to AuthProvider::TryGetToken, which treats both an exception and an empty string
 * as failure, so the methods here need no error result of their own.
 */
#include "auth_providers.h"

#include "data/sign_in.h"
#include "engine/core/loop.h"
#include "engine/device/store_services.h"
#include "google_play_games.h"
#include "runtime/app_runtime_config.h"
#include "runtime/google_services_checker.h"

namespace client {

namespace {

/// The data that is sent to the server. The server verifies the code with Apple, but can't get the player's name from
/// there.
struct AppleAuthResult {
  std::string Code;
  std::string Name;

  JSON(Named("Code", Code), Named("Name", Name))
};

}  // namespace

VkAuthProvider::VkAuthProvider()
    : VkidAuthProvider("vkid_vk", VKIDAuth::ProviderType::Vk, &data::PlayerProviderBindings::VkId) {}

OkAuthProvider::OkAuthProvider()
    : VkidAuthProvider("vkid_ok", VKIDAuth::ProviderType::Ok, &data::PlayerProviderBindings::OkId) {}

bool VkidAuthProvider::IsBoundIn(const data::PlayerProviderBindings& bindings) const {
  // The member pointer selects VkId or OkId, depending on the derived class.
  return (bindings.*_binding).has_value();
}

Task<std::string> VkidAuthProvider::GetToken() {
  // Used only in the log; the server knows the provider by Name().
  const char* providerName = _type == VKIDAuth::ProviderType::Ok ? "OK" : "VKID";
  VKIDAuth::AuthResult result = co_await _auth->AuthorizeAsync(_type);
  if (result.Success) {
    LogInfo("{0} Auth success", providerName);
  } else {
    LogInfo("{0} Auth failed: {1}", providerName, result.Error);
  }
  // Returned after a failure too, because TryGetToken decides by whether the token is empty.
  co_return result.Token;
}

bool AppleAuthProvider::IsBoundIn(const data::PlayerProviderBindings& bindings) const {
  return !bindings.AppleId.empty();
}

Task<std::string> AppleAuthProvider::GetToken() {
  auto login = _apple->LoginWithAppleId();
  // Awaiting the login directly would skip the calls to Update, and the response would not be
  // delivered from here. Yielding a frame each time keeps the client running while the player
  // signs in.
  while (!login.IsDone()) {
    _apple->Update();  // delivers the response
    co_await NextFrame();
  }
  // A failed login that throws here skips the success log and ends up in TryGetToken, which logs
  // it.
  device::AppleSignIn::Credential credential = co_await login;
  LogInfo("Apple Auth success");
  co_return json::ToText(AppleAuthResult{credential.authorizationCode, credential.givenName}, json::Plain);
}

bool GooglePlayAuthProvider::IsAvailable() const { return _googleServicesChecker->CanUseFirebaseOnThisDevice(); }

bool GooglePlayAuthProvider::IsBoundIn(const data::PlayerProviderBindings& bindings) const {
  return !bindings.GooglePlayId.empty();
}

Task<std::string> GooglePlayAuthProvider::GetToken() {
  auto result = co_await _googlePlayGames->AuthAndGetToken(_config->Profile().SDK.GooglePlayOAuthClientId);
  // Needs no check of Success, because AuthAndGetToken sets Item only if it succeeded.
  co_return result.Item;
}

}  // namespace client
