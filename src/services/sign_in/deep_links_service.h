#pragma once

#include "client.h"
#include "engine/core/scope.h"

namespace device {
class DeepLinks;
}  // namespace device

namespace client {

/// Handles deep links, which start with "quarn://".
class DeepLinksService : public Service {
 public:
  static constexpr const char* Scheme = "quarn";

  /// Raised with the whole link, which contains the player's Telegram account. Don't trust the link, because any app
  /// can open one.
  Event<std::string> TelegramOauthDeeplinkActivated;

  static std::string GetTelegramOauthDeepLink() { return "quarn://telegram-oauth"; }

  void OnStart() override;

 private:
  void OnLink(const std::string& link);

  Inject<device::DeepLinks> _links;
};

}  // namespace client
