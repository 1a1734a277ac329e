#pragma once

#include "hat_shop_item.h"
#include "ui/widgets/toggle_groups.h"

namespace client {

/// A toggle that selects a group of emojis or hats.
class CollectionItemsGroupPreview : public ToggleGroupPreview<CollectionsItemsGroup> {
 protected:
  void Initialize(const CollectionsItemsGroup& group) override { _displayer->SetGroup(group); }

 private:
  Child<CollectionGroupDisplayer> _displayer{"displayer"};
};

}  // namespace client
