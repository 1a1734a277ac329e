#include "play_panel.h"

#include "data/player_profile_data.h"
#include "runtime/igame_room_actions.h"
#include "services/player/player_profile_service.h"
#include "table_settings_view.h"

namespace client {

PlayPanel::PlayPanel() {
  _settings->Changed.Add(this, &PlayPanel::Refresh);
  _playerProfileService->ProfileUpdated.Add(this, &PlayPanel::UpdateAvailableBets);
  _betSlider->BetSliderValueChanged.Add(this, [this](std::size_t index) { ShowBet(BetAt(index)); });
  _betSlider->BetSliderValueSelected.Add(this, [this](std::size_t index) { _settings->SetBet(BetAt(index)); });
  _playButton->Clicked.Add(this, &PlayPanel::Play);
  Refresh();
}

void PlayPanel::OnCreate() {
  // The view needs no further setup, because it connects itself to the settings.
  _design->InstantiateVariant<TableSettingsView>(&data::FeaturesConfig::TableSettingsVariant);
}

void PlayPanel::OnEnable() { _playHint->SetActive(_settings->NeedsPlayHint()); }

void PlayPanel::Refresh() {
  const data::LobbyConfig* config = _settings->Config();
  _playButton->SetInteractable(config && _canPlay);
  if (config && !config->Bets.empty()) {
    // Always finds the bet, because TableSettings replaces bets that are no longer offered.
    auto selectedBet = std::ranges::find(config->Bets, _settings->Bet(), &data::BetConfig::Bet);
    _betSlider->SetValues(config->Bets);
    _betSlider->UpdateSelectedBetIndex(selectedBet - config->Bets.begin());
    UpdateAvailableBets();
  }
  ShowBet(_settings->Bet());
}

void PlayPanel::ShowBet(int bet) { _amount->SetCurrency({data::Currency::Chips, bet}); }

void PlayPanel::UpdateAvailableBets() {
  _betSlider->UpdateAvailableBets(_playerProfileService->PlayerProfile().Wallet.Chips);
}

Task<> PlayPanel::Play() {
  _settings->DismissPlayHint();
  _canPlay = false;
  Refresh();
  OperationResult result = co_await (_playOverride ? _playOverride() : _roomActions->Play());
  _canPlay = !result.Success;  // after a success, the lobby closes, and this panel with it
  Refresh();
}

}  // namespace client
