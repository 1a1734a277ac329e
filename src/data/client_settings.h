/*
 * Defines the settings groups as plain structs that convert to and from JSON. Each group carries
 * its own key as a field and writes it into the JSON along with the values. The initializers are
 * the settings of a player who has nothing stored for that group.
 */
#pragma once

#include "player_save.h"

// Settings that are synchronized between the player's devices. They are divided into groups, each of which the server
// stores as JSON under a key.

namespace data {

struct PlayerClientSettingsResponse {
  std::string Data;  // JSON, or empty if nothing is stored
  std::optional<std::int64_t> LastModified;

  JSON(Data, LastModified)
};

struct SoundClientSettings {
  int SoundVolume = 0;
  // Identifies the stored group, so after a change to this text, settings saved under the old key
  // would no longer be found.
  std::string Key = "unity_sound";

  JSON(SoundVolume, Named("Key", Key))
};

struct RecentCollectionsSettings {
  std::vector<std::string> RecentSmiles;
  std::vector<std::string> RecentPhrases;
  std::string Key = "unity_collections";

  JSON(RecentSmiles, RecentPhrases, Named("Key", Key))
};

struct AppearanceClientSettings {
  std::string Language;
  std::string Key = "unity_appearance";

  JSON(Language, Named("Key", Key))
};

struct QuarnGameClientSettings {
  GenericSortMode HandSorting = GenericSortMode::BySuit;
  TrumpSortingMode HandTrumpCardsPos = TrumpSortingMode::Left;
  PlayerInputTapSettings TapSettings = PlayerInputTapSettings::None;
  SequenceSortMode SequenceSorting = SequenceSortMode::Descending;
  ReleaseVisibilityMode ReleaseCardsVisibilityMode = ReleaseVisibilityMode::Release;
  std::string Key = "unity_game";

  JSON(HandSorting, HandTrumpCardsPos, TapSettings, SequenceSorting, ReleaseCardsVisibilityMode, Named("Key", Key))
};

// Has its own key, so TapSettings here is independent of the field with the same name in
// QuarnGameClientSettings.
struct DominoGameClientSettings {
  PlayerInputTapSettings TapSettings = PlayerInputTapSettings::None;
  std::string TilesColor = "black";
  std::string Key = "unity_domino_game";

  JSON(TapSettings, TilesColor, Named("Key", Key))
};

// Without stored data, all steps count as not done yet.
struct TutorialClientSettings {
  bool UsedLobbyPlayButton = false;
  bool UsedReadyButton = false;
  bool MadeFirstTurn = false;
  std::string Key = "unity_tutorial";

  JSON(UsedLobbyPlayButton, UsedReadyButton, MadeFirstTurn, Named("Key", Key))
};

}  // namespace data
