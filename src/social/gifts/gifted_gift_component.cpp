#include "gifted_gift_component.h"

#include "players/badge/player_info_component_with_profile_button.h"
#include "runtime/iui_controller.h"
#include "ui/framework/dialog_base.h"
#include "util/text_helper.h"

namespace client {

class GiftsScreen;

GiftedGiftComponent::GiftedGiftComponent() { _openProfileButton->Clicked.Add(this, &GiftedGiftComponent::OpenProfile); }

void GiftedGiftComponent::Show(const data::GiftedGiftFromPlayer& gift) {
  _playerId = gift.FromPlayer.Id;
  _gift->SetImage(gift.ImageUrl);
  _name->SetData(gift.FromPlayer);
  if (gift.ExpirationTimestamp) {
    _expiration->SetText("ui.profile.caption.gift_duration_and_sender",
                         {FormatUtcDate(*gift.ExpirationTimestamp / 1000, "%d.%m.%Y")});
  } else {
    _expiration->SetText("ui.profile.caption.endless_gift");
  }
}

/// Opens the sender's profile in place of the open profile and the list of gifts. They close silently, so that only the
/// new profile plays a sound.
void GiftedGiftComponent::OpenProfile() {
  if (!_profiles) {
    return;
  }
  // These are copied, because closing the dialogs may destroy this object.
  IProfileDialogs& profiles = *_profiles;
  std::int64_t playerId = _playerId;
  GetNode().FindAncestor<DialogBase>()->MuteSounds();  // for the GiftsScreen; CloseProfile() mutes the profile
  profiles.CloseProfile();
  _uiController->PopScreen<GiftsScreen>();
  profiles.OpenProfile(playerId);
}

}  // namespace client
