/*
 * Feeds the emoji collection into the shared tab with groups, which shows the items as
 * SmileShopItem tiles.
 */
#pragma once

#include "collections_with_groups_tab_base.h"
#include "smile_shop_item.h"

namespace client {

class SmilesCollectionsTab : public CollectionsWithGroupsTabBase<SmileShopItem, SmileCollectionItem> {
 protected:
  const CollectionsWithGroupList<SmileCollectionItem>& All() const override {
    return _collections->Collections().Smiles;
  }
};

}  // namespace client
