#include "vkid_auth.h"

#include "engine/device/native_objects.h"

namespace client {

bool VKIDAuth::IsSupported() const { return _nativeObjects->GetPlatform() != device::NativeObjects::Platform::Desktop; }

Task<VKIDAuth::AuthResult> VKIDAuth::AuthorizeAsync(ProviderType providerType) {
  constexpr const char* Names[] = {"Vk", "Ok", "MailRu"};
  constexpr double Patience = 120;
  if (!IsSupported()) {
    LogError("VkidAuth: Unsupported platform Linux");
    co_return AuthResult{.Error = "unsupported platform"};
  }
  auto answer = co_await _nativeObjects->Ask({.className = "orvanta.vkidplugin.VKIDManager",
                                              .method = "authorize",
                                              .arguments = {Names[static_cast<int>(providerType)]},
                                              .receiver = "VKIDAuthCallbackHandler",
                                              .success = "OnSuccess",
                                              .failure = "OnFail"},
                                             Patience);
  if (!answer) {
    LogError("VKID Auth timeout");
    co_return AuthResult();
  }
  if (answer->isGood) {
    LogInfo("VKIDAuthCallbackHandler: OnSuccess called");
  } else {
    LogInfo("VKIDAuthCallbackHandler: OnFail called with: {0}", answer->text);
  }
  co_return answer->isGood ? AuthResult{.Success = true, .Token = answer->text} : AuthResult{.Error = answer->text};
}

}  // namespace client
