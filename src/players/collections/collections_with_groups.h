#pragma once

#include "engine/ui/list.h"
#include "hat_shop_item.h"
#include "ui/states/states.h"
#include "ui/widgets/toggle_groups.h"
#include "vip_upsell.h"

namespace client {

class CollectionItemsGroupPreview;

/// Shows a row of groups, with the collection items of the selected group below it.
class CollectionsWithGroups : public Component {
 public:
  /// Keeps the current group selected. If there is none, selects the first group that the player can buy from.
  void Show(const std::vector<CollectionsItemsGroup>& groups);

  void OnEnable() override { _selectedGroupId.clear(); }  // begins with the first group each time it opens

  Event<CollectionsItemsGroup> GroupSelected;
  Child<List> Items{"items"};

 private:
  std::size_t ChooseGroup(const std::vector<CollectionsItemsGroup>& groups) const;
  CollectionItemsGroupPreview& AddPreview(const CollectionsItemsGroup& group);
  void Select(const CollectionsItemsGroup& group);

  InjectOptional<IVipStatus> _vip;
  Child<States> _titleLook{"look"};
  Child<ScrollView> _groupsScroll{"groupsScroll"};
  Child<ToggleSwitcher> _groupToggles{"groups"};
  Child<LocalizedText> _groupsTitle{"groupsTitle"};
  Child<VipUpsell> _vipUpsell{"vipStatus"};
  std::string _selectedGroupId;
};

}  // namespace client
