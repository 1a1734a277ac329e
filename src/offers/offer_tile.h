#pragma once

#include "engine/ui/controls.h"
#include "offer_handler.h"
#include "ui/widgets/countdown_timer.h"
#include "ui/widgets/currency_widgets.h"
#include "ui/widgets/localized_text.h"

namespace client {

/// What all tiles look like: what one gets, and below it what to do for it or how long to wait.
class OfferTile : public Button {
 public:
  void ShowTitle(const std::string& text) const { _title->SetTextRaw(text); }
  void ShowReward(const data::ResourceData& reward) const { _reward->SetCurrency(reward, true); }
  void ShowNote(const std::string& text) const { _reward->SetText(text); }

  /// In the look of the offer, and with what the player does for it.
  void ShowOffer(const data::ClaimableOfferWithPopupResponse& offer) const;

  /// What is promised takes so many ads.
  void ShowAds(int count) const;

  void ShowTimer(std::int64_t until, std::function<void()> then) const;

  /// Neither of both.
  void HideBadge() const { _badge->SetActive(false); }

 private:
  Child<Node> _vip{"vip"};
  Child<LocalizedText> _title{"title"};
  Child<CurrencyContainer> _reward{"reward"};
  Child<Node> _badge{"badge"};
  Child<Node> _ad{"ad"};
  Child<LocalizedText> _label{"label"};
  Child<CountdownTimer> _timer{"timer"};
};

}  // namespace client
