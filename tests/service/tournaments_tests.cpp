/*
 * Plays tournament series against a running service and checks, through HTTP calls and hub
 * messages, what the player pays, wins and keeps. The fixture signs in one player, whose id goes
 * into the control requests that grant chips, points or victories. A series begins with a roll of
 * the reward wheel, which takes the bet. Each stage then needs a new table from resumeSeries, and
 * a lost stage must be retried before the next table is given. Results are read back with fresh
 * requests, so they show what the service has stored.
 */
#include <cmath>

#include "data/player_profile.h"
#include "service_test.h"
#include "table_player.h"
#include "util/result_keys.h"

namespace service {

namespace {

namespace Keys = client::ResultKeys;

using data::KickReason;

class TournamentsTest : public ServiceTest {
 protected:
  TournamentsTest() {
    // Without pauses the stages finish quickly, and the long limits for readiness and turns keep a
    // timeout from deciding a stage before the test does.
    ConfigureService(R"({"opponentDelay":0,"opponentWhims":0,"roomPause":0,"readyTime":300,"turnTime":300})");
    player = SignIn().PlayerId;
  }

  data::City GetCity(const std::string& id) {
    auto cities = Get<data::GetTournamentsResponse>("GET /api/v1/tournaments/getTournaments").Cities;
    return *std::ranges::find(cities, id, &data::City::CityId);
  }

  // Takes the token by value so that the coroutine keeps its own copy, even when the lambda that
  // passed it is gone.
  static core::Task<std::string> ReturnToken(std::string token) { co_return token; }

  std::int64_t CountChips() { return Get<data::CurrentPlayer>("GET /api/v1/auth/player").Chips; }

  // Returns an empty string for status 200, so comparing with "" checks for success. With another
  // status, the body must be a JSON error response.
  std::string GetErrorKey(const std::string& call, const std::string& body) {
    net::HttpResponse response = Fetch("POST /api/v1" + call, body);
    return response.status == 200 ? "" : json::FromText<data::ErrorResponse>(response.body, json::RestResponses)->Key;
  }

  using Table = TablePlayer<data::QuarnGame>;

  // Enters the room of the current stage, so the series must have been started and must not be
  // waiting for a retry. The hub is not yet started, which lets callers change the table or add
  // handlers before the first update arrives.
  Table& GoToTable(const std::string& city = "prague") {
    auto room =
        Get<data::RoomConnectionData>("POST /api/v1/tournamentLobby/resumeSeries", R"({"cityId":")" + city + "\"}");
    EXPECT_EQ(room.RoomType, data::RoomType::Tournament);
    return scope->Make<Table>(player, token, room);
  }

  std::string Retry(const std::string& option, const std::string& city = "prague") {
    return GetErrorKey("/tournaments/retryStage", R"({"cityId":")" + city + R"(","retryOption":")" + option + "\"}");
  }

  /// Plays a stage until one side surrenders. Returns why the player was removed from the room.
  KickReason PlayStage(bool wins) {
    Table& table = GoToTable();
    table.isPlaying = false;
    EXPECT_EQ(Await(table.hub.Start()), "");
    EXPECT_TRUE(RunUntil([&] { return table.lastUpdate.IsCheckingPlayers(); }));
    Start(table.Call("Ready"));
    EXPECT_TRUE(RunUntil([&] { return table.lastUpdate.IsInGame(); }));
    if (wins) {
      const std::string playerPrefix = R"({"playerId":)" + std::to_string(player);
      EXPECT_EQ(FetchText("POST /control/table", playerPrefix + R"(,"opponent":"surrender"})"), "200 ");
    } else {
      Start(table.Call("Surrender"));
    }
    EXPECT_TRUE(RunUntil([&] { return table.kicked.has_value(); }));
    EXPECT_TRUE(table.lastUpdate.GameOver);  // sent before the removal
    // If no removal arrived in time, this fallback differs from the reasons that the tests expect,
    // so they fail instead of reading an empty optional.
    KickReason reason = table.kicked.value_or(KickReason::PlayerExitRoom);
    table.Destroy();
    return reason;
  }

  std::int64_t player = 0;
};

TEST_F(TournamentsTest, ASeriesPaysItsPrizeOnce) {
  const std::string roll = "/tournaments/rollRewardWheel";
  const std::string bet = R"({"cityId":"prague","selectedBet":1000})";
  const std::string city = R"({"cityId":"prague"})";
  EXPECT_EQ(GetErrorKey(roll, R"({"cityId":"atlantis","selectedBet":1000})"), Keys::TournamentCityDoesNotExist);
  EXPECT_EQ(GetErrorKey(roll, R"({"cityId":"prague","selectedBet":7})"), Keys::TournamentBetNotAvailable);
  EXPECT_EQ(GetErrorKey("/tournamentLobby/resumeSeries", city), Keys::TournamentSeriesNotStarted);
  EXPECT_EQ(GetCity("rome").AvailableBets.back().Bet, 1000) << "a bet of 5000 would take all of the player's chips";
  // Both offers are read before the series, since the trophy won later raises the points. The last
  // one has to be the bet of 1000 that is rolled below.
  data::TournamentBet first = GetCity("prague").AvailableBets.front();
  data::TournamentBet offer = GetCity("prague").AvailableBets.back();
  int reward = Get<data::TournamentWheelRolledReward>("POST /api/v1" + roll, bet).Reward;
  EXPECT_EQ(GetErrorKey(roll, bet), Keys::TournamentSeriesAlreadyStarted);
  EXPECT_EQ(CountChips(), 4000);
  EXPECT_NE(std::ranges::find(offer.Rewards, reward), offer.Rewards.end());

  EXPECT_EQ(PlayStage(true), KickReason::TournamentStageCompleted);
  EXPECT_EQ(PlayStage(false), KickReason::TournamentStageDefeated);
  EXPECT_EQ(GetErrorKey("/tournamentLobby/resumeSeries", city), Keys::TournamentSeriesStageDefeated);
  EXPECT_EQ(Retry("Free"), Keys::TournamentRetryOptionNotAvailable);  // only for VIPs
  EXPECT_EQ(Retry("AgainBet"), "");
  // The retry cost another bet of 1000, so 4000 chips became 3000.
  EXPECT_EQ(CountChips(), 3000);
  StartServer();  // simulates a crash
  // The restarted server needs the settings again. The series, in contrast, has to survive the
  // crash and continue at stage 2.
  ConfigureService(R"({"opponentDelay":0,"opponentWhims":0,"roomPause":0,"readyTime":300,"turnTime":300})");
  EXPECT_EQ(GetCity("prague").SeriesProgress->SeriesStage, 2);
  EXPECT_EQ(PlayStage(true), KickReason::TournamentSeriesCompleted);
  EXPECT_EQ(CountChips(), 3000 + reward);
  EXPECT_EQ(GetErrorKey("/tournaments/exitSeries", city), Keys::TournamentSeriesNotStarted);

  EXPECT_FALSE(GetCity("prague").SeriesProgress);
  EXPECT_EQ(GetCity("prague").CityProgress.AchievedTrophyTier, 1);
  // The trophy adds a tenth to the points: an offer of 50 would now show 55.
  EXPECT_EQ(GetCity("prague").AvailableBets[0].PointsReward, std::lround(1.1 * first.PointsReward))
      << "the announced points must include the bonus for the trophy";
  auto getShownTrophy = [this] {
    return Get<data::GetTrophiesResponse>("GET /api/v1/tournaments/getTrophies").SelectedTrophy;
  };
  EXPECT_TRUE(getShownTrophy()) << "the client has already put the first trophy beside the player's name";
  EXPECT_EQ(FetchText("POST /api/v1/tournaments/selectTrophy", R"({"cityId":""})"), "200 ");
  EXPECT_FALSE(getShownTrophy());
  EXPECT_EQ(GetErrorKey("/tournaments/selectTrophy", R"({"cityId":"rome"})"), Keys::TournamentTrophyNotAvailable);
  EXPECT_EQ(FetchText("POST /api/v1/tournaments/selectTrophy", city), "200 ");
  EXPECT_EQ(getShownTrophy()->TrophyTier, 1);
}

TEST_F(TournamentsTest, ArePromotedWithAPrizeThatThePlayerCanAfford) {
  const std::string playerPrefix = R"({"playerId":)" + std::to_string(player);
  FetchText("POST /control/games", playerPrefix + R"(,"won":3})");
  // Taking 4300 of the initial 5000 chips leaves 700, enough for a bet of 500 but not for one of
  // 1000.
  FetchText("POST /control/pay", playerPrefix + R"(,"amount":-4300})");
  std::string offer = FetchText("GET /api/v1/offers/lobby/getOffer?offerName=tournaments");
  EXPECT_NE(offer.find(R"("greatestRewardChipsCount":8000,)"), offer.npos) << "in Istanbul, for 500 chips\n" << offer;
}

TEST_F(TournamentsTest, AWonStageEarnsLeaguePoints) {
  Get<data::TournamentWheelRolledReward>("POST /api/v1/tournaments/rollRewardWheel",
                                         R"({"cityId":"prague","selectedBet":100})");
  EXPECT_EQ(PlayStage(true), KickReason::TournamentStageCompleted);
  auto season =
      Get<data::SeasonDataResponse<data::LeaguePlayerSeasonStatistics>>("GET /api/v1/leagues/getSeasonStatistics");
  EXPECT_GT(season.Data->Score, 0);
}

TEST_F(TournamentsTest, TooManyLossesEndTheSeries) {
  Get<data::TournamentWheelRolledReward>("POST /api/v1/tournaments/rollRewardWheel",
                                         R"({"cityId":"prague","selectedBet":100})");
  // Three defeats can be undone, here with a different option each time. Asking again right after
  // a success must fail and cost nothing, since the stage is open again.
  for (const char* option : {"Ads", "AgainBet", "Tickets"}) {
    EXPECT_EQ(PlayStage(false), KickReason::TournamentStageDefeated);
    EXPECT_EQ(Retry(option), "");
    EXPECT_EQ(Retry(option), Keys::TournamentSeriesStageNotDefeated);
  }
  EXPECT_EQ(PlayStage(false), KickReason::TournamentStageDefeatedWithoutOptions);
  EXPECT_FALSE(GetCity("prague").SeriesProgress);
  // One bet of 100 started the series and another paid for AgainBet; the retry with tickets took 5
  // of the 10.
  EXPECT_EQ(CountChips(), 5000 - 2 * 100);
  EXPECT_EQ(Get<data::CurrentPlayer>("GET /api/v1/auth/player").Tickets, 10 - 5);
}

// The player may finish a stage while others at the table still play. Whether this happens depends
// on the game, so the test plays one stage after another until it does, and then checks that the
// player can move on at once.
TEST_F(TournamentsTest, AnEarlyWinnerNeedNotWaitForTheOthers) {
  constexpr int MaxTries = 100;  // about one try in three succeeds
  const std::string roll = R"({"cityId":"london","selectedBet":250})";
  const std::string playerPrefix = R"({"playerId":)" + std::to_string(player);
  FetchText("POST /control/pay", playerPrefix + R"(,"amount":100000})");
  FetchText("POST /control/vip", playerPrefix + R"(,"seconds":1000})");
  bool isOutFirst = false;
  for (int i = 0; i < MaxTries && !isOutFirst; ++i) {
    std::optional<data::SeriesProgress> series = GetCity("london").SeriesProgress;
    // The series is missing in the first round and again once it has been completed or lost for
    // good. The retry inside the condition is a real request: if the free one succeeds, no new bet
    // is paid.
    if (!series) {
      Get<data::TournamentWheelRolledReward>("POST /api/v1/tournaments/rollRewardWheel", roll);
    } else if (series->SeriesStageStatus == data::SeriesStageStatus::Defeated && Retry("Free", "london") != "") {
      EXPECT_EQ(Retry("AgainBet", "london"), "");
    }
    int stage = GetCity("london").SeriesProgress->SeriesStage;
    Table& table = GoToTable("london");
    table.hub.On("Game_RoomUpdate", &table, [&table](const Table::Update& update) {
      bool isExitOffered = table.Self()->IsGameFinished();
      EXPECT_TRUE(!isExitOffered || update.IsGameOver()) << "the attack can still end in a draw";
    });
    EXPECT_EQ(Await(table.hub.Start()), "");
    EXPECT_TRUE(RunUntil([&] { return table.lastUpdate.IsGameOver(); }));
    // The player is finished but the table is not. Another stage must follow, because the checks
    // below expect stage + 1 and a new room.
    if (!table.lastUpdate.GameOver && stage < 3) {
      ConfigureService(R"({"opponentDelay":100})");  // so that the others are still playing
      // A loser would be removed from the room, so a player who is still there after the short
      // wait has won and is merely waiting for the table to end.
      isOutFirst = !RunUntil([&] { return table.kicked.has_value(); }, 0.5);
    }
    if (isOutFirst) {
      EXPECT_EQ(GetCity("london").SeriesProgress->SeriesStage, stage + 1);
      // The stage already counts as won, but the player still occupies the old room and has to
      // leave it to get a new one.
      EXPECT_EQ(GetErrorKey("/tournamentLobby/resumeSeries", R"({"cityId":"london"})"), Keys::PlayerAlreadyInRoom);
      EXPECT_EQ(Fetch("POST /game/" + table.lastUpdate.Id + "/exit").status, 200);
      EXPECT_NE(
          Get<data::RoomConnectionData>("POST /api/v1/tournamentLobby/resumeSeries", R"({"cityId":"london"})").RoomId,
          table.lastUpdate.Id);
    } else {
      ConfigureService(R"({"opponentDelay":0})");
      EXPECT_TRUE(RunUntil([&] { return table.kicked.has_value(); }));
    }
    table.Destroy();
  }
  EXPECT_TRUE(isOutFirst);
}

/// Several seasons have ended since the player's last visit.
TEST_F(TournamentsTest, APlayerWhoWasAwayKeepsTheirNewTitle) {
  for (const char* points : {"league", "grandTournament"}) {
    FetchText(std::string("POST /control/") + points,
              R"({"playerId":)" + std::to_string(player) + R"(,"amount":99999})");
  }
  ConfigureService(R"({"clockShift":1300000})");  // about two weeks
  SignIn();
  ASSERT_TRUE(RunUntil([&] { return Get<data::MailsResponse>("GET /api/v1/social/mails").Mails.size() > 1; }));
  // The later seasons, which ended without new points, must not take back the title that the first
  // one brought.
  EXPECT_EQ(Get<data::PlayerProfileSchema>("GET /api/v1/player/profile?scope=profilestatus,").ProfileStatusId,
            "legend");
}

TEST_F(TournamentsTest, TheGrandTournamentRanksAllWinners) {
  const std::string board = "GET /api/v1/grandTournament/getGrandTournamentLeaderboard?groupId=";
  EXPECT_FALSE(Get<data::GrandTournamentLeaderboardResponse>(board).Player);
  EXPECT_EQ(
      FetchText("POST /control/grandTournament", R"({"playerId":)" + std::to_string(player) + R"(,"amount":99999})"),
      "200 ");
  auto own = Get<data::GrandTournamentLeaderboardResponse>(board);
  EXPECT_EQ(own.SelectedGroupId, "gold");
  EXPECT_EQ(own.Player->Place, 1);
  EXPECT_EQ(own.SelectedGroup[0].PlayerPublic.Id, player);
  for (const data::GrandTournamentLeaderboardGroupResponse& group : own.Groups) {
    auto rows = Get<data::GrandTournamentLeaderboardResponse>(board + group.GroupId).SelectedGroup;
    for (std::size_t i = 0; i < rows.size(); ++i) {
      // Places run on across the groups: if a group begins at place 4, its rows must show 4, 5, 6
      // and so on.
      EXPECT_EQ(rows[i].Place, *group.FirstPlace + static_cast<int>(i));
    }
  }
  // A season of one second ends while the test waits. The wait is asserted because the next line
  // reads the first mail.
  ConfigureService(R"({"seasonSeconds":1})");
  ASSERT_TRUE(RunUntil([&] { return !Get<data::MailsResponse>("GET /api/v1/social/mails").Mails.empty(); }));
  data::Mail mail = Get<data::MailsResponse>("GET /api/v1/social/mails").Mails[0];
  EXPECT_EQ(mail.GetPayload<data::GrandTournamentReward>()->ProfileStatusIdReward, "legend");
  EXPECT_EQ(Get<data::PlayerProfileSchema>("GET /api/v1/player/profile?scope=profilestatus,").ProfileStatusId,
            "legend");
}

/// Clients celebrate when the group changes.
TEST_F(TournamentsTest, APlaceBehindTheGroupsIsNoNewGroup) {
  auto& social = scope->Make<net::HubConnection>(
      net::HubSettings{.url = address + "/socialSocket", .getToken = [token = token] { return ReturnToken(token); }});
  std::vector<std::string> groups;
  social.On("GrandTournament_PointsUpdated", &social, [&](const data::GrandTournamentPointsUpdatedMessage& message) {
    groups.push_back(message.OldGroupId + " - " + message.NewGroupId);
  });
  EXPECT_EQ(Await(social.Start()), "");
  // The first two amounts are too small for a group, and the last one lifts the player into gold.
  // Each request must yield one message, and the first two must name the same group twice, or
  // clients would celebrate for nothing.
  for (const char* amount : {"1", "1", "99999"}) {
    FetchText("POST /control/grandTournament",
              R"({"playerId":)" + std::to_string(player) + R"(,"amount":)" + amount + "}");
  }
  ASSERT_TRUE(RunUntil([&] { return groups.size() == 3; }));
  EXPECT_EQ(groups, (std::vector<std::string>{"none - none", "none - none", "none - gold"}));
}

}  // namespace

}  // namespace service
