/*
 * Connects the controls of several settings parts with the services behind them. Volume and
 * vibration are read from player storage at construction and written back when they change. Volume
 * and language are also marked as changed, and their SaveSettings hands the current value to
 * ClientSettingsService. That value comes from storage or from the localization service, not from
 * the control, so it has to be in place there before saving.
 */
#include "main_settings.h"

#include <fmt/format.h>

#include "data/player_profile_data.h"
#include "runtime/app_runtime_config.h"
#include "runtime/idebug_console.h"
#include "services/configs/client_settings_service.h"
#include "services/configs/legal_pages.h"
#include "services/player/player_profile_service.h"
#include "services/sounds/sounds_and_vibrations.h"
#include "services/texts/localization_service.h"
#include "util/result_keys.h"

namespace client {

SettingsTabGeneral::SettingsTabGeneral() {
  _playerId->ShowPlayerId(_playerProfileService->PlayerProfile().Id);
  _appVersion->SetText(fmt::format("{} ({})", AppRuntimeConfig::GetVersion(), _config->Profile().BuildNum),
                       ResultKeys::GameVersionCopied);
  _vibration->SetQuietly(_playerStorage->Saved().VibrationEnabled);
  _vibration->Changed.Add(this, &SettingsTabGeneral::SetVibration);
  // The console is injected only if there is one, so the button is looked up and connected only
  // then.
  if (_debugConsole) {
    Child<Button>("debugPanelCheat")->Clicked.Add(this, [this] { _debugConsole->CheatButtonClicked(); });
  }
}

void SettingsTabGeneral::SetVibration(bool isOn) {
  constexpr int Milliseconds = 200;
  _playerStorage->Set(&data::PlayerSave::VibrationEnabled, isOn);
  _sounds->Vibrate(Milliseconds);
}

SoundSettingsController::SoundSettingsController() {
  constexpr int Loudest = 100;
  _soundVolume->SetQuietly(static_cast<float>(_playerStorage->Saved().SoundVolume));
  // The conversion drops the fraction: a slider released at 37.8 gives 37, and SetVolume then
  // moves the slider to 37.
  _soundVolume->Released.Add(this, [this] { SetVolume(static_cast<int>(_soundVolume->Value())); });
  Child<Button>("soundOff")->Clicked.Add(this, [this] { SetVolume(0); });
  Child<Button>("soundOn")->Clicked.Add(this, [this] { SetVolume(Loudest); });
}

// Shared by the slider and both buttons, so each way of changing the volume gives the same
// feedback and is stored alike.
void SoundSettingsController::SetVolume(int volume) {
  constexpr int Milliseconds = 100;
  _sounds->Vibrate(Milliseconds);
  _sounds->Play(SoundType::SoundSliderChanged);
  _sounds->SetVolume(volume);
  // The buttons change the volume without touching the slider, so it has to be moved here.
  _soundVolume->SetQuietly(static_cast<float>(volume));
  _playerStorage->Set(&data::PlayerSave::SoundVolume, volume);
  MarkChanged();
}

// Reads the volume back from player storage, which is why SetVolume stores it before it calls
// MarkChanged.
void SoundSettingsController::SaveSettings() {
  Start(_clientSettings->SaveSettings(data::SoundClientSettings{.SoundVolume = _playerStorage->Saved().SoundVolume}));
}

LanguageTogglesController::LanguageTogglesController() {
  _languages->OptionChanged.Add(this, [this](const DropdownPickerOption& option) {
    _localization->SetLanguage(Languages().at(option.Index).Code);
  });
  // Waits for the service to report the update, because SaveSettings takes the language code from
  // the service and not from the dropdown.
  _localization->Updated.Add(this, [this] {
    Refresh();
    MarkChanged();
  });
  Refresh();
}

const std::vector<data::LocalizationLanguage>& LanguageTogglesController::Languages() const {
  // Gives the returned reference something lasting to refer to while there is no config or no
  // localization in it.
  static const std::vector<data::LocalizationLanguage> none;
  const data::AppConfig* config = _configsKeeper->AppConfig();
  return config && config->Localization ? config->Localization->Languages : none;
}

void LanguageTogglesController::Refresh() {
  const auto& languages = Languages();
  std::vector<std::string> titles;
  std::ranges::transform(languages, std::back_inserter(titles), &data::LocalizationLanguage::Title);
  // The distance from the start is the selected index: 0 for the first language, and the number of
  // languages if the code is not among them.
  auto current =
      std::ranges::find(languages, _localization->GetCurrentLanguageCode(), &data::LocalizationLanguage::Code);
  _languages->SetOptions(titles, static_cast<int>(current - languages.begin()));
  SetActive(!languages.empty());
}

void LanguageTogglesController::SaveSettings() {
  Start(_clientSettings->SaveSettings(
      data::AppearanceClientSettings{.Language = _localization->GetCurrentLanguageCode()}));
}

LinksSettingsController::LinksSettingsController() {
  using Documents = data::LegalDocumentsConfig;
  for (const auto& [button, page] : {std::pair("support", &Documents::SupportLink),
                                     {"rules", &Documents::SettingsRulesLink},
                                     {"termsOfUse", &Documents::SettingsTermsOfUseLink},
                                     {"privacyPolicy", &Documents::SettingsPrivacyPolicyLink}}) {
    // Captures page by value, because the list that the loop runs over is gone by the time of a
    // click.
    Child<Button>(button)->Clicked.Add(this, [this, page] { OpenLegalPage(*_configsKeeper, page, "ru"); });
  }
}

}  // namespace client
