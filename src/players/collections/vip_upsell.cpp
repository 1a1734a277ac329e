/*
 * Opens the VIP offer on a click and decides whether the button is visible.
 */
#include "vip_upsell.h"

#include "data/configs.h"
#include "engine/ui/controls.h"
#include "runtime/ivip_status.h"
#include "services/configs/configs_keeper.h"

namespace client {

void VipUpsell::OnCreate() {
  GetNode().Find<Button>()->Clicked.Add(this, [this] {
    if (_vip) {
      _vip->OpenManualVipOffer();
    }
  });
}

void VipUpsell::ShowFor(data::CollectionGroupType group) {
  const data::FeaturesConfig* features = _configsKeeper->FeaturesConfig();
  // Stays hidden while there is no features config, so ShowFor() must run again once one has
  // arrived.
  SetActive(_vip && features && features->StableFeatures.VipEnabled && group == data::CollectionGroupType::Default);
}

}  // namespace client
