#include "vkid_auth.h"

#include "engine/device/native_bridge.h"

namespace client {

bool VKIDAuth::IsSupported() const { return _nativeBridge->GetPlatform() != device::NativeBridge::Platform::Desktop; }

Task<VKIDAuth::AuthResult> VKIDAuth::AuthorizeAsync(ProviderType providerType) {
  constexpr const char* Names[] = {"Vk", "Ok", "MailRu"};
  constexpr double TimeoutSeconds = 120;
  if (!IsSupported()) {
    LogError("VkidAuth: Unsupported platform Linux");
    co_return AuthResult{.Error = "unsupported platform"};
  }
  auto response = co_await _nativeBridge->SendRequest({.className = "orvanta.vkidplugin.VKIDManager",
                                                       .method = "authorize",
                                                       .arguments = {Names[static_cast<int>(providerType)]},
                                                       .receiver = "VKIDAuthCallbackHandler",
                                                       .successMessage = "OnSuccess",
                                                       .failureMessage = "OnFail"},
                                                      TimeoutSeconds);
  if (!response) {
    LogError("VKID Auth timeout");
    co_return AuthResult();
  }
  if (response->isSuccess) {
    LogInfo("VKIDAuthCallbackHandler: OnSuccess called");
  } else {
    LogInfo("VKIDAuthCallbackHandler: OnFail called with: {0}", response->text);
  }
  co_return response->isSuccess ? AuthResult{.Success = true, .Token = response->text}
                                : AuthResult{.Error = response->text};
}

}  // namespace client
