#pragma once

#include "engine/ui/list.h"
#include "free_with_vip.h"
#include "hat_shop_item.h"
#include "ui/states/states.h"
#include "ui/widgets/toggle_groups.h"

namespace client {

/// Things in groups: a row of groups, and below it what the chosen one has.
class CollectionsWithGroups : public Component {
 public:
  /// Chooses the group that was chosen since it has opened or, at first, the first that the player can buy from.
  void Show(const std::vector<CollectionsItemsGroup>& groups);

  void OnEnable() override { _chosenId.clear(); }

  Event<CollectionsItemsGroup> GroupSelected;
  Child<List> Items{"items"};

 private:
  void Select(const CollectionsItemsGroup& group);

  InjectIfAny<IVipStatus> _vip;
  Child<States> _look{"look"};
  Child<Scroll> _groupsScroll{"groupsScroll"};
  Child<ToggleSwitcher> _groups{"groups"};
  Child<LocalizedText> _groupsTitle{"groupsTitle"};
  Child<FreeWithVip> _vipStatus{"vipStatus"};
  std::string _chosenId;
};

}  // namespace client
