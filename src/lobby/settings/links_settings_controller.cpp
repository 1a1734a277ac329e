/*
 * Connects each link button with the field of the legal documents config that holds its page, and
 * opens that page on a click.
 */
#include "links_settings_controller.h"

#include "data/configs.h"
#include "engine/ui/controls.h"
#include "services/configs/legal_pages.h"

namespace client {

LinksSettingsController::LinksSettingsController() {
  using Documents = data::LegalDocumentsConfig;
  static constexpr std::string_view FallbackLanguage = "ru";
  // The first entry fixes the pair type for the others, so each page must be a field of the same
  // type.
  for (const auto& [button, page] : {std::pair("support", &Documents::SupportLink),
                                     {"rules", &Documents::SettingsRulesLink},
                                     {"termsOfUse", &Documents::SettingsTermsOfUseLink},
                                     {"privacyPolicy", &Documents::SettingsPrivacyPolicyLink}}) {
    Child<Button>(button)->Clicked.Add(
        this, [this, page] { OpenLegalPage(*_uiController, *_configsKeeper, page, FallbackLanguage); });
  }
}

}  // namespace client
