/*
 * Fills one row of the list of rewards by league with the league's picture, translated name and
 * reward in short form.
 */
#include "rewarded_offer_league_reward_component.h"

namespace client {

void RewardedOfferLeagueRewardComponent::Initialize(const data::LeaguePreset& league,
                                                    const data::ResourceData& reward) const {
  _icon->SetPicture(_pictures->FindPicture(league.ImageMedium));
  _name->SetText(league.NameKey);
  _reward->ShowShortReward(reward);
}

}  // namespace client
