/*
 * Looks up display presets by key and converts colours between text and channel values. The
 * lookups share one linear search that returns the first match, and differ in what an unknown key
 * gives: a default preset, the first table, null or std::nullopt. Returned references and pointers
 * lead into the preset lists or their defaults, so they are valid only while those stay unchanged.
 */
#include "presets.h"

#include <algorithm>
#include <charconv>
#include <cmath>

#include "engine/core/text.h"
#include "tournaments.h"

namespace data {

namespace {

/// Uses a linear search, which is fast enough for a few presets.
template <class T>
const T* Find(const std::vector<T>& presets, std::string T::* key, std::string_view value) {
  auto found = std::ranges::find(presets, value, key);
  return found == presets.end() ? nullptr : &*found;
}

// Returns `fallback` itself, not a copy, so callers must pass an object that outlives the result,
// such as a member.
template <class T>
const T& FindOr(const std::vector<T>& presets, std::string T::* key, std::string_view value, const T& fallback) {
  const T* found = Find(presets, key, value);
  return found ? *found : fallback;
}

}  // namespace

void HexColour::Read(const json::Reader& reader, draw::Colour& colour) {
  constexpr std::size_t OpaqueSize = std::string_view("#FFC84A").size();
  constexpr std::size_t FullSize = std::string_view("#FFC84AFF").size();
  std::string text(reader.GetText());
  bool isOpaque = text.size() == OpaqueSize;
  // Both forms continue as eight digits: "#FFC84A" becomes "#FFC84AFF", which splits into the
  // colour FFC84A and an alpha of 255 / 255 = 1.
  if (isOpaque) {
    text += "FF";
  }
  const char* end = text.data() + text.size();
  std::uint32_t value = 0;
  // The size is checked first, so that text[0] and text[1] exist. Parsing must reach the end,
  // which rejects text with a non-hex character in it. Eight digits just fill the 32 bits.
  bool isHex = text.size() == FullSize && text[0] == '#' && std::from_chars(&text[1], end, value, 16).ptr == end;
  if (!isHex) {
    reader.Fail("expected a colour");
  }
  colour = draw::Rgb(value >> 8, static_cast<float>(value & 255) / 255);
}

void HexColour::Write(json::Writer& writer, const draw::Colour& colour) {
  std::string text = "#";
  // Writes the alpha value even if the colour is opaque. Channels must be from 0 to 1, because the
  // digits are looked up by value: 128 gives 8 and 0, so "80".
  for (float channel : {colour.r, colour.g, colour.b, colour.a}) {
    auto value = static_cast<int>(std::lround(channel * 255));
    text += "0123456789ABCDEF"[value / 16];
    text += "0123456789ABCDEF"[value % 16];
  }
  writer.AddText(text);
}

const ResultPreset& ResultsPresets::GetResultPresetOrDefault(std::string_view key) const {
  return FindOr(Presets, &ResultPreset::ErrorKey, key, DefaultPreset);
}

std::optional<LogPriority> LogPriorityPresets::TryGetErrorPriority(std::string_view errorKey) const {
  const LogPriorityPreset* preset = Find(Presets, &LogPriorityPreset::ErrorKey, errorKey);
  return preset ? std::optional(preset->Priority) : std::nullopt;
}

const TablePreset& GamePresets::GetTablePreset(std::string_view key) const {
  // at(0) is evaluated before the search, so an empty list throws std::out_of_range whatever the
  // key.
  return FindOr(TablePresets, &TablePreset::Key, key, TablePresets.at(0));
}

std::optional<draw::Colour> ColorPresets::TryGetColorPreset(std::string_view colorKey) const {
  const ColorPreset* preset = Find(Colors, &ColorPreset::Key, colorKey);
  return preset ? std::optional(preset->Color) : std::nullopt;
}

const LeaguePreset& LeaguesPresets::GetLeaguePreset(std::string_view leagueId) const {
  return FindOr(Presets, &LeaguePreset::LeagueId, leagueId, DefaultPreset);
}

const StatusPreset& StatusPresets::GetStatusPresetOrDefault(std::string_view statusId) const {
  std::string id(statusId);
  // Stored ids are in lower case, so the argument is converted to match them. The lambda takes
  // unsigned char because std::tolower is undefined for negative values.
  std::ranges::transform(id, id.begin(), [](unsigned char c) { return static_cast<char>(std::tolower(c)); });
  return FindOr(Statuses, &StatusPreset::StatusId, id, DefaultPreset);
}

const CityPreset* TournamentPresets::GetCityPresetOrDefault(std::string_view cityId) const {
  return Find(CityPresets, &CityPreset::CityId, cityId);
}

const TrophyPreset* TournamentPresets::FindTrophy(std::string_view cityId, int trophyTier) const {
  const CityPreset* city = GetCityPresetOrDefault(cityId);
  // Tiers start with 1 and the list with 0: with three trophies, tier 3 is element 2, while tiers
  // 0 and 4 give null.
  bool exists = city && trophyTier >= 1 && trophyTier <= static_cast<int>(city->Trophies.size());
  return exists ? &city->Trophies[static_cast<std::size_t>(trophyTier) - 1] : nullptr;
}

const TrophyPreset& TournamentPresets::GetTrophyOrDefaultPreset(std::string_view cityId, int trophyTier) const {
  const TrophyPreset* trophy = FindTrophy(cityId, trophyTier);
  return trophy ? *trophy : DefaultTrophy;
}

const TrophyPreset& TournamentPresets::GetTrophyOrDefaultPreset(const Trophy& trophy) const {
  // A trophy without a tier is shown as tier 1 of its city.
  return GetTrophyOrDefaultPreset(trophy.CityId, trophy.TrophyTier.value_or(1));
}

}  // namespace data
