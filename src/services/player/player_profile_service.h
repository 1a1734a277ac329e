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

/// The hat that the player has put on, or an empty text for none.
struct EquippedHat {
  std::string Id;
};

/// The new status of the player.
struct PlayerProfileStatus {
  std::string StatusId;
};

/// Knows the player who is signed in. What changes the profile is handed to the pipe, by whoever gets it from the
/// server:  pipe->AcceptData(currentPlayer)
class PlayerProfileService : public Service {
 public:
  PlayerProfileService();

  Event<> ProfileUpdated;

  const data::PlayerProfileData& PlayerProfile() const { return _profile; }

  /// Changes the profile and tells everybody.
  void UpdatePlayerProfile(const std::function<void(data::PlayerProfileData& profile)>& action);

  /// How others see the player.
  data::PlayerPublic GetPlayerPublic() const;

 private:
  void AcceptLeagueParty(const data::PartyDataResponse& party);
  void AcceptSchema(const data::PlayerProfileSchema& schema);
  void AcceptResources(const std::vector<data::ResourceData>& resources);

  template <class Data>
  void On(void (*change)(data::PlayerProfileData& profile, const Data& data));

  Inject<DataPipe<data::PlayerProfileData>> _pipe;
  data::PlayerProfileData _profile;
};

}  // namespace client
