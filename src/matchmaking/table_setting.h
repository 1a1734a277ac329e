#pragma once

#include "data/configs.h"
#include "data/games.h"

namespace client {

class LocalizationService;

/// A table setting, such as the number of players, with its possible values as the player sees them.
struct TableSetting {
  struct Value {
    std::string Symbol{};         // rich text
    std::string NameKey{};        // translation key
    std::optional<int> Number{};  // for counts, GetName appends a plural suffix to NameKey, such as _few
    data::TeamSize TeamSize = data::TeamSize::Solo;  // for numbers of players

    /// True if the symbol is a plain number, as in "3 players". The name then needs a plural form.
    bool IsCount() const { return Number && Symbol == std::to_string(*Number); }

    /// Ignores the symbol, because the same value can have different ones: "2" and "1×1" both mean two players.
    bool operator==(const Value& other) const {
      return NameKey == other.NameKey && Number == other.Number && TeamSize == other.TeamSize;
    }
  };

  std::string TitleKey{};
  std::vector<Value> Values{};
  int ChosenIndex = 0;
  bool IsSegmented = false;  // has few enough values to show them side by side

  bool IsAvailable() const { return !Values.empty(); }  // false if the lobby offers no values
};

// GetSettings returns the settings that the lobby offers. Choose sets a value, and adjusts other settings that conflict
// with it.
std::vector<TableSetting> GetSettings(const data::QuarnLobbyConfig& config,
                                      const data::RoomSettingsOf<data::QuarnGame>& settings);
void Choose(const data::QuarnLobbyConfig& config, data::RoomSettingsOf<data::QuarnGame>& settings,
            std::size_t settingIndex, int valueIndex);

std::vector<TableSetting> GetSettings(const data::DominoLobbyConfig& config,
                                      const data::RoomSettingsOf<data::DominoGame>& settings);
void Choose(const data::DominoLobbyConfig& config, data::RoomSettingsOf<data::DominoGame>& settings,
            std::size_t settingIndex, int valueIndex);

/// Replaces values that the lobby no longer offers. Does not change the bet, because ChooseBet does that.
void ReplaceUnavailableValues(const data::QuarnLobbyConfig& config, data::RoomSettingsOf<data::QuarnGame>& settings);
void ReplaceUnavailableValues(const data::DominoLobbyConfig& config, data::RoomSettingsOf<data::DominoGame>& settings);

/// Returns the main rules of a table. Leaves out the bet and any rules that are the same at all tables.
std::vector<TableSetting::Value> Describe(const data::QuarnSettings& settings, const data::QuarnLobbyConfig* config);
std::vector<TableSetting::Value> Describe(const data::DominoSettings& settings, const data::DominoLobbyConfig* config);

/// Returns all rules of a game. Used for the tournaments of a city.
std::vector<TableSetting::Value> DescribeAll(const data::QuarnSettings& settings);

// GetName returns only the name of a value, as in "players". ToText returns its full text, as in "3 players".
std::string GetName(const TableSetting::Value& value, const LocalizationService& localization);
std::string ToText(const TableSetting::Value& value, const LocalizationService& localization);
std::string ToText(const std::vector<TableSetting::Value>& values, const LocalizationService& localization);

/// Returns `previousBet` if it is still offered. Otherwise, returns the next higher bet. If the player can't afford
/// that one, returns the highest bet that they can afford, or the default bet if they can't afford any.
int ChooseBet(const data::LobbyConfig& config, int previousBet, std::int64_t chips);

}  // namespace client
