/*
 * Fills a window with the rewards from one message and passes them on to the coin animation when
 * the player claims them. Claim() reads the message that Initialize() stored. Closing the window
 * also lets the wallet, which awaits its completion, apply the new balances.
 */
#include "resources_reward_popup.h"

#include "currency_particles_popup.h"
#include "ui/widgets/dialog_frame.h"

namespace client {

namespace {

struct Appearance {
  std::string_view look;
  std::string_view title;
};

Appearance GetAppearance(data::Currency currency) {
  switch (currency) {
    case data::Currency::Chips:
      return {"ChipsReward", "ui.modal.subtitle.you_have_recieved_chips"};
    case data::Currency::Tickets:
      return {"TicketsReward", "ui.modal.subtitle.you_have_recieved_tickets"};
    case data::Currency::LeaguePoints:
      return {"LeaguePointsReward", "ui.modal.subtitle.you_have_recieved_league_points"};
  }
  throw std::invalid_argument("Unknown currency");
}

}  // namespace

ResourcesRewardPopup::ResourcesRewardPopup() {
  _claimButton->SetValue("ui.modal.button.collect", ColoredButtonColor::Green);
  _claimButton->GetButton().Clicked.Add(this, &ResourcesRewardPopup::Claim);
}

void ResourcesRewardPopup::Initialize(const data::ResourceUpdateMessage& message) {
  _message = message;
  // An empty list must not get past this check, because front() below needs at least one item.
  if (message.UpdatedResources.empty()) {
    LogWarning("There is nothing to collect for {0}", message.Reason);
    CloseSilent();
    return;
  }
  // The first item decides the look and title of the whole window: chips followed by tickets gives
  // the chips title.
  const Appearance appearance = GetAppearance(message.UpdatedResources.front().Currency);
  _look->ApplyItems(appearance.look);
  _frame->Title().SetText(appearance.title);
  bool isForAd = message.Reason == data::ResourcesUpdateReason::RewardedAd;
  _reason->SetActive(isForAd);
  _reason->SetText(isForAd ? "ui.modal.title.reward_for_ads" : "");
  _rewards->Show(message.UpdatedResources);
}

void ResourcesRewardPopup::Claim() {
  // Ignores repeated clicks, which would queue the coin animation again.
  if (IsCompleted()) {
    return;
  }
  // Comes before Close(), after which the wallet can raise the balance.
  CurrencyParticlesPopup::EnqueueAll(*_uiController, _message.UpdatedResources);
  Close();
}

}  // namespace client
