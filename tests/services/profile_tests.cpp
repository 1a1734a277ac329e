/*
 * Checks that presets load from the asset folder and that a player profile follows server
 * messages. The messages go through a DataPipe, and the test reads the profile through a reference
 * taken once, so the service must update that object in place. The messages build on each other,
 * so their order matters.
 */
#include <gtest/gtest.h>

#include "data/leagues.h"
#include "data/tournaments.h"
#include "services/configs/presets_service.h"
#include "services/player/player_profile_service.h"

namespace client {

namespace {

TEST(Presets, LoadCompletely) {
  Loop loop;
  auto scope = Scope::Create("test", [](Scope& test) {
    test.Singleton<PresetsService>(std::filesystem::path("assets/presets"));
    test.Singleton<GameSpecificPresetsService>(std::filesystem::path("assets/presets"), std::string("quarn"));
  });
  EXPECT_EQ(scope->Get<PresetsService>().ResultsPresets.GetResultPresetOrDefault("id_copied").Severity,
            data::ErrorSeverity::Info);
  EXPECT_EQ(scope->Get<GameSpecificPresetsService>().GamePresets.GetTablePreset("gold").Key, "gold");
  // An unknown key does not fail but falls back to the green preset.
  EXPECT_EQ(scope->Get<GameSpecificPresetsService>().GamePresets.GetTablePreset("violet").Key, "green");
}

TEST(PlayerProfile, AppliesServerUpdates) {
  using namespace data;
  Loop loop;
  auto scope = Scope::Create("test", [](Scope& test) {
    test.Singleton<DataPipe<PlayerProfileData>>();
    test.Singleton<PlayerProfileService>();
  });
  auto& service = scope->Get<PlayerProfileService>();
  const PlayerProfileData& profile = service.PlayerProfile();
  int updates = 0;
  service.ProfileUpdated.Add(&service, [&] { ++updates; });
  auto accept = [&](const auto& data) { scope->Get<DataPipe<PlayerProfileData>>().AcceptData(data); };

  accept(CurrentPlayer{.Id = 7, .Name = "Ann", .Chips = 10, .Tickets = 2});
  // The later entry of a currency wins, so Chips end at 20, while Tickets are not in the list and
  // stay at 2.
  accept(std::vector<ResourceData>{{Currency::Chips, 10}, {Currency::LeaguePoints, 7}, {Currency::Chips, 20}});
  EXPECT_EQ(profile.Wallet.Chips, 20);
  EXPECT_EQ(profile.Wallet.Tickets, 2);

  PartyDataResponse party{.LeagueId = "gold", .IsInParty = true, .Leaderboard = Leaderboard{{Subgroup{}, Subgroup{}}}};
  // The place counts across subgroups: three members come before player 7, which gives 4. Without
  // player 7, it is 3 + 2 = 5.
  party.Leaderboard->Subgroups[0].Members.resize(3);
  party.Leaderboard->Subgroups[1].Members = {{.PlayerId = 7, .Name = "Anna"}, {.PlayerId = 8}};
  accept(party);
  EXPECT_EQ(profile.LeagueData.Place, 4);
  EXPECT_EQ(profile.Name, "Anna");
  party.Leaderboard->Subgroups[1].Members[0].PlayerId = 9;
  accept(party);
  EXPECT_EQ(profile.LeagueData.Place, 5);

  // Just the requested scopes are applied. The empty league of the first schema and the empty name
  // of the second one are therefore ignored.
  PlayerProfileSchema schema{.RequestedScopes = PlayerScopedProfileQuery(PlayerProfileScopes::Name), .Name = "Bea"};
  accept(schema);
  EXPECT_EQ(profile.LeagueData.LeagueId, "gold");
  schema.RequestedScopes = PlayerScopedProfileQuery(PlayerProfileScopes::LeagueData);
  schema.Name = "";
  accept(schema);
  EXPECT_EQ(profile.Name, "Bea");
  EXPECT_EQ(profile.LeagueData.LeagueId, "");
  accept(Trophy{.CityId = "rome"});  // without a tier, it does not count
  EXPECT_FALSE(profile.SelectedTrophy.IsEquipped());
  // Seven messages were accepted, and even the trophy that does not count raised an update.
  EXPECT_EQ(updates, 7);
}

}  // namespace

}  // namespace client
