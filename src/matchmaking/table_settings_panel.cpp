/*
 * Lets the player pick a bet and start a game. Changes in the settings object redraw the slider,
 * the amount and the play button through Refresh, while a moving slider only previews an amount
 * until a selection writes the bet back to the settings.
 */
#include "table_settings_panel.h"

#include "data/player_profile_data.h"
#include "runtime/igame_room_actions.h"
#include "services/player/player_profile_service.h"
#include "table_settings_view.h"

namespace client {

TableSettingsPanel::TableSettingsPanel() {
  _settings->Changed.Add(this, &TableSettingsPanel::Refresh);
  _playerProfileService->ProfileUpdated.Add(this, &TableSettingsPanel::ShowAvailable);
  _stake->BetSliderValueChanged.Add(this, [this](std::size_t index) { ShowBet(BetAt(index)); });
  _stake->BetSliderValueSelected.Add(this, [this](std::size_t index) { _settings->SetBet(BetAt(index)); });
  _play->Clicked.Add(this, &TableSettingsPanel::Play);
  Refresh();
}

void TableSettingsPanel::OnCreate() {
  _design->InstantiateVariant<TableSettingsView>(&data::FeaturesConfig::TableSettingsVariant);
}

void TableSettingsPanel::OnEnable() { _playHint->SetActive(_settings->NeedsPlayHint()); }

void TableSettingsPanel::Refresh() {
  const data::LobbyConfig* config = _settings->Config();
  _play->SetInteractable(config && !_isGoing);
  if (config && !config->Bets.empty()) {
    // The position in the same list that the slider receives. With bets of 100, 200 and 500 and a
    // chosen bet of 200, the index is 1.
    auto bet = std::ranges::find(config->Bets, _settings->Bet(), &data::BetConfig::Bet);
    _stake->SetValues(config->Bets);
    _stake->UpdateSelectedBetIndex(bet - config->Bets.begin());
    ShowAvailable();
  }
  ShowBet(_settings->Bet());
}

void TableSettingsPanel::ShowBet(int bet) { _amount->SetCurrency({data::Currency::Chips, bet}, true); }

void TableSettingsPanel::ShowAvailable() {
  _stake->UpdateAvailableBets(_playerProfileService->PlayerProfile().Wallet.Chips);
}

Task<> TableSettingsPanel::Play() {
  _settings->LearnToPlay();
  _isGoing = true;
  Refresh();
  // The button stays disabled during the wait. A result of true keeps it disabled afterwards, and
  // false enables it again. A callback, if set, replaces the normal way to play.
  _isGoing = co_await (_callback ? _callback() : _roomActions->Play());
  Refresh();
}

}  // namespace client
