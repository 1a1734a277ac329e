#pragma once

#include <concepts>
#include <map>

#include "games.h"

// Settings that are stored on the device. Members that are missing from a file get the defaults below. New players
// start with the values from MakeNewSave.

namespace data {

/// The value of UsedLegacyAccessTokenUserId until the player has signed in with the token of an older client.
constexpr const char* NoLegacyUser = "-1";

enum class PlayerInputTapSettings { None = 0, OneTap = 1, DoubleTap = 2 };

/// The player's settings that all games have in common.
struct PlayerSave {
  std::map<std::string, int> TournamentsCitiesLastSelectedBetsIndex;  // by city id
  bool TableNotificationsDisabled = false;
  data::PlayerInputTapSettings PlayerInputTapSettings = data::PlayerInputTapSettings::None;
  std::optional<std::string> SelectedLanguage;
  std::optional<std::vector<std::string>> RecentSmiles;
  std::optional<std::vector<std::string>> RecentPhrases;
  bool AreRecentCollectionsUnsaved = false;  // not stored on the server yet
  int SoundVolume = 0;                       // from 0 to 100
  bool VibrationEnabled = false;
  int DeviceId = 0;  // for push notifications
  std::string UsedLegacyAccessTokenUserId = NoLegacyUser;
  bool UsedLobbyPlayButton = false;
  bool UsedReadyButton = false;
  bool MadeFirstTurn = false;
  bool AcceptedGlobalChatRules = false;
  std::map<std::string, std::string> UnsavedSettings;  // setting groups not stored on the server yet, by key
  std::int64_t PlayerId = 0;                           // the player who made these settings

  JSON(TournamentsCitiesLastSelectedBetsIndex, TableNotificationsDisabled, PlayerInputTapSettings, SelectedLanguage,
       RecentSmiles, RecentPhrases, AreRecentCollectionsUnsaved, SoundVolume, VibrationEnabled, DeviceId,
       UsedLegacyAccessTokenUserId, UsedLobbyPlayButton, UsedReadyButton, MadeFirstTurn, AcceptedGlobalChatRules,
       UnsavedSettings, PlayerId)
};

template <class Game>
struct PlayerSaveOf : PlayerSave {
  std::optional<RoomSettingsOf<Game>> LastRoomSettings;  // of the last game that the player started

  JSON(Base<PlayerSave>(this), Named("lastRoomSetting", LastRoomSettings))
};

enum class TrumpSortingMode { Left = 0, Right = 1, Normal = 2 };
enum class GenericSortMode { BySuit = 0, ByValue = 1 };
enum class SequenceSortMode { Descending = 0, Ascending = 1 };
enum class ReleaseVisibilityMode { Release = 0, Hand = 1 };

/// How the cards in the player's hand are sorted. If a member is missing from a stored file, its value is 0, so all
/// members must default to 0. New players start with the values from MakeNewSave.
struct PlayerSortSettings {
  data::TrumpSortingMode TrumpSortingMode{};
  data::GenericSortMode GenericSortMode{};
  data::SequenceSortMode SequenceSortMode{};

  JSON(NamedByOptions(TrumpSortingMode), NamedByOptions(GenericSortMode), NamedByOptions(SequenceSortMode))

  bool operator==(const PlayerSortSettings&) const = default;
};

struct QuarnPlayerSave : PlayerSaveOf<QuarnGame> {
  std::optional<data::PlayerSortSettings> PlayerSortSettings;
  data::ReleaseVisibilityMode ReleaseVisibilityMode = data::ReleaseVisibilityMode::Release;
  bool KnowsReleaseVisibility = false;  // has seen the hint about viewing the discard pile

  // Stored by older clients instead of LastRoomSettings. Never changed by this client.
  int LastSelectedSeatsIndex = 0;
  bool LastSelectedRoomPrivacyMode = false;
  std::optional<int> LastSelectedBetIndex;
  int LastSelectedDeckSizeIndex = 0;
  QuarnGameMode LastSelectedQuarnGameMode = QuarnGameMode::ThrowIn;

  JSON(Base<PlayerSaveOf<QuarnGame>>(this), PlayerSortSettings, ReleaseVisibilityMode, KnowsReleaseVisibility,
       LastSelectedSeatsIndex, LastSelectedRoomPrivacyMode, LastSelectedBetIndex, LastSelectedDeckSizeIndex,
       Named("lastSelectedGameMode", LastSelectedQuarnGameMode))
};

/// The settings that the player last chose for a Domino mode.
struct DominoModeSpecificSettings {
  DominoGameMode Mode = DominoGameMode::Classic;
  data::TeamSize TeamSize = data::TeamSize::Solo;
  int Seats = 0;

  JSON(Mode, As<ByName>(TeamSize), Seats)

  bool operator==(const DominoModeSpecificSettings&) const = default;
};

struct DominoPlayerSave : PlayerSaveOf<DominoGame> {
  std::vector<DominoModeSpecificSettings> ModeSettings;  // at most one per mode
  std::optional<std::string> TilesColor;

  JSON(Base<PlayerSaveOf<DominoGame>>(this), ModeSettings, TilesColor)
};

/// Returns the initial settings of a new player.
template <class Save>
Save MakeNewSave() {
  Save save;
  save.PlayerInputTapSettings = PlayerInputTapSettings::OneTap;
  save.SoundVolume = 70;
  if constexpr (std::same_as<Save, QuarnPlayerSave>) {
    save.PlayerSortSettings = {TrumpSortingMode::Right, GenericSortMode::BySuit, SequenceSortMode::Ascending};
  }
  return save;
}

/// Settings of this device, shared by all players.
struct DeviceSave {
  bool TutorialCompleted = false;
  bool LobbyTutorialCompleted = true;  // false while a new player needs the hint: see TutorialProgressManager
  bool GameTableExitTutorialCompleted = true;
  int FontsVersion = 1;
  bool FirstLaunch = false;

  JSON(TutorialCompleted, Named("lobbyPlayAdviceShown", LobbyTutorialCompleted), GameTableExitTutorialCompleted,
       FontsVersion, FirstLaunch)
};

}  // namespace data
