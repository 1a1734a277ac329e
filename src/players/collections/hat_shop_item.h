#pragma once

#include "collection_shop_item_component.h"
#include "collections_service.h"
#include "players/badge/avatar_component.h"

namespace client {

/// A hat on the player's own head, while it is selected or worn. One that the player has can be put on and taken off.
class HatShopItem : public CollectionShopItemComponent {
 public:
  HatShopItem();

  void Show(const std::shared_ptr<DecorCollectionItem>& hat);

 private:
  void OnSelected(bool isSelected) override { ShowEquipped(isSelected); }
  void OnEquip();
  void ShowEquipped(bool isSelected);

  Inject<PlayerProfileService> _profile;
  Child<Animator> _animator{"animator"};
  Child<Node> _defaultAvatar{"defaultAvatar"};
  Child<AvatarComponent> _avatar{"avatar"};
  Child<DecorDisplayer> _decor{"decor"};
  Child<Button> _equip{"equip"};
  std::shared_ptr<DecorCollectionItem> _hat;
};

}  // namespace client
