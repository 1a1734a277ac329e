/*
 * Checks the records that the client exchanges with the server: how they are read from JSON and
 * written back, and the small calculations they offer. Most format checks run through one table,
 * where each row names a record type, a set of JSON options and a text. The other tests read or
 * build a record and call its methods, mainly with absent, unknown or extreme values. The tests
 * share no state, so they can run in any order.
 */
#include <gtest/gtest.h>

#include <limits>

#include "data/analytics.h"
#include "data/build_data.h"
#include "data/chats.h"
#include "data/client_settings.h"
#include "data/configs.h"
#include "data/games.h"
#include "data/global_chat.h"
#include "data/leagues.h"
#include "data/lobby_rooms.h"
#include "data/mails.h"
#include "data/offers.h"
#include "data/player_forbid_response.h"
#include "data/player_profile.h"
#include "data/presets.h"
#include "data/replay.h"
#include "data/sign_in.h"
#include "data/table_invites.h"

using namespace data;

namespace {

/// Reads a document and writes it again. Returns the result or the read error.
template <class T>
std::string RoundTrip(const std::string& text, const json::Options& options) {
  // Turning a read error into text lets one table hold both successful and failing documents. The
  // error names the member and the zero-based byte where its value starts: in {"isVip":null} the
  // value starts at byte 9.
  auto record = json::FromText<T>(text, options);
  return record ? json::ToText(*record, options) : "error: " + record.error;
}

// One row of the table: what to read, under which options, and the text that must come out.
struct Document {
  // A plain function pointer, so that instances of `RoundTrip` for different record types fit into
  // one array.
  std::string (*echo)(const std::string& text, const json::Options& rule);
  // Only a reference, so the options must outlive the row.
  const json::Options& options;
  std::string text;
  // Members are initialized in the order of their declaration, so `text` must stay above this one.
  // A row without a fourth value expects its input back unchanged.
  std::string expected = text;
};

// Unknown members are dropped and missing ones are written with their defaults, as the tournament
// row shows: `new` disappears and `bet` comes back as 0. Enums are read from names or numbers and
// written as names, so `stageStatus` 2 becomes "StageWon". Replay roles and ban types are the
// exception: they are plain integers, and a name there is an error.
TEST(Records, KeepWhatTheServerSends) {
  // Ids such as 5000000001 do not fit into 32 bits, so a narrower field would break the first row.
  // Null resets an object like `stableFeatures` to its defaults, but is an error for a plain bool
  // like `isVip`. Dates are written in UTC: 12:30 at +02:00 comes back as 10:30Z. Hub payloads and
  // REST responses match member names in any case, which the rows with `ROOMTYPE` and
  // `SHOPVARIANT` rely on.
  const Document documents[] = {
      {RoundTrip<LobbyRoomUpdateData<QuarnGame>>, json::HubPayloads,
       R"({"id":"r1","roomType":"Lobby","isPrivate":false,"gameId":"g7","bet":500,"betToRaise":null,)"
       R"("serverTimestamp":1766400000123,"sequentialNumber":42,"ownerId":5000000001,"gameOver":null,"gameResult":null,)"
       R"("gameData":{"state":"AllAttacks","trumpCard":781,"deckCount":12,"deck":[0,0],"releaseCount":0,"release":[],)"
       R"("releaseOrdinals":[],"table":[{"up":null,"upOrdinal":null,"down":261,"downOrdinal":3}],)"
       R"("releaseVisibilityPrice":null,"releaseVisibility":false,"releaseVisibilityDeadlineTimestamp":null},)"
       R"("players":[{"id":5000000001,"name":"Ann","avatarUrl":"","hatId":"","leagueId":"silver","cityId":"",)"
       R"("trophyTier":null,"seatIndex":0,"timer":{"startTime":100,"endTime":115},"isConnected":true,)"
       R"("profileStatusId":"","gameData":{"cardsCount":2,"cards":[261,262],"cardsOrdinals":[1,2],"state":"Defender"},)"
       R"("revenue":null,"place":null,"state":"Gameplay"}],"roomState":"Gameplay"})"},
      {RoundTrip<TournamentRoomUpdateData<DominoGame>>, json::HubPayloads,
       R"({"ROOMTYPE":2,"gameData":{"state":1,"teams":[{"teamNumber":1,"state":"Gameplay"}]},"stageStatus":2,"new":[1]})",
       R"({"id":"","roomType":"Tournament","isPrivate":false,"gameId":"","bet":0,"betToRaise":null,"serverTimestamp":0,)"
       R"("sequentialNumber":0,"ownerId":null,"gameOver":null,"gameResult":null,"gameData":{"roundNumber":0,)"
       R"("isLastRound":false,"state":"RoundFinished","table":[],"boneyard":[],"boneyardFate":[],"teams":[)"
       R"({"teamNumber":1,"score":0,"frozenScore":0,"roundScore":0,"state":"Gameplay"}]},"players":[],"cityId":"",)"
       R"("seriesStage":0,"stageStatus":"StageWon","stagesCount":0,"betReward":0,"pointsReward":0,"roomState":"Waiting"})"},
      {RoundTrip<Player>, json::RestResponses,
       R"({"id":7,"name":"Ann","userId":8,"timerStamp":9,"roomId":null,"state":1,"wallet":{"playerId":7,"coins":50}})"},
      {RoundTrip<BuildData>, json::RestRequests, R"({"buildNumber":"412","buildReleaseType":"Test"})"},
      {RoundTrip<LobbyRoomUpdatesData<DominoGame>>, json::HubPayloads, R"({"removedRooms":[{"id":"r2"}]})",
       R"({"addedOrUpdatedRooms":[],"removedRooms":[{"id":"r2"}]})"},
      {RoundTrip<TableInviteDataOf<QuarnGame>>, json::HubPayloads,
       R"({"inviteId":"i","roomSetting":{"bet":500,"gameSetting":{"seats":3,"deckSize":36,"mode":"Transferring"}}})",
       R"({"inviteId":"i","fromPlayerId":0,"toPlayerId":0,"state":"Active","createDate":0,"roomId":"","playerPublic":)"
       R"({"id":0,"name":"","avatar":"","hatId":"","leagueId":"","isOnline":null,"cityId":"","trophyTier":null,)"
       R"("profileStatusId":""},"roomSetting":{"bet":500,"isPrivate":false,"gameSetting":{"seats":3,"deckSize":36,)"
       R"("mode":"Transferring","throwInMode":"Neighbours"},"seats":null,"deckSize":null,"mode":null,"throwInMode":null}})"},
      {RoundTrip<GlobalChatUpdatedClientMessage>, json::HubPayloads,
       R"({"id":"m","payload":{"itemId":"wink"},"timestamp":5,"isHidden":true})"},
      {RoundTrip<PlayerForbidResponse>, json::RestResponses, R"({"forbidReason":"Exile"})",
       "error: unknown value in /forbidReason at byte 16"},
      {RoundTrip<ResourceData>, json::Plain, R"({"currency":2,"amount":7})", R"({"currency":"Tickets","amount":7})"},
      {RoundTrip<LeaguePlayerSeasonStatistics>, json::RestResponses,
       R"({"leagueId":"gold","subgroupPlayersCount":{"Rise":3,"Fall":4},"finishDate":"2026-12-28T21:00:00Z"})",
       R"({"isInParty":false,"leagueId":"gold","place":null,"score":null,"subgroupPlayersCount":{"Rise":3,"Fall":4},)"
       R"("finishDate":"2026-12-28T21:00:00Z"})"},
      {RoundTrip<UserEventsBatch>, json::Plain,
       R"({"events":[{"type":"start","timestampMilliseconds":1,"success":true,"payload":"{\"a\":1}","errorKey":null}]})"},
      {RoundTrip<ResourceUpdateMessage>, json::HubPayloads, R"({"UpdatedResources":[{"currency":2,"newValue":9}]})",
       R"({"updatedResources":[{"currency":"Tickets","newValue":9,"changeValue":0}],"reason":""})"},
      {RoundTrip<GlobalChatUpdatedClientMessage>, json::HubPayloads,
       R"({"type":"Reaction","payload":{"itemId":"wink","text":null}})",  // the `text` member makes it a text message
       R"({"id":"","payload":{"text":""},"timestamp":0,"isHidden":false})"},
      {RoundTrip<FeaturesConfig>, json::RestResponses, R"({"SHOPVARIANT":"default","stableFeatures":null})",
       R"({"tableSettingsVariant":"Default","shopVariant":"Default",)"
       R"("stableFeatures":{"vipEnabled":true,"showOffersInShop":false}})"},
      {RoundTrip<QuarnLobbyConfig>, json::RestResponses,
       R"({"betsConfig":[{"bet":500,"tableColor":"green"}],"defaultBetIndex":0,"tableSeats":[2,3,6],"deckSizes":[36,52],)"
       R"("releaseVisibilityPlayerTimerDeadlineSeconds":10,"throwInModeEnabled":true,"defaultSettings":{"tableSeats":3,)"
       R"("deckSize":36,"gameMode":"Transferring","throwInMode":"All"}})"},
      {RoundTrip<PlayerProfileSchema>, json::RestResponses, R"({"isVip":null})",
       "error: expected true or false in /isVip at byte 9"},
      {RoundTrip<QuarnGameReplayData>, json::Plain,
       R"({"startDateTime":"2026-12-23T12:30:00+02:00","gameSettings":{"seats":2,"deckSize":36,"mode":1,"throwInMode":0},)"
       R"("roomUpdates":[{"deck":[],"players":[{"id":7,"role":2,"cards":[262,781]}]}],"ordinals":{"781":35}})",
       R"({"startDateTime":"2026-12-23T10:30:00Z","gameSettings":{"seats":2,"deckSize":36,"mode":"Transferring",)"
       R"("throwInMode":"Neighbours"},"roomUpdates":[{"deck":[],"release":[],"table":[],"players":[{"id":7,"name":"",)"
       R"("role":2,"cards":[262,781],"place":null}],"actionTimestamp":0,"playerResults":null}],"ordinals":{"781":35}})"},
      {RoundTrip<GameReplayPlayer>, json::Plain, R"({"role":"Attacker"})",
       "error: expected an integer in /role at byte 8"},
      {RoundTrip<PlayerBanResponse>, json::Plain, R"({"banType":"Ban"})",
       "error: expected an integer in /banType at byte 11"},
  };
  for (const Document& document : documents) {
    // The input is printed on failure because the rows have no names, and the loop goes on to the
    // remaining rows.
    EXPECT_EQ(document.echo(document.text, document.options), document.expected) << document.text;
  }
}

// A payload is kept as it came and is parsed only when a caller asks for a certain type. A broken
// or unexpected payload therefore does not spoil the message around it.
TEST(Records, PayloadsAreParsedOnDemand) {
  auto message = json::FromText<ChatMessageSchema>(
      R"({"FromPlayerId":7,"messageType":"Hologram","payload":{"text":"Hi"},"createDate":5})", json::RestResponses);
  // This enum has a fallback for unknown names. `PlayerForbidResponse` in the table above is read
  // with the same options and fails instead, so the fallback depends on the type and not on the
  // options.
  EXPECT_EQ(message->Type, ChatMessageType::Unknown);
  EXPECT_EQ(message->GetPayload<TextPayload>().value->Text, "Hi");
  // The requested type is not compared with the payload: reading a text as a reaction succeeds and
  // leaves `ItemId` empty. Callers have to pick the type themselves.
  EXPECT_EQ(message->GetPayload<ReactionPayload>().value->ItemId, "");
  // A message without a payload yields no value, unlike one whose payload merely lacks the
  // members.
  EXPECT_FALSE(ChatMessageSchema().GetPayload<TextPayload>().value);

  // Here the payload is a string that contains JSON, not a nested object as in chat messages.
  Mail mail{.Type = MailType::CustomMessage,
            .Payload = R"({"header":"Hello","rewards":[{"currency":"Chips","amount":5}]})"};
  EXPECT_EQ(mail.GetPayload<CustomMessagePayload>()->Rewards[0].Amount, 5);
  // Text that is not JSON gives an empty result and no exception.
  mail.Payload = "<html>";
  EXPECT_FALSE(mail.GetPayload<CustomMessagePayload>());

  auto offers = json::FromText<LobbyOfferResponse>(
      R"({"offers":{"wheelOfFortune":{"totalChargesAvailable":3,"availableChargeIndex":1,"CanClaim":true},"vip":null}})",
      json::RestResponses);
  auto wheel = GetOffer<WheelOfFortuneOfferResponse>(offers->Offers, "wheelOfFortune");
  // 3 charges in total minus the index 1 leaves 2 spins.
  EXPECT_EQ(wheel.value->SpinsLeft(), 2);
  EXPECT_FALSE(wheel.value->CanClaim);  // the members of offers are case-sensitive
  EXPECT_FALSE(GetOffer<VipOfferResponse>(offers->Offers, "vip").value);
  // An offer that is absent and one that is null look the same to the caller.
  EXPECT_FALSE(GetOffer<VipOfferResponse>(offers->Offers, "banner").value);
}

TEST(Records, RoomUpdatesShareAnInterfaceForAllGames) {
  LobbyRoomUpdateData<QuarnGame> update;
  // The players get the ids 0 to 3 and the seats 2, none, 0 and none.
  for (std::optional<int> seat : {std::optional(2), {}, std::optional(0), {}}) {
    LobbyRoomUpdatePlayerData<QuarnGame> player;
    // The id is the size before the player is added, so it equals the index in `Players`.
    player.Id = static_cast<std::int64_t>(update.Players.size());
    player.SeatIndex = seat;
    update.Players.push_back(player);
  }
  std::vector<std::int64_t> ids;
  for (const auto* player : update.SeatOrderedPlayers()) {
    ids.push_back(player->Id);
  }
  // Players without a seat come first and keep their order (1, 3); the others follow by seat, so
  // seat 0 (id 2) precedes seat 2 (id 0).
  EXPECT_EQ(ids, (std::vector<std::int64_t>{1, 3, 2, 0}));
  // Code that does not know the game sees only this base type, so the calls below must find the
  // players of the derived record through it.
  const RoomUpdateData& baseUpdate = update;
  // An absent id must not be mistaken for id 0, which belongs to a player here.
  EXPECT_EQ(baseUpdate.GetPlayerRoomDataById({}), nullptr);
  // Returns the player inside the update and not a copy, so the pointer is valid only as long as
  // `Players` is unchanged.
  EXPECT_EQ(baseUpdate.GetPlayerRoomDataById(0), &update.Players[0]);
  // The player has no game data yet, which counts as not finished.
  EXPECT_FALSE(baseUpdate.IsGameFinishedForPlayer(0));
  update.Players[0].GameData = {.State = QuarnRoomPlayerGameplayState::Finisher};
  EXPECT_TRUE(baseUpdate.IsGameFinishedForPlayer(0));

  // With neither `GameOver` nor `GameResult` there are no results at all.
  EXPECT_FALSE(update.PlayerGameResults());
  update.GameOver.emplace().PlayerResults.emplace(2);
  update.GameResult.emplace();
  EXPECT_EQ(update.PlayerGameResults()->size(), 2u);  // `GameResult` has no results yet
  // Once both have results, `GameResult` wins: 3 entries instead of the 2 in `GameOver`.
  update.GameResult->PlayerResults.emplace(3);
  EXPECT_EQ(update.PlayerGameResults()->size(), 3u);
}

TEST(Records, InvitationsOmitLegacySettings) {
  // The outer `seats` is the old place of this setting, next to the newer `gameSetting`.
  auto settings = json::FromText<RoomSettingsOf<DominoGame>>(
      R"({"bet":500,"isPrivate":true,"gameSetting":{"targetScore":100},"seats":4})", json::Plain);
  // Takes over the bet, the privacy and the game settings, but not the outer `seats`: it is
  // written as null, and the 4 does not move into `gameSetting` either, where `seats` keeps its
  // default 0.
  auto invitation = RoomSettingWithInvitePlayer<DominoGame>::Of(*settings, 5000000001);
  EXPECT_EQ(json::ToText(invitation, json::RestRequests),
            R"({"bet":500,"isPrivate":true,"gameSetting":{"seats":0,"mode":"Classic","targetScore":100,)"
            R"("teamSize":"Solo"},"seats":null,"deckSize":null,"mode":null,"throwInMode":null,)"
            R"("invitePlayers":[5000000001]})");
}

TEST(Records, ProfilesCanBeRequestedInParts) {
  using enum PlayerProfileScopes;
  // Each name is followed by a comma, including the last one, so a single scope also ends with a
  // comma.
  EXPECT_EQ(PlayerScopedProfileQuery(Full).ToText(),
            "stats,name,hatid,mainavatarurl,avatars,leaguedata,friendship,tournamenttrophy,grandtournamentplace,"
            "profilestatus,gifts,");
  EXPECT_EQ(PlayerScopedProfileQuery(ProfileStatus).ToText(), "profilestatus,");
  // Draws do not count: 3 / (3 + 1) = 0.75, whereas including the draw would give 0.6.
  EXPECT_EQ((PlayerStats{.GamesWon = 3, .GamesDraw = 1, .GamesLost = 1}).WinRate(), 0.75f);
  // Without wins and losses the divisor is 0, and the rate has to be 0 and not NaN.
  EXPECT_EQ((PlayerStats{.GamesDraw = 1}).WinRate(), 0);
  constexpr int Max = std::numeric_limits<int>::max();
  // The sum of both counts does not fit into an `int`, so it must be formed in a wider type.
  EXPECT_EQ((PlayerStats{.GamesWon = Max, .GamesLost = Max}).WinRate(), 0.5f);
}

TEST(Records, PeriodsFollowTheCalendar) {
  using namespace std::chrono;
  using enum SubscriptionPeriodUnit;
  // The last day of a long month has no counterpart in February, which makes it the critical start
  // date.
  json::Date january31 = sys_days(2026y / January / 31);
  // Adding a month to the calendar fields gives February 31, which does not exist, so the result
  // is moved back to the last day of that month.
  EXPECT_EQ((ShopSubscriptionItemPeriod{Month, 1}).GetPeriodEndTimeStartFrom(january31),
            sys_days(2026y / February / 28));
  EXPECT_EQ((ShopSubscriptionItemPeriod{Year, 1}).GetPeriodStartTimeEndingAt(january31),
            sys_days(2025y / January / 31));
  // Other periods are mapped to one of two units: a single week counts as monthly and seven months
  // count as yearly.
  EXPECT_EQ((ShopSubscriptionItemPeriod{Week, 1}).DecideMontlyOrYearly(january31), Month);
  EXPECT_EQ((ShopSubscriptionItemPeriod{Month, 7}).DecideMontlyOrYearly(january31), Year);
}

TEST(Records, MultipliedResourcesKnowTheOriginal) {
  // The amount passed in already includes the multiplier, so the original is 300 / 3 = 100.
  EXPECT_EQ(MakeMultipliedResource(300, Currency::Chips, 3).OriginalAmount, 100);
  // Integer division rounds towards zero: -7 / 2 gives -3, not -4.
  EXPECT_EQ(MakeMultipliedResource(-7, Currency::Chips, 2).OriginalAmount, -3);
  // A multiplier of 0 must not lead to a division by zero.
  EXPECT_EQ(MakeMultipliedResource(7, Currency::Chips, 0).OriginalAmount, 0);
  // Without a multiplier the original is unknown, which differs from an original of 0.
  EXPECT_EQ(MakeMultipliedResource(7, Currency::Chips, {}).OriginalAmount, std::nullopt);
}

TEST(Records, PresetsFallBackToDefaults) {
  TournamentPresets tournaments{
      .CityPresets = {{.CityId = "rome", .Trophies = {{.TrophySprite = "a"}, {.TrophySprite = "b"}}}},
      .DefaultTrophy = {.TrophySprite = "none"}};
  // Without a trophy tier the lookup takes the first trophy of the city.
  EXPECT_EQ(tournaments.GetTrophyOrDefaultPreset({.CityId = "rome"}).TrophySprite, "a");
  // Tiers count from 1, so tier 2 is the element at index 1. Tier 3 lies past the end and falls
  // back to the default, as does an unknown city.
  EXPECT_EQ(tournaments.GetTrophyOrDefaultPreset("rome", 2).TrophySprite, "b");
  EXPECT_EQ(tournaments.GetTrophyOrDefaultPreset("rome", 3).TrophySprite, "none");
  EXPECT_EQ(tournaments.GetTrophyOrDefaultPreset("paris", 1).TrophySprite, "none");
  StatusPresets statuses{.DefaultPreset = {.StatusId = "none"}, .Statuses = {{.StatusId = "legend"}}};
  // Status ids are compared without regard to case.
  EXPECT_EQ(statuses.GetStatusPresetOrDefault("LEGEND").StatusId, "legend");
}

TEST(Records, ColoursAreFoundByKey) {
  // The last two of the eight digits are the opacity: 0x80 = 128, hence 128 / 255 below. Writing
  // must keep them.
  const std::string text = R"({"colors":[{"key":"gold","color":"#FFC84A80"}]})";
  EXPECT_EQ(RoundTrip<ColorPresets>(text, json::Plain), text);
  auto colors = json::FromText<ColorPresets>(text, json::Plain);
  // The trophy stores just the key; the colour is looked up when `Color` is called with the
  // presets.
  auto trophy = json::FromText<TrophyPreset>(R"({"glowColor":"gold"})", json::Plain);
  EXPECT_EQ(trophy->GlowColor.Color(*colors), draw::Rgb(0xFFC84A, 128 / 255.f));
  // An unknown key gives the default colour and no error.
  EXPECT_EQ(ColorFromPreset{"plum"}.Color(*colors), draw::Colour());
  // Covers an empty text, a lone #, five digits, a missing # and a digit that is not hexadecimal.
  // "FFC84A801" has the same length as a valid "#FFC84A80", so checking the length alone would
  // accept it.
  for (std::string broken : {"", "#", "#FFC84", "FFC84A801", "#FFC84G"}) {
    EXPECT_FALSE(json::FromText<ColorPreset>(R"({"color":")" + broken + "\"}", json::Plain)) << broken;
  }
}

}  // namespace
