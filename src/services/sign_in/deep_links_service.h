#pragma once

#include "client.h"
#include "engine/core/scope.h"

namespace device {
class Links;
}  // namespace device

namespace client {

/// Knows what the links of the client's own scheme are for.
class DeepLinksService : public Service {
 public:
  static constexpr const char* Scheme = "quarn";

  /// With the whole link, whose end says who the player is there. Any application can send one.
  Event<std::string> TelegramOauthDeeplinkActivated;

  static std::string GetTelegramOauthDeepLink() { return "quarn://telegram-oauth"; }

  void OnStart() override;

 private:
  void OnLink(const std::string& link);

  Inject<device::Links> _links;
};

}  // namespace client
