#include "play_panel.h"

#include "data/player_profile_data.h"
#include "runtime/igame_room_actions.h"
#include "services/player/player_profile_service.h"
#include "table_settings_view.h"

namespace client {

PlayPanel::PlayPanel() {
  _settings->Changed.Add(this, &PlayPanel::Refresh);
  _playerProfileService->ProfileUpdated.Add(this, &PlayPanel::ShowAvailable);
  _stake->BetSliderValueChanged.Add(this, [this](std::size_t index) { ShowBet(BetAt(index)); });
  _stake->BetSliderValueSelected.Add(this, [this](std::size_t index) { _settings->SetBet(BetAt(index)); });
  _play->Clicked.Add(this, &PlayPanel::Play);
  Refresh();
}

void PlayPanel::OnCreate() {
  _design->InstantiateVariant<TableSettingsView>(&data::FeaturesConfig::TableSettingsVariant);
}

void PlayPanel::OnEnable() { _playHint->SetActive(_settings->NeedsPlayHint()); }

void PlayPanel::Refresh() {
  const data::LobbyConfig* config = _settings->Config();
  _play->SetInteractable(config && !_isGoing);
  if (config && !config->Bets.empty()) {
    auto bet = std::ranges::find(config->Bets, _settings->Bet(), &data::BetConfig::Bet);
    _stake->SetValues(config->Bets);
    _stake->UpdateSelectedBetIndex(bet - config->Bets.begin());
    ShowAvailable();
  }
  ShowBet(_settings->Bet());
}

void PlayPanel::ShowBet(int bet) { _amount->SetCurrency({data::Currency::Chips, bet}, true); }

void PlayPanel::ShowAvailable() { _stake->UpdateAvailableBets(_playerProfileService->PlayerProfile().Wallet.Chips); }

Task<> PlayPanel::Play() {
  _settings->LearnToPlay();
  _isGoing = true;
  Refresh();
  _isGoing = co_await (_callback ? _callback() : _roomActions->Play());
  Refresh();
}

}  // namespace client
