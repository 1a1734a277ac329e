/*
 * Gathers the types of JSON documents into one list at compile time, from which record_fuzz.cpp
 * makes its test data. Nothing runs here: the list is handed over as a type, and main there fills
 * a sample of each record, writes it in two formats and damages the copies. Before the damage, the
 * member names in these samples are compared with record_members.txt, so a new entry that brings a
 * new set of members stops the run until that file is updated. Templates appear once for each
 * game, because every instance is a type of its own.
 */
#pragma once

#include "data/analytics.h"
#include "data/avatars.h"
#include "data/chats.h"
#include "data/client_settings.h"
#include "data/collections.h"
#include "data/configs.h"
#include "data/friends.h"
#include "data/game_messages.h"
#include "data/games.h"
#include "data/gifts.h"
#include "data/global_chat.h"
#include "data/grand_tournament.h"
#include "data/leagues.h"
#include "data/lobby_rooms.h"
#include "data/mails.h"
#include "data/offers.h"
#include "data/player.h"
#include "data/player_forbid_response.h"
#include "data/player_profile.h"
#include "data/player_save.h"
#include "data/presets.h"
#include "data/replay.h"
#include "data/resources.h"
#include "data/rooms.h"
#include "data/shop.h"
#include "data/sign_in.h"
#include "data/table_invites.h"
#include "data/technical_works.h"
#include "data/tournaments.h"
#include "data/tutorial.h"
#include "data/vip.h"

namespace data {

// Carries types and no values, so an object of it is empty and creates none of the records.
// RecordTypesOf in record_fuzz.cpp takes one only to deduce T, and makes a RecordType for each in
// the order given. Each record then adds two texts, first for HubPayloads and then for Plain, so
// text i belongs to records[i / 2]: text 5 is the Plain one of record 2. A listed type must be
// readable from "{}", because FillContainers starts with that and needs the result.
template <class... T>
struct List {};

/// All records that can be the root of a JSON document. Add new ones here. Nested records are covered automatically.
using Documents = List<
    // accounts and players
    AuthSignInRequest, TokenResponse, RefreshTokenRequest, PlayerProviderBindings, BindWithAccountCheckResponse,
    ErrorResponse, PlayerForbidResponse, PlayerBanResponse, PlayerBannedNotification, CurrentPlayer,
    SearchPlayerResponse, PlayerProfileSchema, UploadImageResponse, AvatarUpdateResult, PhotoLikesResponse,
    PhotosLikesPreviewResponse, ResourceUpdateMessage, ProfileStatusAddedMessage, PlayerVipStatusResponse,
    // configuration and settings
    AppConfig, ProfileConfig, FeaturesConfig, LocalNotificationsConfig, FirebaseDeviceSettings, QuarnLobbyConfig,
    DominoLobbyConfig, TutorialConfigResponse, PlayerClientSettingsResponse, SoundClientSettings,
    RecentCollectionsSettings, AppearanceClientSettings, QuarnGameClientSettings, DominoGameClientSettings,
    TutorialClientSettings, TechnicalWorksDataResponse, TechnicalWorksStatusData, ServerTimeResponse, UserEventsBatch,
    UserEventsResult,
    // stored on the device
    QuarnPlayerSave, DominoPlayerSave, DeviceSave, QuarnGameReplayData, GamePresets, ColorPresets, LeaguesPresets,
    StatusPresets, TournamentPresets, ResultsPresets, LogPriorityPresets,
    // rooms
    LobbyRoomsPreview<QuarnGame>, LobbyRoomsPreview<DominoGame>, LobbyRoomPreview<QuarnGame>,
    LobbyRoomPreview<DominoGame>, LobbyRoomUpdatesData<QuarnGame>, LobbyRoomUpdatesData<DominoGame>,
    LobbyRoomRemovedPayload, NewBetAvailableMessage, RoomSettingWithInvitePlayer<QuarnGame>,
    RoomSettingWithInvitePlayer<DominoGame>, Room<QuarnGame>, Room<DominoGame>, RoomConnectionData, PlayerInviteInfo,
    LobbyRoom<QuarnGame>::Update, LobbyRoom<DominoGame>::Update, TournamentRoom<QuarnGame>::Update,
    TournamentRoom<DominoGame>::Update, GameGift, GameReactionPayload,
    // other players
    ChatMessageSchema, ChatPreviewSchema, FullChatSchema, GetChatsResponse, GetUnreadChatsCountResponse, TextPayload,
    ReactionPayload, GiftPayload, GlobalChatFullState, GlobalChatClientMessage, GlobalChatUpdatedClientMessage,
    FriendshipData, FriendshipAbortedData, FriendshipRequestCancelledData, FriendshipStatusResponse, GetFriendsResponse,
    GetGiftsResponse, GiftShop, TableInviteDataOf<QuarnGame>, TableInviteDataOf<DominoGame>,
    GetTableInvitesResponse<QuarnGame>, GetTableInvitesResponse<DominoGame>, UnreadInvitesCountData, MailsResponse,
    GameLeavePunishmentMailPayload, CustomMessagePayload,
    // shop and offers
    ShopResponse, ContextShopResponse, GetContextShopRequest, CollectionsResponse, LobbyOfferResponse,
    ClaimOfferResponse, ClaimableOfferWithPopupResponse, BannerOfferResponse, BankruptOfferResponse,
    WelcomeBackBonusOfferResponse, DailyBonusOfferResponse, LeagueRatingOfferResponse,
    LeagueRatingMultiplierOfferResponse, PaymentOfferResponse, NameAndAvatarOfferResponse, RewardedOfferResponse,
    TicketsAdOfferResponse, TournamentsOfferResponse, VipOfferResponse, WheelOfFortuneOfferResponse,
    // competitions
    SeasonDataResponse<PartyDataResponse>, SeasonDataResponse<LeaguePlayerSeasonStatistics>, LeagueSeasonReward,
    NewLeagueScoreMessage, BreakthroughMessage, OpponentBreakthroughMessage, GetTournamentsResponse,
    GetTrophiesResponse, RetryStageOptions, TournamentCityRecentPlayers, TournamentWheelRolledReward,
    TournamentSeriesCompletedData, TrophyUnlockedMessage, GrandTournamentLeaderboardResponse, GrandTournamentReward,
    GrandTournamentPointsUpdatedMessage>;

}  // namespace data
