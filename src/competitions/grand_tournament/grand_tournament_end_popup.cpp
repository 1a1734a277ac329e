/*
 * Fills the popup for a grand tournament reward with the place, the look of the group and one
 * entry for each resource. A profile status, and the VIP days that may come with it, are shown
 * only if the reward has them.
 */
#include "grand_tournament_end_popup.h"

#include "services/configs/presets_service.h"
#include "services/player/player_profile_service.h"
#include "services/texts/localization_service.h"
#include "ui/widgets/currency_widgets.h"

namespace client {

void GrandTournamentEndPopup::Show(const data::GrandTournamentReward& reward, data::MailType) {
  _place->SetText(std::to_string(reward.Place));
  _look->ApplyItems(reward.GroupId);
  for (const data::ResourceData& resource : reward.Rewards) {
    Make<ResourceRewardComponent>(*_rewards).ShowFullReward(resource);
  }
  // An empty id stands for no status. ShowStatusReward relies on this check, as it looks up the
  // preset by that id.
  bool hasStatusReward = !reward.ProfileStatusIdReward.empty();
  _status->SetActive(hasStatusReward);
  if (hasStatusReward) {
    ShowStatusReward(reward);
  }
}

void GrandTournamentEndPopup::ShowStatusReward(const data::GrandTournamentReward& reward) {
  const data::StatusPreset& preset = _presets->StatusPresets.GetStatusPresetOrDefault(reward.ProfileStatusIdReward);
  // The name appears with the status from the reward, whatever the profile holds at that moment.
  _playerName->SetData(_profile->PlayerProfile().Name, preset.StatusId);
  _statusRewardTitle->SetText(preset.StatusRewardTitleLocalizationKey);
  bool includesVip = reward.VipStatusRewardDurationDays.has_value();
  _vip->SetActive(includesVip);
  if (includesVip) {
    ShowVipDays(*reward.VipStatusRewardDurationDays);
  }
}

void GrandTournamentEndPopup::ShowVipDays(int days) {
  _vipText->SetText("ui.tournament_rating_reward.text.vip_days",
                    {{"vip_days_amount", _localization->FormatDays(days)}});
}

}  // namespace client
