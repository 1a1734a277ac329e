/*
 * Listens for opened deep links, logs them in redacted form, and raises an event for those that
 * start with the Telegram sign-in prefix.
 */
#include "deep_links_service.h"

#include "engine/device/deep_links.h"
#include "net/rest/url.h"

namespace client {

void DeepLinksService::OnStart() { _links->Opened.Add(this, &DeepLinksService::OnLink); }

void DeepLinksService::OnLink(const std::string& link) {
  LogInfo("Deep link activated: {0}", RedactUrl(link));
  if (link.starts_with(GetTelegramOauthDeepLink())) {
    TelegramOauthDeeplinkActivated.Raise(link);
  }
}

}  // namespace client
