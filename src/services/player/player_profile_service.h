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

/// The player's new hat. `Id` is empty if the player has taken the hat off. Pass this to the profile pipe after a
/// change.
struct EquippedHat {
  std::string Id;
};

/// The player's status. Pass this to the profile pipe when the status has been loaded or changed.
struct PlayerProfileStatus {
  std::string StatusId;
};

/// Holds the profile of the signed-in player. To update it with data from the server, pass the data to the profile
/// pipe:
///
///   pipe->AcceptData(currentPlayer);
class PlayerProfileService : public Service {
 public:
  PlayerProfileService();

  Event<> ProfileUpdated;

  const data::PlayerProfileData& PlayerProfile() const { return _profile; }

  /// Calls `action`, which can modify the profile, and then raises ProfileUpdated.
  void UpdatePlayerProfile(const std::function<void(data::PlayerProfileData& profile)>& action);

  /// Returns the part of the profile that other players can see.
  data::PlayerPublic GetPlayerPublic() const;

 private:
  void UpdateLeagueData(const data::PartyDataResponse& party);
  void UpdateFromSchema(const data::PlayerProfileSchema& schema);
  void SetBalances(const std::vector<data::ResourceData>& resources);

  /// Calls `change` whenever `Data` is passed to the profile pipe.
  template <class Data>
  void UpdateOn(void (*change)(data::PlayerProfileData& profile, const Data& data));

  Inject<DataPipe<data::PlayerProfileData>> _profileUpdates;
  data::PlayerProfileData _profile;
};

}  // namespace client
