#pragma once

#include "player_profile.h"
#include "resources.h"

namespace data {

struct PlayerWallet {
  std::int64_t Chips = 0;
  std::int64_t Tickets = 0;

  std::int64_t GetResourceAmount(Currency currency) const {
    switch (currency) {
      case Currency::Chips:
        return Chips;
      case Currency::Tickets:
        return Tickets;
      default:
        return 0;
    }
  }
};

/// The player's league. The place is only set if the player is in a party, a group of players who compete during a
/// season.
struct PlayerLeagueData {
  PlayerLeagueData() = default;
  PlayerLeagueData(bool isInParty, std::string leagueId, std::optional<int> place)
      : IsInParty(isInParty), LeagueId(std::move(leagueId)) {
    if (isInParty) {
      Place = place.value_or(0);
    }
  }

  bool IsInParty = false;
  std::string LeagueId;
  std::optional<int> Place;

  PlayerLeagueData WithLeagueId(std::string leagueId) const { return {IsInParty, std::move(leagueId), Place}; }
};

/// The trophy that the player has chosen to display, if any.
struct PlayerTrophy {
  PlayerTrophy() = default;
  PlayerTrophy(std::string cityId, std::optional<int> trophyTier);  // logs an error unless both or neither are given

  std::string CityId;
  std::optional<int> TrophyTier;

  bool IsEquipped() const { return !CityId.empty(); }
};

/// The client's own data about the local player. Never sent to the server.
struct PlayerProfileData {
  std::int64_t Id = 0;
  std::string Name;
  std::string Avatar;
  std::string HatId;
  PlayerWallet Wallet;
  std::vector<std::string> CompletedTutorialSteps;
  std::optional<PlayerStats> GameStatistics;  // none until it is loaded
  PlayerLeagueData LeagueData;
  PlayerTrophy SelectedTrophy;
  std::string ProfileStatusId;
  bool DebugPanelEnabled = false;
};

/// The local player's new name. Published when the server has accepted it.
struct PlayerProfileNameData {
  std::string Name;
};

}  // namespace data
