#pragma once

#include "data/presets.h"
#include "offer_popup.h"
#include "ui/widgets/currency_widgets.h"

namespace client {

/// Shows a league, and the reward that its players get for watching an ad.
class RewardedOfferLeagueRewardComponent : public Component {
 public:
  void Initialize(const data::LeaguePreset& league, const data::ResourceData& reward) const;

 private:
  Inject<draw::Fonts> _pictures;
  Child<Picture> _icon{"icon"};
  Child<LocalizedText> _name{"name"};
  Child<ResourceRewardComponent> _reward{"reward"};
};

}  // namespace client
