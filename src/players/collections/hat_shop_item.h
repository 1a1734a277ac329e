#pragma once

#include "collection_shop_item_component.h"
#include "collections_service.h"
#include "players/badge/avatar_component.h"

namespace client {

/// A hat in the shop. While the hat is selected or equipped, it is shown on the player's avatar. Players can also put
/// on and take off unlocked hats here.
class HatShopItem : public CollectionShopItemComponent {
 public:
  HatShopItem();

  void Show(const std::shared_ptr<DecorCollectionItem>& hat);

 private:
  void OnSelected(bool isSelected) override { UpdateState(isSelected); }
  void OnEquip();
  bool IsEquipped() const;
  void UpdateState(bool isSelected);

  Inject<PlayerProfileService> _profile;
  Child<Animator> _animator{"animator"};
  Child<Node> _defaultAvatar{"defaultAvatar"};
  Child<AvatarComponent> _avatar{"avatar"};
  Child<DecorDisplayer> _decor{"decor"};
  Child<Button> _equipButton{"equip"};
  std::shared_ptr<DecorCollectionItem> _hat;
};

}  // namespace client
