#pragma once

#include "data/leagues.h"
#include "players/badge/league_component.h"
#include "services/sounds/sound_type.h"
#include "social/mail/mail_popup.h"
#include "ui/states/states.h"

namespace client {

class LeaguesService;
class PlayerProfileService;
class TableSettings;

/// The popup that appears at the end of a season, or when the player is promoted earlier. Shows the old league, the new
/// league and the rewards.
class LeagueRewardPopup : public MailPopup<data::LeagueSeasonReward> {
 public:
  LeagueRewardPopup() : MailPopup("Failed to process league reward mail") {}

  void OnActivate() override;
  void OnRemove() override;

 private:
  std::optional<SoundType> OpenSound() const override { return _sound; }
  void Show(const data::LeagueSeasonReward& reward, data::MailType type) override;

  Inject<LeaguesService> _leagues;
  Child<States> _look{"look"};
  Child<Animator> _timeline{"timeline"};
  Child<LeagueComponent> _oldLeague{"oldLeague"};
  Child<LeagueComponent> _newLeague{"newLeague"};
  Child<LocalizedText> _subtitle{"subtitle"};
  Child<Node> _rewards{"rewards"};
  std::string_view _animationTrigger;
  SoundType _sound = SoundType::LeagueRewardPopupStay;
};

/// Shows mail about league rewards. If the mail sets MaximizeSelectedBet, also selects the highest bet that the player
/// can now afford.
class LeagueMailHandler : public MailPopupHandler<LeagueRewardPopup, data::MailType::LeagueSeasonReward,
                                                  data::MailType::LeagueBreakthroughReward> {
 public:
  Task<bool> Handle(data::Mail mail, CancellationToken token) override;

 private:
  void MaximizeSelectedBet();

  Inject<PlayerProfileService> _profile;
  Inject<TableSettings> _tableSettings;
};

}  // namespace client
