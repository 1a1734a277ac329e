#pragma once

#include "hat_shop_item.h"
#include "ui/widgets/toggle_groups.h"

namespace client {

/// A group of smiles or hats, as one of several toggles.
class CollectionItemsGroupPreview : public ToggleGroupPreview<CollectionsItemsGroup> {
 protected:
  void Initialize(const CollectionsItemsGroup& group) override { _displayer->SetGroup(group); }

 private:
  Child<CollectionGroupDisplayer> _displayer{"displayer"};
};

}  // namespace client
