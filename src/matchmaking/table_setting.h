#pragma once

#include "data/configs.h"
#include "data/games.h"

namespace client {

class LocalizationService;

/// Something to choose for a table, with its values as the player sees them.
struct TableSetting {
  struct Value {
    std::string Sign{};           // rich text
    std::string NameKey{};        // of a text
    std::optional<int> Number{};  // which the text goes with: its key ends with _one, _few, _many or _other then

    /// "1×1" is no number that its name could go with.
    bool IsCount() const { return Number && Sign == std::to_string(*Number); }

    /// However it is written: two players are also 1×1.
    bool operator==(const Value& other) const { return NameKey == other.NameKey && Number == other.Number; }
  };

  std::string TitleKey{};
  std::vector<Value> Values{};
  int Chosen = 0;
  bool IsSwitch = false;  // its few values are best seen side by side

  bool IsThere() const { return !Values.empty(); }  // the lobby may offer none
};

// What a lobby offers, and what becomes of the settings when the player chooses a value: what does not go with it
// follows.
std::vector<TableSetting> GetSettings(const data::QuarnLobbyConfig& config,
                                      const data::RoomSettingsOf<data::QuarnGame>& settings);
void Choose(const data::QuarnLobbyConfig& config, data::RoomSettingsOf<data::QuarnGame>& settings, std::size_t setting,
            int value);

std::vector<TableSetting> GetSettings(const data::DominoLobbyConfig& config,
                                      const data::RoomSettingsOf<data::DominoGame>& settings);
void Choose(const data::DominoLobbyConfig& config, data::RoomSettingsOf<data::DominoGame>& settings,
            std::size_t setting, int value);

/// Replaces what a lobby no longer offers. Only the stake stays as it is; see ChooseBet.
void Correct(const data::QuarnLobbyConfig& config, data::RoomSettingsOf<data::QuarnGame>& settings);
void Correct(const data::DominoLobbyConfig& config, data::RoomSettingsOf<data::DominoGame>& settings);

/// What matters most, without the stake and without what is the same at all tables of the lobby.
std::vector<TableSetting::Value> Describe(const data::QuarnSettings& settings, const data::QuarnLobbyConfig* config);
std::vector<TableSetting::Value> Describe(const data::DominoSettings& settings, const data::DominoLobbyConfig* config);

/// All rules of a game, as a city shows them.
std::vector<TableSetting::Value> DescribeAll(const data::QuarnSettings& settings);

// The name of a value, and all that there is to say of it or of several.
std::string GetName(const TableSetting::Value& value, const LocalizationService& localization);
std::string ToText(const TableSetting::Value& value, const LocalizationService& localization);
std::string ToText(const std::vector<TableSetting::Value>& values, const LocalizationService& localization);

/// The stake for a player who last played for one that is no longer offered: the next higher one if the player has as
/// much, else the highest that the player has, else the default.
int ChooseBet(const data::LobbyConfig& config, int lastBet, std::int64_t chips);

}  // namespace client
