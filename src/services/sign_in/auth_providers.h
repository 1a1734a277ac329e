#pragma once

#include <optional>

#include "auth_provider.h"
#include "vkid_auth.h"

namespace device {
class AppleSignIn;
}  // namespace device

namespace client {

class AppRuntimeConfig;
class GooglePlayGames;
class GoogleServicesChecker;

/// Base class of the sign-in providers VK and OK.
class VkidAuthProvider : public AuthProvider {
 public:
  std::string Name() const override { return _name; }
  bool IsAvailable() const override { return _auth->IsSupported(); }

 protected:
  using Binding = std::optional<std::int64_t> data::PlayerProviderBindings::*;

  VkidAuthProvider(const char* name, VKIDAuth::ProviderType type, Binding binding)
      : _name(name), _type(type), _binding(binding) {}

  Task<std::string> GetToken() override;
  bool IsBoundIn(const data::PlayerProviderBindings& bindings) const override;

 private:
  Inject<VKIDAuth> _auth;
  std::string _name;
  VKIDAuth::ProviderType _type;
  Binding _binding;
};

class VkAuthProvider : public VkidAuthProvider {
 public:
  VkAuthProvider();
};

class OkAuthProvider : public VkidAuthProvider {
 public:
  OkAuthProvider();
};

/// Signs the player in with Apple. Only available on iPhones.
class AppleAuthProvider : public AuthProvider {
 public:
  std::string Name() const override { return "apple_oauth"; }
  bool IsAvailable() const override { return static_cast<bool>(_apple); }

 protected:
  Task<std::string> GetToken() override;
  bool IsBoundIn(const data::PlayerProviderBindings& bindings) const override;

 private:
  InjectOptional<device::AppleSignIn> _apple;
};

/// Signs the player in with Google Play. Only available on Android phones that have Google Play.
class GooglePlayAuthProvider : public AuthProvider {
 public:
  std::string Name() const override { return "google_play"; }
  bool IsAvailable() const override;

 protected:
  Task<std::string> GetToken() override;
  bool IsBoundIn(const data::PlayerProviderBindings& bindings) const override;

 private:
  Inject<AppRuntimeConfig> _config;
  Inject<GoogleServicesChecker> _googleServicesChecker;
  Inject<GooglePlayGames> _googlePlayGames;
};

}  // namespace client
