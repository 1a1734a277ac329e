/*
 * Checks the league rules at three levels: the scoring of bots as a plain function, the seasons of
 * a Service object whose clock is shifted by hand, and the answers that a signed-in client gets.
 * The client tests add points through a control request, which brings the player into a party, and
 * then compare statistics, standings, profiles and mails with each other. Seasons are ended by
 * shortening them or by moving the clock, after which the tests wait for the mails.
 */
#include "data/offers.h"
#include "data/player_profile.h"
#include "service/leagues/league_rules.h"
#include "service_test.h"
#include "util/result_keys.h"

namespace service {

namespace {

class LeaguesTest : public ServiceTest {
 protected:
  // Uses the player member, so a test must store the id from SignIn there first.
  void AddPoints(std::int64_t points) {
    EXPECT_EQ(FetchText("POST /control/league",
                        R"({"playerId":)" + std::to_string(player) + R"(,"amount":)" + std::to_string(points) + "}"),
              "200 ");
  }

  auto GetStatistics() {
    return Get<data::SeasonDataResponse<data::LeaguePlayerSeasonStatistics>>("GET /api/v1/leagues/getSeasonStatistics");
  }
  auto GetParty() {
    return Get<data::SeasonDataResponse<data::PartyDataResponse>>("GET /api/v1/leagues/getPlayerParty");
  }
  std::vector<data::Mail> GetMails() { return Get<data::MailsResponse>("GET /api/v1/social/mails").Mails; }

  data::PlayerProfileSchema GetProfile(std::int64_t id) {
    return Get<data::PlayerProfileSchema>("GET /api/v1/player/profile/" + std::to_string(id) + "?scope=leaguedata,");
  }

  std::int64_t player = 0;
};

TEST(LeagueRulesTest, BotScoresGrowButReachNoBreakthrough) {
  for (const League& league : AllLeagues()) {
    int idleCount = 0;
    for (std::uint64_t player = 0; player < 2000; ++player) {
      std::int64_t last = 0;
      // Adding 0.1 ten times gives slightly less than 1, so the loop makes 11 steps and the last
      // one is practically the end of the season.
      for (double progress = 0; progress <= 1; progress += 0.1) {
        std::int64_t points = SimulateBotPoints(player, league, progress);
        ASSERT_GE(points, last);
        last = points;
      }
      // A league without a breakthrough score passes; in the others even the final points must
      // stay below it.
      ASSERT_TRUE(!league.breakthroughScore || last < league.breakthroughScore);
      idleCount += last == 0 ? 1 : 0;
    }
    // Some bots may stay at 0 points, but fewer than 400 of the 2000, which is a fifth.
    EXPECT_LT(idleCount, 400);
  }
}

TEST(LeagueSeasonsTest, BeginInThePastEvenIfTheClockIsSetBack) {
  constexpr double Week = 7 * 24 * 60 * 60;
  TemporaryFolder folder;
  Service service(folder);
  // The second tick happens three weeks ahead and may begin a season there. Once the clock is
  // back, the third tick must not leave a current season that starts in the future.
  for (double clockShift : {0.0, 3 * Week, 0.0}) {
    service.settings.ClockShift = clockShift;
    service.leagues.Tick();
  }
  EXPECT_LE(service.leagues.CurrentSeason()->startTime, service.settings.NowSeconds());
}

TEST(LeagueSeasonsTest, SettingTheClockBackEndsABoost) {
  TemporaryFolder folder;
  Service service(folder);
  std::int64_t player = service.accounts.Create();
  service.settings.ClockShift = 2 * 24 * 60 * 60;
  service.leagues.ExtendBoost(player, 60);
  EXPECT_EQ(service.leagues.GetPointsMultiplier(player), 2);
  // The end of the boost now lies about two days ahead, so comparing the time with that end alone
  // would keep the multiplier at 2.
  service.settings.ClockShift = 0;
  EXPECT_EQ(service.leagues.GetPointsMultiplier(player), 1);
}

TEST_F(LeaguesTest, APartyMatchesItsSeasonStatistics) {
  player = SignIn().PlayerId;
  EXPECT_TRUE(GetStatistics().IsSeasonActive);
  EXPECT_FALSE(GetStatistics().Data->IsInParty);
  EXPECT_EQ(GetParty().Data->LeaguesConfig.size(), 3);
  // The first points bring the player into a party; until then the statistics exist but report
  // none.
  AddPoints(500);
  data::LeaguePlayerSeasonStatistics statistics = *GetStatistics().Data;
  data::PartyDataResponse party = *GetParty().Data;
  EXPECT_EQ(statistics.Score, 500);
  int place = 0;
  // Higher than the scores expected here, so the first member passes the check for descending
  // order.
  std::int64_t last = 1e9;
  std::map<data::LeagueAction, int> counts;
  for (const data::Subgroup& group : party.Leaderboard->Subgroups) {
    counts[group.Action] += static_cast<int>(group.Members.size());
    for (const data::LeaderboardPlayer& member : group.Members) {
      ++place;
      EXPECT_LE(member.Score, last);
      last = member.Score;
      // Comparing two conditions covers both directions: the player stands at the reported place
      // and no other member has that id.
      EXPECT_EQ(member.PlayerId == player, place == statistics.Place);
    }
  }
  EXPECT_EQ(place, 20);
  // The last member of the last group must have place 20, the size of the party.
  std::int64_t rival = party.Leaderboard->Subgroups.back().Members.back().PlayerId;
  for (auto [id, expected] : {std::pair(rival, std::optional(20)), {player, statistics.Place}}) {
    EXPECT_EQ(GetProfile(id).LeagueData->Place, expected) << "the profile must match the standings";
  }
  EXPECT_EQ(counts, statistics.SubgroupPlayersCount);
  std::set<std::optional<int>> places;
  // The ids 2, 5, ... 59 are 20 players, so 20 different places mean that none is shared. A
  // missing place would sort first and turn the 1 expected below into 0.
  for (std::int64_t stranger = 2; stranger < 60; stranger += 3) {  // in another league
    places.insert(GetProfile(stranger).LeagueData->Place);
  }
  EXPECT_EQ(places.size(), 20) << "players of the same party must have different places";
  EXPECT_EQ(places.begin()->value_or(0), 1);
  EXPECT_EQ(places.rbegin()->value_or(0), 20);

  // Added to the 500 points from before, so the total is certainly above the breakthrough score.
  AddPoints(*party.BreakthroughScore);  // promotes the player immediately
  EXPECT_EQ(GetStatistics().Data->LeagueId, "silver");
  std::vector<data::Mail> mails = GetMails();
  ASSERT_EQ(mails.size(), 1);
  EXPECT_EQ(mails[0].Type, data::MailType::LeagueBreakthroughReward);
  ConfigureService(R"({"seasonSeconds":0})");
  ASSERT_TRUE(RunUntil([&] { return !GetStatistics().IsSeasonActive; }));
}

TEST_F(LeaguesTest, FreeChipsMatchTheLeagueBeforeTheFirstGame) {
  player = SignIn().PlayerId;
  // The server is stopped while the row is written, and the new one starts from the same folder.
  // The player thus has a league without being in a party, and the offer must follow that league.
  server.reset();
  Database(folder / "accounts.db").Run("insert into leagues values (?, 'silver')", player);
  StartServer();
  EXPECT_FALSE(GetStatistics().Data->IsInParty);
  auto offers = Get<data::LobbyOfferResponse>("POST /api/v1/offers/lobby").Offers;
  EXPECT_EQ(data::GetOffer<data::RewardedOfferResponse>(offers, "rewarded").value.value().RewardsLeague, "silver");
}

TEST_F(LeaguesTest, AWeekAwayDoesNotRelegateThePlayer) {
  auto setDay = [this](int day) {
    // Twelve days are 1,036,800 seconds, far below this token lifetime, so the sign-in survives
    // the jumps of the clock.
    ConfigureService(R"({"tokenLifetime":100000000,"clockShift":)" + std::to_string(day * 24 * 60 * 60) + "}");
  };
  setDay(0);
  player = SignIn().PlayerId;
  AddPoints(990);
  setDay(10);  // the season has ended on day 4, so the next one must not end on day 11
  ASSERT_TRUE(RunUntil([&] { return !GetMails().empty(); }));
  setDay(12);
  // A second mail would mean that the season joined on return ended after less than two days; the
  // wait is expected to run out.
  EXPECT_FALSE(RunUntil([&] { return GetMails().size() > 1; }, 0.5));
}

// The 990 points make the player rise in the first short season, and the next one without points
// makes them fall again. After that, further seasons must pass without mails.
TEST_F(LeaguesTest, EachMissedSeasonSendsOneMailAndPaysOnce) {
  player = SignIn().PlayerId;
  AddPoints(990);
  ConfigureService(R"({"seasonSeconds":1})");
  ASSERT_TRUE(RunUntil([&] { return GetMails().size() == 2; }));
  EXPECT_FALSE(RunUntil([&] { return GetMails().size() > 2; }, 2.5));  // the player has not played since then
  std::vector<data::Mail> mails = GetMails();
  ASSERT_EQ(mails.size(), 2);
  data::LeagueSeasonReward first = *mails[0].GetPayload<data::LeagueSeasonReward>();
  EXPECT_EQ(first.Action, data::LeagueAction::Rise);
  EXPECT_EQ(first.NewLeague, "silver");
  data::LeagueSeasonReward second = *mails[1].GetPayload<data::LeagueSeasonReward>();
  EXPECT_EQ(second.Action, data::LeagueAction::Fall);
  EXPECT_EQ(second.NewLeague, "bronze");

  // The balance is read before the first claim and after the second, so the difference shows that
  // the reward was paid exactly once.
  std::int64_t before = Get<data::CurrentPlayer>("GET /api/v1/auth/player").Chips;
  const std::string claimMail = "GET /api/v1/social/processMail/" + std::to_string(mails[0].Id);
  EXPECT_EQ(FetchText(claimMail), "200 ");
  EXPECT_NE(FetchText(claimMail).find(client::ResultKeys::MailDoesNotExist), std::string::npos);
  EXPECT_EQ(Get<data::CurrentPlayer>("GET /api/v1/auth/player").Chips, before + first.Rewards[0].Amount);
  // From here on the requests carry Bob's token, and a mail of the first player must be refused to
  // him.
  SignIn("Bob");
  EXPECT_NE(FetchText("GET /api/v1/social/processMail/" + std::to_string(mails[1].Id)).find("400"), std::string::npos);
}

}  // namespace

}  // namespace service
