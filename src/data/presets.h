#pragma once

#include <map>

#include "engine/draw/canvas.h"
#include "engine/json/json.h"

// Presets define how the client shows things that the server identifies only by a key, such as leagues and errors. They
// are stored in the assets and refer to pictures by name.

namespace data {

struct Trophy;

/// Reads and writes a colour as text: #FFC84A or, with an alpha value, #FFC84A80.
struct HexColour {
  static void Read(const json::Reader& reader, draw::Colour& colour);
  static void Write(json::Writer& writer, const draw::Colour& colour);
};

enum class ErrorSeverity { Error = 0, Warning = 1, Success = 2, Info = 3, Ignore = 4 };

/// How the result of an action is shown to the player.
struct ResultPreset {
  std::string ErrorKey;
  ErrorSeverity Severity = ErrorSeverity::Error;
  std::string TextKey;

  JSON(ErrorKey, As<ByName>(Severity), TextKey)
};

struct ResultsPresets {
  ResultPreset DefaultPreset;
  std::vector<ResultPreset> Presets;

  JSON(DefaultPreset, Presets)

  const ResultPreset& GetResultPresetOrDefault(std::string_view key) const;
};

enum class LogPriority { Error = 0, Warning = 1, Info = 2, Ignore = 3 };

struct LogPriorityPreset {
  std::string ErrorKey;
  LogPriority Priority = LogPriority::Error;

  JSON(ErrorKey, As<ByName>(Priority))
};

/// The log priority of each server error.
struct LogPriorityPresets {
  std::vector<LogPriorityPreset> Presets;

  JSON(Presets)

  std::optional<LogPriority> TryGetErrorPriority(std::string_view errorKey) const;
};

/// The look of a table. `Key` is the colour group of its bet or, in a tournament, the id of its city.
struct TablePreset {
  std::string Key;
  draw::Colour BackgroundColor;
  draw::Colour TableGlowColor;
  std::string TableSprite;
  draw::Colour WaitingColor;  // start of the gradient on the waiting screen
  draw::Colour WaitingEndColor;
  draw::Colour HeaderTextColor;
  draw::Colour HeaderDarkerTextColor;
  draw::Colour HeaderBackgroundColor;
  std::string CardTexture;
  draw::Colour WidgetColor;  // in the lobby
  draw::Colour WidgetGlowColor;

  JSON(Key, As<HexColour>(BackgroundColor), As<HexColour>(TableGlowColor), TableSprite, As<HexColour>(WaitingColor),
       As<HexColour>(WaitingEndColor), As<HexColour>(HeaderTextColor), As<HexColour>(HeaderDarkerTextColor),
       As<HexColour>(HeaderBackgroundColor), CardTexture, As<HexColour>(WidgetColor), As<HexColour>(WidgetGlowColor))
};

struct GamePresets {
  std::vector<TablePreset> TablePresets;

  JSON(TablePresets)

  /// Returns the first preset if the key is unknown.
  const TablePreset& GetTablePreset(std::string_view key) const;
};

struct ColorPreset {
  std::string Key;
  draw::Colour Color;

  JSON(Key, As<HexColour>(Color))
};

struct ColorPresets {
  std::vector<ColorPreset> Colors;

  JSON(Colors)

  std::optional<draw::Colour> TryGetColorPreset(std::string_view colorKey) const;
};

/// Refers to a colour in ColorPresets by its key.
struct ColorFromPreset {
  std::string ColorKey;

  /// Returns a transparent colour if the key is unknown.
  draw::Colour Color(const ColorPresets& presets) const {
    return presets.TryGetColorPreset(ColorKey).value_or(draw::Colour());
  }
};

inline void Read(const json::Reader& reader, ColorFromPreset& color) { json::Read(reader, color.ColorKey); }
inline void Write(json::Writer& writer, const ColorFromPreset& color) { json::Write(writer, color.ColorKey); }

struct LeaguePreset {
  std::string LeagueId;
  std::string ImageMedium;
  std::string NameKey;
  draw::Colour Color;

  JSON(LeagueId, ImageMedium, NameKey, As<HexColour>(Color))
};

struct LeaguesPresets {
  LeaguePreset DefaultPreset;
  std::vector<LeaguePreset> Presets;

  JSON(DefaultPreset, Presets)

  const LeaguePreset& GetLeaguePreset(std::string_view leagueId) const;  // returns DefaultPreset if the id is unknown
};

struct StatusPreset {
  std::string StatusId;  // in lower case
  std::string StatusNameLocalizationKey;
  std::string StatusRewardTitleLocalizationKey;

  JSON(StatusId, StatusNameLocalizationKey, StatusRewardTitleLocalizationKey)
};

struct StatusPresets {
  StatusPreset DefaultPreset;
  std::vector<StatusPreset> Statuses;

  JSON(DefaultPreset, Statuses)

  const StatusPreset& GetStatusPresetOrDefault(std::string_view statusId) const;
};

struct TrophyPreset {
  ColorFromPreset GlowColor;
  std::string TrophySprite;
  std::string EffectPrefab;  // name of a template, or empty

  JSON(GlowColor, TrophySprite, EffectPrefab)
};

struct CityColors {
  draw::Colour BorderColor;
  draw::Colour GlowColor;
  draw::Colour LogoColor;
  draw::Colour HeaderColor;
  draw::Colour BackgroundGradient1;
  draw::Colour BackgroundGradient2;
  draw::Colour TitleGradient1;
  draw::Colour TitleGradient2;
  std::string CityLogo;  // an emoji

  JSON(As<HexColour>(BorderColor), As<HexColour>(GlowColor), As<HexColour>(LogoColor), As<HexColour>(HeaderColor),
       As<HexColour>(BackgroundGradient1), As<HexColour>(BackgroundGradient2), As<HexColour>(TitleGradient1),
       As<HexColour>(TitleGradient2), CityLogo)
};

struct CityTexts {
  std::string SelectTrophyKey = "ui.modal.button.my_trophies_select";
  std::string DeselectTrophyKey = "ui.modal.button.my_trophies_deselect";
  std::string TrophyWithLevelKey = "decor.name.ring_with_level";

  JSON(SelectTrophyKey, DeselectTrophyKey, TrophyWithLevelKey)
};

struct CityGallery {
  int TrophyTier1 = 0;
  int TrophyTier2 = 0;
  int TrophyTier3 = 0;
  std::string Photo;  // an emoji

  JSON(TrophyTier1, TrophyTier2, TrophyTier3, Photo)
};

struct CityPreset {
  std::string CityId;
  std::string CityNameKey;
  std::vector<TrophyPreset> Trophies;  // starting with tier 1
  CityColors Colors;
  CityTexts Texts;
  CityGallery Gallery;

  JSON(CityId, CityNameKey, Trophies, Colors, Texts, Gallery)
};

struct TournamentPresets {
  std::vector<CityPreset> CityPresets;
  TrophyPreset DefaultTrophy;

  JSON(CityPresets, DefaultTrophy)

  /// Returns null, not a default, if the city is unknown.
  const CityPreset* GetCityPresetOrDefault(std::string_view cityId) const;

  const TrophyPreset* FindTrophy(std::string_view cityId, int trophyTier) const;  // null if there is none
  const TrophyPreset& GetTrophyOrDefaultPreset(std::string_view cityId, int trophyTier) const;
  const TrophyPreset& GetTrophyOrDefaultPreset(const Trophy& trophy) const;
};

}  // namespace data
