#pragma once

#include "engine/ui/controls.h"
#include "offer_handler.h"
#include "ui/widgets/countdown_timer.h"
#include "ui/widgets/currency_widgets.h"
#include "ui/widgets/localized_text.h"

namespace client {

/// The tile of an offer in the lobby: the reward, with the required action or a countdown below it.
class OfferTile : public Button {
 public:
  void ShowTitle(const std::string& text) const { _title->SetTextRaw(text); }
  void ShowReward(const data::ResourceData& reward) const { _reward->SetCurrency(reward); }
  void ShowNote(const std::string& text) const { _reward->SetText(text); }

  /// Applies the style of the offer and shows whether it requires an ad.
  void ShowOffer(const data::ClaimableOfferWithPopupResponse& offer) const;

  /// Shows how many ads are needed for the whole reward, if there are several.
  void ShowAdCount(int count) const;

  void ShowTimer(std::int64_t endTimestamp, std::function<void()> onEnd) const;

  /// Hides what ShowOffer and ShowTimer display below the reward.
  void HideBadge() const { _badge->SetActive(false); }

 private:
  Child<Node> _vipBadge{"vip"};
  Child<LocalizedText> _title{"title"};
  Child<CurrencyContainer> _reward{"reward"};
  Child<Node> _badge{"badge"};
  Child<Node> _adIcon{"ad"};
  Child<LocalizedText> _label{"label"};
  Child<CountdownTimer> _timer{"timer"};
};

}  // namespace client
