#pragma once

#include "profile_comparison_block.h"
#include "profile_dialog_base.h"
#include "social/friends/public_profile_friendship_buttons.h"

namespace client {

/// Shows another player's profile, with buttons to befriend the player, send a gift and compare statistics.
class PublicProfileDialog : public ProfileDialogBase {
 public:
  PublicProfileDialog();

  Task<> SetPlayerInfo(std::int64_t playerId) { return LoadProfile(playerId); }

 private:
  void OnProfileLoaded(const data::PlayerProfileSchema& profile) override;

  Child<PublicProfileFriendshipButtons> _friendshipButtons{"friendship"};
  Child<Button> _compareButton{"compare"};
  Child<Button> _openGiftShopButton{"openGiftShop"};
  Child<ProfileComparisonBlock> _comparisonBlock{"comparison"};
};

}  // namespace client
