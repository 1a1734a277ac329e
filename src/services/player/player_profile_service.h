#pragma once

#include <functional>

#include "client.h"
#include "data/player_profile_data.h"
#include "util/data_pipe.h"

namespace data {
struct LeaguePlayerSeasonStatistics;
struct PartyDataResponse;
struct Trophy;
}  // namespace data

namespace client {

/// A change of the player's hat, sent through the profile pipe. `Id` is empty if they took the hat off.
struct EquippedHat {
  std::string Id;
};

/// A change of the player's status, sent through the profile pipe.
struct PlayerProfileStatus {
  std::string StatusId;
};

/// Holds the profile of the signed-in player. Changes from the server are passed to the pipe:
///
///   pipe->AcceptData(currentPlayer);
class PlayerProfileService : public Service {
 public:
  PlayerProfileService();

  Event<> ProfileUpdated;

  const data::PlayerProfileData& PlayerProfile() const { return _profile; }

  /// Changes the profile and raises ProfileUpdated.
  void UpdatePlayerProfile(const std::function<void(data::PlayerProfileData& profile)>& action);

  /// Returns the profile as other players see it.
  data::PlayerPublic GetPlayerPublic() const;

 private:
  void UpdateLeagueData(const data::PartyDataResponse& party);
  void UpdateFromSchema(const data::PlayerProfileSchema& schema);
  void SetBalances(const std::vector<data::ResourceData>& resources);

  /// Calls `change` whenever `Data` is passed to the profile pipe.
  template <class Data>
  void UpdateOn(void (*change)(data::PlayerProfileData& profile, const Data& data));

  Inject<DataPipe<data::PlayerProfileData>> _profilePipe;
  data::PlayerProfileData _profile;
};

}  // namespace client
