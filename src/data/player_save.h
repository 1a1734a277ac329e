#pragma once

#include <concepts>
#include <map>

#include "games.h"

// What the client keeps on the device. Where a file lacks a member, it gets the value that stands beside it. What new
// players begin with stands in MakeNewSave.

namespace data {

/// Stands where the token of an older client has led to nobody yet, so that it may be tried.
constexpr const char* NoLegacyUser = "-1";

enum class PlayerInputTapSettings { None = 0, OneTap = 1, DoubleTap = 2 };

/// What the player has chosen, whatever is played.
struct PlayerSave {
  std::map<std::string, int> TournamentsCitiesLastSelectedBetsIndex;  // by the city
  bool TableNotificationsDisabled = false;
  data::PlayerInputTapSettings PlayerInputTapSettings = data::PlayerInputTapSettings::None;
  std::optional<std::string> SelectedLanguage;
  std::optional<std::vector<std::string>> RecentSmiles;
  std::optional<std::vector<std::string>> RecentPhrases;
  bool AreRecentCollectionsUnsaved = false;  // the server lacks them
  int SoundVolume = 0;                       // up to 100
  bool VibrationEnabled = false;
  int DeviceId = 0;  // by which the server pushes
  std::string UsedLegacyAccessTokenUserId = NoLegacyUser;
  bool UsedLobbyPlayButton = false;
  bool UsedReadyButton = false;
  bool MadeFirstTurn = false;
  bool AcceptedGlobalChatRules = false;
  std::map<std::string, std::string> UnsavedSettings;  // groups that the server lacks, by their keys
  std::int64_t PlayerId = 0;                           // whose choices these are

  JSON(TournamentsCitiesLastSelectedBetsIndex, TableNotificationsDisabled, PlayerInputTapSettings, SelectedLanguage,
       RecentSmiles, RecentPhrases, AreRecentCollectionsUnsaved, SoundVolume, VibrationEnabled, DeviceId,
       UsedLegacyAccessTokenUserId, UsedLobbyPlayButton, UsedReadyButton, MadeFirstTurn, AcceptedGlobalChatRules,
       UnsavedSettings, PlayerId)
};

template <class Game>
struct PlayerSaveOf : PlayerSave {
  std::optional<RoomSettingsOf<Game>> LastRoomSettings;  // with which the player has last begun to play

  JSON(Base<PlayerSave>(this), Named("lastRoomSetting", LastRoomSettings))
};

enum class TrumpSortingMode { Left = 0, Right = 1, Normal = 2 };
enum class GenericSortMode { BySuit = 0, ByValue = 1 };
enum class SequenceSortMode { Descending = 0, Ascending = 1 };
enum class ReleaseVisibilityMode { Release = 0, Hand = 1 };

/// How the cards in the hand are sorted. What new players begin with stands in MakeNewSave; these are 0, as stored
/// files mean it that lack them.
struct PlayerSortSettings {
  data::TrumpSortingMode TrumpSortingMode{};
  data::GenericSortMode GenericSortMode{};
  data::SequenceSortMode SequenceSortMode{};

  JSON(ByRule(TrumpSortingMode), ByRule(GenericSortMode), ByRule(SequenceSortMode))

  bool operator==(const PlayerSortSettings&) const = default;
};

struct QuarnPlayerSave : PlayerSaveOf<QuarnGame> {
  std::optional<data::PlayerSortSettings> PlayerSortSettings;
  data::ReleaseVisibilityMode ReleaseVisibilityMode = data::ReleaseVisibilityMode::Release;
  bool KnowsReleaseVisibility = false;  // has been told what is sold

  // What older clients have kept instead of the last room settings. They are read alone.
  int LastSelectedSeatsIndex = 0;
  bool LastSelectedRoomPrivacyMode = false;
  std::optional<int> LastSelectedBetIndex;
  int LastSelectedDeckSizeIndex = 0;
  QuarnGameMode LastSelectedQuarnGameMode = QuarnGameMode::ThrowIn;

  JSON(Base<PlayerSaveOf<QuarnGame>>(this), PlayerSortSettings, ReleaseVisibilityMode, KnowsReleaseVisibility,
       LastSelectedSeatsIndex, LastSelectedRoomPrivacyMode, LastSelectedBetIndex, LastSelectedDeckSizeIndex,
       Named("lastSelectedGameMode", LastSelectedQuarnGameMode))
};

/// What was last chosen for a mode of Domino.
struct DominoModeSpecificSettings {
  DominoGameMode Mode = DominoGameMode::Classic;
  data::TeamSize TeamSize = data::TeamSize::Solo;
  int Seats = 0;

  JSON(Mode, As<ByName>(TeamSize), Seats)

  bool operator==(const DominoModeSpecificSettings&) const = default;
};

struct DominoPlayerSave : PlayerSaveOf<DominoGame> {
  std::vector<DominoModeSpecificSettings> ModeSettings;  // one for a mode at the most
  std::optional<std::string> TilesColor;

  JSON(Base<PlayerSaveOf<DominoGame>>(this), ModeSettings, TilesColor)
};

/// What a new player begins with.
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

/// What does not depend on the player.
struct DeviceSave {
  bool TutorialCompleted = false;
  bool LobbyTutorialCompleted = true;
  bool GameTableExitTutorialCompleted = true;
  int FontsVersion = 1;
  bool FirstLaunch = false;

  JSON(TutorialCompleted, Named("lobbyPlayAdviceShown", LobbyTutorialCompleted), GameTableExitTutorialCompleted,
       FontsVersion, FirstLaunch)
};

}  // namespace data
