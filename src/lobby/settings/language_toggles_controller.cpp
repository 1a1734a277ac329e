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
    MarkChanged();
  });
  Refresh();
}

const std::vector<data::LocalizationLanguage>& LanguageTogglesController::Languages() const {
  static const std::vector<data::LocalizationLanguage> none;
  const data::AppConfig* config = _configsKeeper->AppConfig();
  return config && config->Localization ? config->Localization->Languages : none;
}

void LanguageTogglesController::Refresh() {
  const auto& languages = Languages();
  std::vector<std::string> titles;
  std::ranges::transform(languages, std::back_inserter(titles), &data::LocalizationLanguage::Title);
  auto current =
      std::ranges::find(languages, _localization->GetCurrentLanguageCode(), &data::LocalizationLanguage::Code);
  _languages->SetOptions(titles, static_cast<int>(current - languages.begin()));
  SetActive(!languages.empty());
}

std::string LanguageTogglesController::Key() const { return data::AppearanceClientSettings().Key; }

}  // namespace client
