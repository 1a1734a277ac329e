#pragma once

#include "client.h"
#include "engine/core/scope.h"

namespace device {
class NativeBridge;
}  // namespace device

namespace client {

/// Signs the player in with VK ID. Only available on mobile platforms.
class VKIDAuth : public Service {
 public:
  enum class ProviderType { Vk = 0, Ok = 1, MailRu = 2 };

  struct AuthResult {
    bool Success = false;
    std::string Token{};
    std::string Error{};
  };

  bool IsSupported() const;

  Task<AuthResult> AuthorizeAsync(ProviderType providerType);

 private:
  Inject<device::NativeBridge> _nativeBridge;
};

}  // namespace client
