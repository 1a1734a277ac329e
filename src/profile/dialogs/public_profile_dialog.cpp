/*
 * Connects the buttons for comparing and for gifts, and passes each loaded profile to the parts
 * that only another player's dialog has.
 */
#include "public_profile_dialog.h"

#include "social/gifts/gift_shop_screen.h"

namespace client {

PublicProfileDialog::PublicProfileDialog() {
  _compareButton->Clicked.Add(this, [this] { _comparisonBlock->Toggle(); });
  _openGiftShopButton->Clicked.Add(this, [this] {
    if (auto* shop = _uiController->PushScreen<GiftShopScreen>()) {
      // Read at the click, so the shop gets the player and friendship shown at that moment.
      shop->Initialize(PlayerPublic(), _friendshipButtons->IsFriend());
    }
  });
}

void PublicProfileDialog::OnProfileLoaded(const data::PlayerProfileSchema& profile) {
  _comparisonBlock->SetValue(PlayerPublic(), profile);
  // A profile without a friend status counts as that of a stranger.
  _friendshipButtons->SetValue(PlayerPublic(), profile.FriendStatus.value_or(data::FriendStatus::NotFriend),
                               profile.FriendshipRequestCooldown);
  _profile->Photos->SetValue(PlayerPublic().Id, profile, /*isSelfProfile=*/false);
}

}  // namespace client
