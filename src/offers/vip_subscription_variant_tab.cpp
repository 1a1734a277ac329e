#include "vip_subscription_variant_tab.h"

namespace client {

VipSubscriptionVariantTab::VipSubscriptionVariantTab() {
  _toggle->Changed.Add(this, [this] { Selected.Raise(); });  // even if switched off, because one tab stays selected
}

void VipSubscriptionVariantTab::Initialize(const SubscriptionShopItem& item) const {
  bool isYearly = item.Period.Type == data::PeriodType::Yearly;
  _toggle->GetNode().FindInTree<LocalizedText>()->SetText(isYearly ? "ui.vip.toggle.yearly" : "ui.vip.toggle.monthly");
}

}  // namespace client
