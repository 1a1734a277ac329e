/*
 * Reads and writes the player's bet and rules in the player storage, without a copy of its own. To
 * change rules, it edits a copy of the stored settings and lets AdjustAndSave write it back.
 * Changed is raised only after that, so that listeners read the new state. Until the lobby
 * configuration has loaded, All returns an empty list and Choose does nothing.
 */
#include "table_settings.h"

#include "data/player_profile_data.h"
#include "services/analytics/anal_service.h"
#include "services/player/player_profile_service.h"
#include "services/saves/client_settings_service.h"
#include "services/saves/player_storage_service.h"

namespace client {

template <class Game>
void TableSettingsOf<Game>::OnStart() {
  _configsKeeper->LobbyConfigLoaded.Add(this, &TableSettingsOf::OnLobbyConfigLoaded);
  OnLobbyConfigLoaded();  // the configuration may have loaded already
}

template <class Game>
void TableSettingsOf<Game>::OnLobbyConfigLoaded() {
  if (const auto* config = _configsKeeper->SpecificLobbyConfig()) {
    RoomSettings settings = Settings();
    ReplaceUnavailableValues(*config, settings);
    settings.Bet = ChooseBet(*config, settings.Bet, _playerProfileService->PlayerProfile().Wallet.Chips);
    AdjustAndSave(settings);
    Changed.Raise();
  }
}

template <class Game>
typename TableSettingsOf<Game>::RoomSettings TableSettingsOf<Game>::Settings() const {
  const RoomSettings* settings = _playerStorage->SpecificLastRoomSettings();
  // Returns a copy, so edits have no effect until they are saved.
  return settings ? *settings : RoomSettings();
}

template <class Game>
void TableSettingsOf<Game>::SetBet(int bet) {
  // Choosing the same bet again neither writes to the storage nor raises Changed.
  if (bet != Bet()) {
    _playerStorage->UpdateBet(bet);
    Changed.Raise();
  }
}

template <class Game>
std::vector<TableSetting> TableSettingsOf<Game>::All() const {
  const auto* config = _configsKeeper->SpecificLobbyConfig();
  return config ? GetSettings(*config, Settings()) : std::vector<TableSetting>();
}

template <class Game>
void TableSettingsOf<Game>::Choose(std::size_t settingIndex, int valueIndex) {
  if (const auto* config = _configsKeeper->SpecificLobbyConfig()) {
    RoomSettings settings = Settings();
    // Needs the qualifier, because the member function Choose hides the free one here.
    client::Choose(*config, settings, settingIndex, valueIndex);
    AdjustAndSave(settings);
    _analytics->LogLobbyRoomSettingsChanged();
    Changed.Raise();
  }
}

/// In Domino, a new mode gets the table size that the player last chose for it.
template <class Game>
void TableSettingsOf<Game>::AdjustAndSave(RoomSettings settings) {
  if constexpr (std::same_as<Game, data::DominoGame>) {
    data::DominoSettings& game = settings.SpecificGameSettings;
    // Settings() still returns the stored mode here, because the new settings are saved last. If
    // they were saved first, the modes would always match and the table size would not be
    // replaced.
    bool hasModeChanged = game.Mode != Settings().SpecificGameSettings.Mode;
    if (hasModeChanged) {
      // Both callers have already checked that the configuration is not null.
      const data::DominoLobbyConfig& config = *_configsKeeper->SpecificLobbyConfig();
      data::DominoModeSpecificSettings lastTable = _playerStorage->GetModeSpecificSettings(game.Mode, config);
      game.Seats = lastTable.Seats;
      game.TeamSize = lastTable.TeamSize;
      ReplaceUnavailableValues(config, settings);  // the lobby may no longer offer this table size
    }
    // Also runs if the mode is the same, so that a new table size is remembered for that mode and
    // comes back after a switch to another mode and back.
    _playerStorage->SetModeSpecificSettings({.Mode = game.Mode, .TeamSize = game.TeamSize, .Seats = game.Seats});
  }
  _playerStorage->SetLastRoomSettings(settings);
}

template <class Game>
bool TableSettingsOf<Game>::NeedsPlayHint() const {
  // Always false for Quarn.
  return std::same_as<Game, data::DominoGame> && !_playerStorage->PlayerSave().UsedLobbyPlayButton;
}

template <class Game>
void TableSettingsOf<Game>::DismissPlayHint() {
  _playerStorage->Set(&data::PlayerSave::UsedLobbyPlayButton, true);
  // The service is injected as optional, so it can be absent.
  if (_dominoSettings) {
    Start(_dominoSettings->SaveTutorialProgress());
  }
}

// The templates are defined in this source file, so other files can link only to the versions
// instantiated here.
template class TableSettingsOf<data::QuarnGame>;
template class TableSettingsOf<data::DominoGame>;

}  // namespace client
