#include "player_server_methods.h"

#include "data/client_settings.h"
#include "engine/core/text.h"
#include "net/rest/authorized_rest_service.h"
#include "net/rest/url.h"

namespace client {

Task<RequestResult> PlayerServerMethods::ChangeNameAsync(std::string inputName) {
  return _rest->Ensure({.url = Path("/player/changeName").With("name", inputName)});
}

Task<std::optional<std::map<std::string, data::PlayerClientSettingsResponse>>>
PlayerServerMethods::GetClientSettingsBatch(std::vector<std::string> keys, CancellationToken token) {
  std::string url = "/player/clientSettingsBatch?";
  for (const std::string& key : keys) {
    url += "keys=" + PercentEncoded(key) + "&";
  }
  using Settings = std::map<std::string, data::PlayerClientSettingsResponse>;
  auto result = co_await _rest->Get<std::optional<Settings>>(url, token);
  co_return std::move(result.Item);
}

Task<RequestResult> PlayerServerMethods::UpdateClientSettings(std::string key, std::string settings) {
  return _rest->Ensure({.url = Path("/player/updateClientSettings").With("key", key),
                        .body = std::move(settings),
                        .isUnseen = true,
                        .matter = "settings " + key});
}

}  // namespace client
