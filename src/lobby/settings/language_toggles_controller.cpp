/*
 * Fills a dropdown with the titles of the configured languages and hands a choice to the
 * localization service. After construction the dropdown is filled again when that service raises
 * Updated, so it shows the language in use and not merely the one that was tapped. An index in the
 * dropdown is also an index into Languages(), so titles must keep the order of that list.
 */
#include "language_toggles_controller.h"

#include "data/client_settings.h"
#include "data/configs.h"
#include "services/configs/configs_keeper.h"
#include "services/texts/localization_service.h"

namespace client {

LanguageTogglesController::LanguageTogglesController() {
  _languages->OptionChanged.Add(this, [this](const DropdownPickerOption& option) {
    _localization->SetLanguage(Languages().at(option.Index).Code);
  });
  _localization->Updated.Add(this, [this] {
    Refresh();
    MarkChanged();  // here and not in OptionChanged, because SetLanguage may ignore the selected language
  });
  Refresh();
}

const std::vector<data::LocalizationLanguage>& LanguageTogglesController::Languages() const {
  // Static, because the method returns a reference that has to outlive the call.
  static const std::vector<data::LocalizationLanguage> None;
  const data::AppConfig* config = _configsKeeper->AppConfig();
  return config && config->Localization ? config->Localization->Languages : None;
}

void LanguageTogglesController::Refresh() {
  const auto& languages = Languages();
  std::vector<std::string> titles;
  std::ranges::transform(languages, std::back_inserter(titles), &data::LocalizationLanguage::Title);
  const std::string& currentCode = _localization->GetCurrentLanguageCode();
  auto current = std::ranges::find(languages, currentCode, &data::LocalizationLanguage::Code);
  // The second of three languages gives 1; an unknown code gives 3, one past the last title.
  int currentIndex = static_cast<int>(current - languages.begin());  // if it was not found, no option is selected
  _languages->SetOptions(titles, currentIndex);
  SetActive(!languages.empty());
}

std::string LanguageTogglesController::Key() const { return data::AppearanceClientSettings().Key; }

}  // namespace client
