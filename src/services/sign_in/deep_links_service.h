#pragma once

#include "client.h"
#include "engine/core/scope.h"

namespace device {
class DeepLinks;
}  // namespace device

namespace client {

/// Handles links with the client's own URL scheme.
class DeepLinksService : public Service {
 public:
  static constexpr const char* Scheme = "quarn";

  /// Raised with the whole link, which ends with the player's Telegram account. Any app can open such a link, so do not
  /// trust it.
  Event<std::string> TelegramOauthDeeplinkActivated;

  static std::string GetTelegramOauthDeepLink() { return "quarn://telegram-oauth"; }

  void OnStart() override;

 private:
  void OnLink(const std::string& link);

  Inject<device::DeepLinks> _links;
};

}  // namespace client
