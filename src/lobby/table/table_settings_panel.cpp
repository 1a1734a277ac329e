/*
 * Connects the bet slider, the amount, the play button and the affordable range to the table
 * settings. Moving the slider only previews a bet, while releasing it stores the bet through
 * SetBet. A change in the settings leads back to Refresh, which redraws the controls from the
 * stored values.
 */
#include "table_settings_panel.h"

#include "data/player_profile_data.h"
#include "option_views.h"
#include "runtime/igame_room_actions.h"
#include "services/player/player_profile_service.h"
#include "services/sounds/sounds_and_vibrations.h"
#include "table_settings.h"

namespace client {

TableSettingsPanel::TableSettingsPanel() {
  _settings->Changed.Add(this, &TableSettingsPanel::Refresh);
  _playerProfileService->ProfileUpdated.Add(this, &TableSettingsPanel::ShowAffordable);
  _slider->Changed.Add(this, &TableSettingsPanel::OnSliderMoved);
  _slider->Released.Add(this, &TableSettingsPanel::OnSliderReleased);
  _play->Clicked.Add(this, &TableSettingsPanel::Play);
  Refresh();
}

void TableSettingsPanel::OnCreate() {
  _options->InstantiateVariant<OptionsView>(&data::FeaturesConfig::TableSettingsVariant);
}

void TableSettingsPanel::OnEnable() { _playHint->SetActive(_settings->NeedsPlayHint()); }

void TableSettingsPanel::Refresh() {
  const data::LobbyConfig* config = _settings->Config();
  _play->SetInteractable(config && !_isGoing);
  _slider->SetInteractable(config && config->Bets.size() > 1);
  if (config && !config->Bets.empty()) {
    auto bet = std::ranges::find(config->Bets, _settings->Bet(), &data::BetConfig::Bet);
    _slider->SetRange(0, static_cast<float>(config->Bets.size() - 1));
    // The slider position is the index of the bet in the config, so the stored bet has to be one
    // of those offered.
    _slider->SetQuietly(static_cast<float>(bet - config->Bets.begin()));
  }
  _amount->SetCurrency({data::Currency::Chips, _settings->Bet()}, true);
  ShowAffordable();
}

void TableSettingsPanel::ShowAffordable() {
  const data::LobbyConfig* config = _settings->Config();
  // With a single bet, the division by the last index below would be a division by zero.
  if (!config || config->Bets.size() < 2) {
    return;
  }
  std::int64_t chips = _playerProfileService->PlayerProfile().Wallet.Chips;
  auto count = std::ranges::count_if(config->Bets, [&](const data::BetConfig& bet) { return bet.Bet <= chips; });
  float last = static_cast<float>(config->Bets.size() - 1);
  // The range ends at the last affordable bet, which assumes ascending bets. If 3 of 5 are
  // affordable, it is (3 - 1) / 4 = 0.5. The maximum with 0 covers a player who can afford none.
  _affordable->SetAmount(std::max(static_cast<float>(count - 1), 0.0f) / last);
}

void TableSettingsPanel::OnSliderMoved(float position) {
  constexpr float Volume = 0.8f;
  const data::BetConfig& bet = _settings->Config()->Bets.at(std::lround(position));
  _amount->SetCurrency({data::Currency::Chips, bet.Bet}, true);
  _sounds->Play(SoundType::BetValueChanged, Volume);
}

void TableSettingsPanel::OnSliderReleased() {
  _settings->SetBet(_settings->Config()->Bets.at(std::lround(_slider->Value())).Bet);
}

Task<> TableSettingsPanel::Play() {
  _settings->LearnToPlay();
  _isGoing = true;
  Refresh();
  // A result of true keeps the button disabled, and false lets the player try again.
  _isGoing = co_await (_callback ? _callback() : _roomActions->Play());
  Refresh();
}

}  // namespace client
