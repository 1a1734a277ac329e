#pragma once

#include "player_profile.h"
#include "resources.h"

namespace data {

struct PlayerWallet {
  std::int64_t Chips = 0;
  std::int64_t Tickets = 0;

  std::int64_t GetResourceAmount(Currency currency) const {
    return currency == Currency::Chips ? Chips : currency == Currency::Tickets ? Tickets : 0;
  }
};

/// The league of the player, and the place in the party if there is one.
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

/// The trophy that the player shows, or none.
struct PlayerTrophy {
  PlayerTrophy() = default;
  PlayerTrophy(std::string cityId, std::optional<int> trophyTier);  // both or none, else it is none

  std::string CityId;
  std::optional<int> TrophyTier;

  bool IsEquipped() const { return !CityId.empty(); }
};

/// What the client knows of the player who is signed in. It is never sent.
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

/// A name that the server has accepted.
struct PlayerProfileNameData {
  std::string Name;
};

}  // namespace data
