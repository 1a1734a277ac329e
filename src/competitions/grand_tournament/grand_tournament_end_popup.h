#pragma once

#include "data/grand_tournament.h"
#include "players/badge/player_name_component.h"
#include "social/mail/mail_popup.h"
#include "ui/widgets/localized_text.h"

namespace client {

class LocalizationService;
class PlayerProfileService;

/// The popup that shows the player's final place in a season of the grand tournament, and the rewards.
class GrandTournamentEndPopup : public MailPopup<data::GrandTournamentReward> {
 public:
  GrandTournamentEndPopup() : MailPopup("Failed to process grand tournament reward mail") {}

 private:
  void Show(const data::GrandTournamentReward& reward, data::MailType type) override;
  void ShowStatusReward(const data::GrandTournamentReward& reward);
  void ShowVipDays(int days);

  Inject<LocalizationService> _localization;
  Inject<PlayerProfileService> _profile;
  Inject<PresetsService> _presets;
  Child<States> _look{"look"};
  Child<Text> _place{"place"};
  Child<Node> _rewards{"rewards"};
  Child<Node> _status{"status"};
  Child<LocalizedText> _statusRewardTitle{"statusRewardTitle"};
  Child<PlayerNameComponent> _playerName{"playerName"};
  Child<Node> _vip{"vip"};  // inside `_status`
  Child<LocalizedText> _vipText{"vipText"};
};

}  // namespace client
