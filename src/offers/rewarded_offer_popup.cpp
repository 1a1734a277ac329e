/*
 * Draws the offer of a reward for an ad, with a hint panel that lists the rewards by league.
 * ShowOffer chooses between the claimable look and a countdown, then rebuilds the list. The
 * animator's "IsShow" flag holds whether the hint is open, and the back button reads it from
 * there.
 */
#include "rewarded_offer_popup.h"

#include "data/presets.h"
#include "offers_service.h"
#include "rewarded_offer_league_reward_component.h"
#include "services/configs/presets_service.h"

namespace client {

RewardedOfferPopup::RewardedOfferPopup() {
  _hintButton->Clicked.Add(this, [this] { ToggleHint(true); });
  _hintPanel->Clicked.Add(this, [this] { ToggleHint(false); });
  _offers->OffersUpdated.Add(this, &RewardedOfferPopup::RedrawUnlessClaiming);
  ToggleHint(false);
}

HandleBackButtonResult RewardedOfferPopup::HandleBackButton() {
  if (!_hintAnimator->IsOn("IsShow")) {
    return FramedOfferPopup::HandleBackButton();
  }
  ToggleHint(false);
  // Block keeps this press from also reaching the popup, so closing the popup takes a second
  // press.
  return HandleBackButtonResult::Block;
}

void RewardedOfferPopup::ToggleHint(bool isShown) const {
  _hintAnimator->Set("IsShow", isShown);
  // A hidden panel must not take touches meant for the controls of the popup.
  _hintPanel->GetNode().SetTouchable(isShown);
}

void RewardedOfferPopup::ShowOffer() {
  const data::RewardedOfferResponse& offer = Offer();
  if (const data::ResourceData* reward = offer.FindReward()) {
    _reward->ShowShortReward(*reward);
  } else {  // still show the offer, because the server decides what the player gets for claiming it
    LogError("No rewards in rewarded offer");
  }
  const data::LeaguePreset& league = _presets->LeaguePresets.GetLeaguePreset(offer.RewardsLeague);
  _playerLeagueIcon->SetPicture(_pictures->FindPicture(league.ImageMedium));
  if (Handler().CanClaim()) {
    _offerFrame->ShowOffer(offer);
  } else {
    // When the countdown ends, the state is updated so that an open popup can move on from
    // waiting.
    _offerFrame->ShowCountdown(offer.NextChargeTimestamp, [this] { TryUpdateState(); });
  }
  ShowRewardsByLeague();
}

/// Lists the reward for each league. Higher leagues get higher rewards, so sorting by reward puts the leagues in order.
void RewardedOfferPopup::ShowRewardsByLeague() const {
  const auto& availableRewards = Offer().AvailableRewards;
  std::vector<std::pair<std::string, data::ResourceData>> rewardsByLeague;
  for (const auto& [leagueId, rewards] : availableRewards) {
    if (!rewards.empty()) {
      rewardsByLeague.emplace_back(leagueId, rewards.front());
    }
  }
  // Amounts of 300, 100 and 200 give rows of 100, 200 and 300. Only the first reward of a league
  // counts, and leagues without rewards are left out.
  std::ranges::sort(rewardsByLeague, {}, [](const auto& entry) { return entry.second.Amount; });
  // With a single league there is nothing to compare, so the hint button is hidden.
  _hintButton->SetActive(availableRewards.size() > 1);
  // The list is rebuilt on each redraw, so the old rows must go first or they would appear twice.
  _rewardsByLeague->DestroyChildren();
  for (const auto& [leagueId, reward] : rewardsByLeague) {
    Make<RewardedOfferLeagueRewardComponent>(*_rewardsByLeague)
        .Initialize(_presets->LeaguePresets.GetLeaguePreset(leagueId), reward);
  }
}

}  // namespace client
