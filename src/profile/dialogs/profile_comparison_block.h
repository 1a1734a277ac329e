/*
 * Declares a floating menu that sets the local player's statistics beside an opponent's. SetValue
 * fills only the opponent's side, while UpdateSelfStatistics fills the other from cached data.
 * Toggle starts TryLoadSelfProfile when the menu opens.
 */
#pragma once

#include "data/player_profile.h"
#include "profile_comparison_player_container.h"
#include "ui/widgets/floating_menu.h"
#include "util/atomic_bool.h"
#include "util/data_pipe.h"

namespace data {
struct PlayerProfileData;
}  // namespace data

namespace client {

class PlayerProfileService;
class SocialServerMethods;

/// Compares another player's statistics with the local player's.
class ProfileComparisonBlock : public FloatingMenuBase {
 public:
  ProfileComparisonBlock();

  void SetValue(const data::PlayerPublic& opponent, const data::PlayerProfileSchema& profile);
  void Toggle();

 private:
  void UpdateSelfStatistics();
  Task<> TryLoadSelfProfile();
  void SetLoading(bool isLoading);

  Inject<PlayerProfileService> _playerProfileService;
  Inject<SocialServerMethods> _social;
  Inject<DataPipe<data::PlayerProfileData>> _profileUpdates;
  Child<ProfileComparisonPlayerContainer> _selfContainer{"self"};
  Child<ProfileComparisonPlayerContainer> _opponentContainer{"opponent"};
  Child<Node> _content{"content"};
  Child<Node> _loader{"loader"};
  // Claimed while TryLoadSelfProfile runs, so that closing and reopening the menu during a load
  // doesn't send a second request.
  AtomicBool _isLoading;
};

}  // namespace client
