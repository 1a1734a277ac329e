#pragma once

#include "engine/ui/controls.h"
#include "offer_handler.h"
#include "ui/widgets/countdown_timer.h"
#include "ui/widgets/currency_widgets.h"
#include "ui/widgets/localized_text.h"

namespace client {

/// The tile that represents an offer in the lobby. Shows the reward, and below it the required action or a countdown.
class OfferTile : public Button {
 public:
  void ShowTitle(const std::string& text) const { _title->SetTextRaw(text); }
  void ShowReward(const data::ResourceData& reward) const { _reward->SetCurrency(reward); }
  void ShowNote(const std::string& text) const { _reward->SetText(text); }  // instead of a reward
  void HideReward() const { ShowNote(""); }

  /// Applies the offer's style, and shows whether the offer requires an ad.
  void ShowOffer(const data::ClaimableOfferWithPopupResponse& offer) const;

  /// Shows how many ads the player has to watch for the whole reward, if there is more than one.
  void ShowAdCount(int count) const;

  void ShowTimer(std::int64_t endTimestamp, std::function<void()> onEnd) const;

  /// Hides the area below the reward, which ShowOffer and ShowTimer fill.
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
