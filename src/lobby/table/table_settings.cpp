/*
 * Keeps the stored bet and room settings usable under the current lobby config and raises Changed
 * after updating them. Each new config sends the stored bet through ChooseBet, and option changes
 * go through Choose, which may alter further settings. Panels and option views read the result
 * back when Changed is raised.
 */
#include "table_settings.h"

#include "data/player_profile_data.h"
#include "services/anal_service.h"
#include "services/player_profile_service.h"

namespace client {

template <class Game>
void TableSettingsOf<Game>::OnStart() {
  _configsKeeper->LobbyConfigLoaded.Add(this, &TableSettingsOf::OnConfig);
  // Covers a config that was there before the subscription. Without one, OnConfig does nothing.
  OnConfig();
}

template <class Game>
void TableSettingsOf<Game>::OnConfig() {
  if (const data::LobbyConfig* config = Config()) {
    _storage->UpdateBet(ChooseBet(*config, Bet(), _playerProfileService->PlayerProfile().Wallet.Chips));
    Changed.Raise();
  }
}

template <class Game>
typename TableSettingsOf<Game>::RoomSettings TableSettingsOf<Game>::Settings() const {
  const RoomSettings* settings = _storage->SpecificLastRoomSettings();
  return settings ? *settings : RoomSettings();
}

template <class Game>
void TableSettingsOf<Game>::SetBet(int bet) {
  if (bet != Bet()) {
    _storage->UpdateBet(bet);
    Changed.Raise();
  }
}

template <class Game>
std::vector<TableOption> TableSettingsOf<Game>::Options() const {
  const auto* config = _configsKeeper->SpecificLobbyConfig();
  return config ? GetOptions(*config, Settings()) : std::vector<TableOption>();
}

template <class Game>
void TableSettingsOf<Game>::ChooseOption(std::size_t option, int value) {
  if (const auto* config = _configsKeeper->SpecificLobbyConfig()) {
    // Choose works on a copy, so the storage receives the adapted settings in one step.
    RoomSettings settings = Settings();
    Choose(*config, settings, option, value);
    _storage->SetLastRoomSettings(settings);
    _analService->LogLobbyRoomSettingsChanged();
    Changed.Raise();
  }
}

// The member templates are defined in this source file, so each game needs an explicit
// instantiation here.
template class TableSettingsOf<data::QuarnGame>;
template class TableSettingsOf<data::DominoGame>;

}  // namespace client
