/*
 * Sends the player's name and settings to the server and loads settings for several keys at once.
 * Values travel as text that isn't checked or parsed here on the way out.
 */
#include "player_server_methods.h"

#include "data/client_settings.h"
#include "engine/core/text.h"
#include "net/rest/authorized_rest_service.h"
#include "net/rest/url.h"

namespace client {

Task<RequestResult> PlayerServerMethods::ChangeNameAsync(std::string inputName) {
  return _rest->SendIdempotent({.url = Path("/player/changeName").With("name", inputName)});
}

Task<RequestResultOf<PlayerServerMethods::Settings>> PlayerServerMethods::GetClientSettingsBatch(
    std::vector<std::string> keys, CancellationToken token) {
  std::string url = "/player/clientSettingsBatch?";
  for (const std::string& key : keys) {
    // The keys "a b" and "c" give "?keys=a%20b&keys=c&". An empty list leaves just the '?'.
    url += "keys=" + PercentEncode(key) + "&";  // in this call, the protocol also has a final '&'
  }
  return _rest->Query<Settings>({.url = url, .method = "GET", .isQuiet = true}, token);
}

Task<RequestResult> PlayerServerMethods::UpdateClientSettings(std::string key, std::string settings) {
  // The coalescing key contains the settings key, so updates to different settings have different
  // coalescing keys.
  return _rest->SendIdempotent({.url = Path("/player/updateClientSettings").With("key", key),
                                .body = std::move(settings),
                                .hasVisibleEffect = false,
                                .coalescingKey = "settings " + key});
}

}  // namespace client
