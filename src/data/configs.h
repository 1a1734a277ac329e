/*
 * Holds the settings that the client reads from JSON, from legal texts and feature flags to the
 * lobby options of each game. The config structs pair plain fields with a JSON list, so a new
 * field has to be added in both places. Quarn and Domino lobbies extend a common base that carries
 * the bets, and add their own choices and defaults. Defaults are stored apart from the lists of
 * choices, and no code here ties the two together.
 */
#pragma once

#include "client_outdated_info_response.h"
#include "domino.h"
#include "quarn.h"

namespace data {

/// Legal texts and links in one language.
struct LegalDocumentsConfig {
  std::string MainPageLegalText;
  std::string MainPagePrivacyPolicyLink;
  std::string MainPageTermsOfUseLink;
  std::string SettingsPrivacyPolicyLink;
  std::string SettingsTermsOfUseLink;
  std::string SettingsRulesLink;
  std::string SupportLink;
  std::string MaintenanceSupportLink;

  JSON(MainPageLegalText, MainPagePrivacyPolicyLink, MainPageTermsOfUseLink, SettingsPrivacyPolicyLink,
       SettingsTermsOfUseLink, SettingsRulesLink, SupportLink, MaintenanceSupportLink)
};

struct LocalizationLanguage {
  std::string Code;
  std::string Title;

  JSON(Code, Title)
};

/// The latest version of the translations and its download URL.
struct LocalizationInfo {
  std::string LocalizationUrl;
  std::string Version;

  JSON(LocalizationUrl, Version)
};

struct AppLocalizationResponse {
  std::vector<LocalizationLanguage> Languages;
  std::optional<LocalizationInfo> Content;

  JSON(Languages, Content)
};

/// A map that keeps its entries in the order in which they appear in the JSON text. Note that operator[] always appends
/// an entry.
template <class T>
struct OrderedMap : std::vector<std::pair<std::string, T>> {
  using key_type = std::string;
  using mapped_type = T;

  // A repeated key gives a second entry instead of replacing the first, so this is for filling the
  // map, not for lookups. The returned reference points into the vector, and a later append may
  // invalidate it.
  T& operator[](std::string key) { return this->emplace_back(std::move(key), T()).second; }
};

/// Configuration that the client loads before the player signs in.
struct AppConfig {
  OrderedMap<LegalDocumentsConfig> LegalDocuments;  // by language code
  std::vector<std::string> Languages;
  int AccountRemovalDelayDays = 0;
  std::optional<ClientOutdatedInfoResponse> ClientOutdatedInfo;
  std::optional<AppLocalizationResponse> Localization;

  JSON(LegalDocuments, Languages, AccountRemovalDelayDays, ClientOutdatedInfo, Localization)
};

/// A rule for player names. A name must match Regex or, if Negation is set, must not match it.
struct PlayerNameValidationRegexRule {
  std::string Regex;
  std::string ErrorKey;
  bool Negation = false;

  JSON(Regex, ErrorKey, Negation)
};

struct ProfileConfig {
  std::vector<PlayerNameValidationRegexRule> PlayerNameValidations;

  JSON(PlayerNameValidations)
};

enum class TableSettingsVariant { Default = 0, WithDropdown = 1, WithModal = 2 };

enum class ShopVariant {
  Default = 0,
  HorizontalWithExpandableSections = 1,
  HorizontalWithoutExpandableSections = 2,
};

struct ClientStableFeaturesConfig {
  // Starts as true, unlike the flag below, so a default-constructed config has VIP switched on.
  bool VipEnabled = true;
  bool ShowOffersInShop = false;

  JSON(VipEnabled, ShowOffersInShop)
};

/// Feature flags and experiments for this player.
struct FeaturesConfig {
  // The type needs the data:: prefix because the member has the same name and would otherwise
  // clash with it inside the struct.
  data::TableSettingsVariant TableSettingsVariant = data::TableSettingsVariant::Default;
  data::ShopVariant ShopVariant = data::ShopVariant::Default;
  ClientStableFeaturesConfig StableFeatures;

  // As<ByName> ties the JSON to the names of the enumerators, so renaming one changes the format,
  // while renumbering does not.
  JSON(As<ByName>(TableSettingsVariant), As<ByName>(ShopVariant), StableFeatures)
};

struct NotificationContent {
  std::string TitleKey;
  std::string BodyKey;

  JSON(TitleKey, BodyKey)
};

struct NotificationScheduleItem {
  int DelayInSeconds = 0;
  std::vector<NotificationContent> Notifications;

  JSON(DelayInSeconds, Notifications)
};

struct LocalNotificationsConfig {
  std::vector<NotificationScheduleItem> Schedule;

  JSON(Schedule)
};

/// A device that receives push notifications.
struct FirebaseDeviceSettings {
  int DeviceId = 0;
  std::int64_t PlayerId = 0;
  std::string FCMToken;
  bool IsEnabled = false;

  // The key is spelled out for FCMToken, so the JSON name does not depend on how the member's
  // capitals would be converted.
  JSON(DeviceId, PlayerId, Named("fcmToken", FCMToken), IsEnabled)
};

struct BetConfig {
  int Bet = 0;  // in chips
  std::string TableColor;

  JSON(Bet, TableColor)
};

/// Lobby options common to all games.
struct LobbyConfig {
  std::vector<BetConfig> Bets;
  // A position in Bets. The initial 0 refers to an entry only once Bets is not empty.
  int DefaultBetIndex = 0;

  // Bets is stored under "betsConfig". Both derived lobby configs include this list through Base,
  // so a change here affects both games.
  JSON(Named("betsConfig", Bets), DefaultBetIndex)
};

struct QuarnDefaultSettingsConfig {
  int TableSeats = 0;
  int DeckSize = 0;
  QuarnGameMode GameMode = QuarnGameMode::ThrowIn;
  data::ThrowInMode ThrowInMode = data::ThrowInMode::Neighbours;

  JSON(TableSeats, DeckSize, As<ByName>(GameMode), As<ByName>(ThrowInMode))
};

struct QuarnLobbyConfig : LobbyConfig {
  std::vector<int> Seats;
  std::vector<int> DeckSizes;
  int ReleaseVisibilityPlayerTimerDeadlineSeconds = 0;
  bool ThrowInModeEnabled = false;
  QuarnDefaultSettingsConfig DefaultSettings;

  // Here "tableSeats" is the list of seat counts on offer, whereas TableSeats in DefaultSettings
  // is a single number.
  JSON(Base<LobbyConfig>(this), Named("tableSeats", Seats), DeckSizes, ReleaseVisibilityPlayerTimerDeadlineSeconds,
       ThrowInModeEnabled, DefaultSettings)
};

// One table size on offer. Seats and team size together decide the label: in Classic mode, 4 seats
// with Duo give "2×2", while 3 seats with Solo give "3".
struct DominoTableClientConfig {
  int TableSeats = 0;
  data::TeamSize TeamSize = data::TeamSize::Solo;

  JSON(TableSeats, As<ByName>(TeamSize))

  std::string GetSeatsString(DominoGameMode mode) const;
};

// Tables and target scores belong to one game mode, so the choices have to be looked up again when
// the mode changes.
struct DominoGameModeClientConfig {
  DominoGameMode GameMode = DominoGameMode::Classic;
  std::vector<DominoTableClientConfig> Tables;
  std::vector<int> TargetScores;

  JSON(GameMode, Tables, TargetScores)
};

// The preselected combination. Mode, seats, team size and target score are separate values here,
// not indexes into the lists of DominoLobbyConfig.
struct DominoDefaultSettingsClientConfig {
  DominoGameMode GameMode = DominoGameMode::Classic;
  int TargetScore = 0;
  int TableSeats = 0;
  data::TeamSize TeamSize = data::TeamSize::Solo;
  std::string TilesColor;

  JSON(As<ByName>(GameMode), TargetScore, TableSeats, As<ByName>(TeamSize), TilesColor)
};

struct DominoLobbyConfig : LobbyConfig {
  std::vector<DominoGameModeClientConfig> GameModes;
  DominoDefaultSettingsClientConfig DefaultSettings;

  JSON(Base<LobbyConfig>(this), GameModes, DefaultSettings)
};

}  // namespace data
