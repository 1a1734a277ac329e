/*
 * Sends a sign-in request to native code over the bridge and turns the reply into an AuthResult.
 * It gives up early on desktop, and otherwise waits up to 120 seconds for one of the two
 * callbacks.
 */
#include "vkid_auth.h"

#include "engine/device/native_bridge.h"

namespace client {

bool VKIDAuth::IsSupported() const { return _nativeBridge->GetPlatform() != device::NativeBridge::Platform::Desktop; }

Task<VKIDAuth::AuthResult> VKIDAuth::AuthorizeAsync(ProviderType providerType) {
  // ProviderType values index this array, so both must keep the same order: MailRu is 2 and sends
  // "MailRu".
  constexpr const char* ProviderNames[] = {"Vk", "Ok", "MailRu"};
  constexpr double TimeoutSeconds = 120;
  if (!IsSupported()) {
    LogError("VkidAuth: Unsupported platform Linux");
    co_return AuthResult{.Error = "unsupported platform"};
  }
  auto response = co_await _nativeBridge->SendRequest({.className = "orvanta.vkidplugin.VKIDManager",
                                                       .method = "authorize",
                                                       .arguments = {ProviderNames[static_cast<int>(providerType)]},
                                                       .receiver = "VKIDAuthCallbackHandler",
                                                       .successMessage = "OnSuccess",
                                                       .failureMessage = "OnFail"},
                                                      TimeoutSeconds);
  if (!response) {
    LogError("VKID Auth timeout");
    // No reply leaves Error empty, so callers must test Success to detect a failure, not whether
    // Error has text.
    co_return AuthResult();
  }
  if (!response->isSuccess) {
    LogInfo("VKIDAuthCallbackHandler: OnFail called with: {0}", response->text);
    co_return AuthResult{.Error = response->text};
  }
  LogInfo("VKIDAuthCallbackHandler: OnSuccess called");
  co_return AuthResult{.Success = true, .Token = response->text};
}

}  // namespace client
