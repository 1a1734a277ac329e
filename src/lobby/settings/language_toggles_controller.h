#pragma once

#include "client_settings_component.h"
#include "ui/widgets/dropdown_picker.h"

namespace data {
struct LocalizationLanguage;
}  // namespace data

namespace client {

class ConfigsKeeper;
class LocalizationService;

/// Lets the player choose one of the languages that the server offers. Hidden if the server offers no languages.
class LanguageTogglesController : public ClientSettingsComponent {
 public:
  LanguageTogglesController();

 private:
  std::string Key() const override;
  const std::vector<data::LocalizationLanguage>& Languages() const;
  void Refresh();

  Inject<LocalizationService> _localization;
  Inject<ConfigsKeeper> _configsKeeper;
  Child<DropdownPicker> _languages{"languages"};
};

}  // namespace client
