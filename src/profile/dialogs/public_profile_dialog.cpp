#include "public_profile_dialog.h"

namespace client {

PublicProfileDialog::PublicProfileDialog() {
  _compareButton->Clicked.Add(this, [this] { _comparisonBlock->Toggle(); });
  _openGiftShopButton->SetActive(false);
}

void PublicProfileDialog::OnProfileLoaded(const data::PlayerProfileSchema& profile) {
  _comparisonBlock->SetValue(PlayerPublic(), profile);
  _profile->Photos->SetValue(PlayerPublic().Id, profile, false);
}

}  // namespace client
