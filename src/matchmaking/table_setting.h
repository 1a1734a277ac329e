#pragma once

#include "data/configs.h"
#include "data/games.h"

namespace client {

class LocalizationService;

/// A setting of a table, with its possible values as the player sees them.
struct TableSetting {
  struct Value {
    std::string Symbol{};         // rich text
    std::string NameKey{};        // translation key
    std::optional<int> Number{};  // for counts, GetName appends a plural suffix to NameKey, such as _few

    /// False for symbols such as "1×1", whose name has no plural forms.
    bool IsCount() const { return Number && Symbol == std::to_string(*Number); }

    /// Ignores the symbol, because two players can also be written as 1×1.
    bool operator==(const Value& other) const { return NameKey == other.NameKey && Number == other.Number; }
  };

  std::string TitleKey{};
  std::vector<Value> Values{};
  int ChosenIndex = 0;
  bool IsSegmented = false;  // has few enough values to show them side by side

  bool IsAvailable() const { return !Values.empty(); }  // false if the lobby offers no values
};

// GetSettings returns what the lobby offers. Choose sets a value, and adjusts other settings that conflict with it.
std::vector<TableSetting> GetSettings(const data::QuarnLobbyConfig& config,
                                      const data::RoomSettingsOf<data::QuarnGame>& settings);
void Choose(const data::QuarnLobbyConfig& config, data::RoomSettingsOf<data::QuarnGame>& settings,
            std::size_t settingIndex, int valueIndex);

std::vector<TableSetting> GetSettings(const data::DominoLobbyConfig& config,
                                      const data::RoomSettingsOf<data::DominoGame>& settings);
void Choose(const data::DominoLobbyConfig& config, data::RoomSettingsOf<data::DominoGame>& settings,
            std::size_t settingIndex, int valueIndex);

/// Replaces values that the lobby no longer offers. Leaves the bet as it is; see ChooseBet.
void ReplaceUnavailable(const data::QuarnLobbyConfig& config, data::RoomSettingsOf<data::QuarnGame>& settings);
void ReplaceUnavailable(const data::DominoLobbyConfig& config, data::RoomSettingsOf<data::DominoGame>& settings);

/// Returns the main rules of a table, without the bet and without rules that are the same at all tables.
std::vector<TableSetting::Value> Describe(const data::QuarnSettings& settings, const data::QuarnLobbyConfig* config);
std::vector<TableSetting::Value> Describe(const data::DominoSettings& settings, const data::DominoLobbyConfig* config);

/// Returns all rules of a game, as shown for a city.
std::vector<TableSetting::Value> DescribeAll(const data::QuarnSettings& settings);

// GetName returns only the name of a value, as in "players". ToText returns its full text, as in "3 players".
std::string GetName(const TableSetting::Value& value, const LocalizationService& localization);
std::string ToText(const TableSetting::Value& value, const LocalizationService& localization);
std::string ToText(const std::vector<TableSetting::Value>& values, const LocalizationService& localization);

/// Returns `lastBet` if it is still offered. Otherwise returns the next higher bet if the player can afford it, or else
/// the highest bet that they can afford, or else the default.
int ChooseBet(const data::LobbyConfig& config, int lastBet, std::int64_t chips);

}  // namespace client
