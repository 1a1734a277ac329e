#include "rewarded_offer_league_reward_component.h"

namespace client {

namespace {

constexpr std::size_t MaxLength = 4;

}  // namespace

void RewardedOfferLeagueRewardComponent::Initialize(const data::LeaguePreset& league,
                                                    const data::ResourceData& reward) const {
  _icon->SetPicture(_pictures->FindPicture(league.ImageMedium));
  _name->SetText(league.NameKey);
  _reward->ShowShortReward(reward, MaxLength, false);
}

}  // namespace client
