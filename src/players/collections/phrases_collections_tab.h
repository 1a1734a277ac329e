/*
 * Shows the phrases of the shop in one list without groups.
 */
#pragma once

#include "collections_tab_base.h"
#include "engine/ui/list.h"
#include "vip_upsell.h"

namespace client {

class PhrasesCollectionsTab : public CollectionsTabBase {
 public:
  void OnEnable() override {
    CollectionsTabBase::OnEnable();
    // Done here, because Refresh() does not ask for a jump.
    _items->JumpTo(0);
  }

 protected:
  void Refresh() override;

 private:
  Child<VipUpsell> _vipUpsell{"vipStatus"};
  Child<List> _items{"items"};
};

}  // namespace client
