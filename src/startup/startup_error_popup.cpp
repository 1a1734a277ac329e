/*
 * Offers a restart and a way to reach support when startup fails, so it has to work with whatever
 * has loaded by then. Support opens a configured page or, failing that, a chat with the player's
 * id filled in.
 */
#include "startup_error_popup.h"

#include "data/player_profile_data.h"
#include "engine/ui/controls.h"
#include "runtime/app_runtime_config.h"
#include "runtime/iapplication_services.h"
#include "services/configs/legal_pages.h"
#include "services/player/player_profile_service.h"
#include "services/texts/localization_service.h"
#include "util/text_helper.h"

namespace client {

StartupErrorPopup::StartupErrorPopup() {
  Child<Button>("reload")->Clicked.Add(this, [this] { _applicationServices->Reset(); });
  Child<Button> support("support");
  support->Clicked.Add(this, &StartupErrorPopup::ContactSupport);
  // Checks the same two sources as ContactSupport(), once, when the popup is created. With neither
  // URL, the button stays hidden.
  support->SetActive(!_config->Profile().SupportChatUrl.empty() ||
                     !GetLegalPageUrl(*_configsKeeper, &data::LegalDocumentsConfig::SupportLink).empty());
}

/// Opens the support page. If its URL is not known yet, opens a support chat with a prepared message.
void StartupErrorPopup::ContactSupport() {
  if (OpenLegalPage(*_uiController, *_configsKeeper, &data::LegalDocumentsConfig::SupportLink)) {
    return;
  }
  constexpr std::string_view Placeholder = "{userInfo}";
  std::int64_t id = _playerProfileService->PlayerProfile().Id;
  // An id of 0 leaves the number out: 42 gives "ID: 42", 0 gives "ID: ".
  std::string userInfo = "ID: " + (id == 0 ? "" : std::to_string(id));
  std::string title = _localization->GetTranslation("system.title.no_app_config_error");
  std::string body = _localization->GetTranslation("system.text.no_app_config_error");
  bool hasPlaceholder = body.find(Placeholder) != std::string::npos;
  // "Help {userInfo}" becomes "Help ID: 42", and "Help" gets "ID: 42" on a new line.
  body = hasPlaceholder ? FillPlaceholders(body, {{"userInfo", userInfo}}) : body + "\n" + userInfo;
  const std::string& chatUrl = _config->Profile().SupportChatUrl;
  _uiController->OpenUrl(chatUrl + "?text=" + PercentEncode(title + "\n" + body) + "&ie=UTF-8&oe=UTF-8");
}

}  // namespace client
