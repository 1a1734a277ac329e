/*
 * Feeds the decor collection into the shared tab with groups, which shows the items as HatShopItem
 * tiles.
 */
#pragma once

#include "collections_with_groups_tab_base.h"
#include "hat_shop_item.h"

namespace client {

class HatsCollectionsTab : public CollectionsWithGroupsTabBase<HatShopItem, DecorCollectionItem> {
 protected:
  const CollectionsWithGroupList<DecorCollectionItem>& All() const override {
    return _collections->Collections().Decor;
  }
};

}  // namespace client
