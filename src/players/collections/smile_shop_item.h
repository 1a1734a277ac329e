/*
 * Declares the shop card of an emoji, which switches between picture and animation.
 */
#pragma once

#include "collection_pictures.h"
#include "collection_shop_item_component.h"

namespace client {

class SmileShopItem : public CollectionShopItemComponent {
 public:
  void Show(const std::shared_ptr<SmileCollectionItem>& smile);

 private:
  void OnSelected(bool isSelected) override;
  Task<> ShowAnimation();

  Child<SmileDisplayer> _smile{"smile"};
  Child<SmileAnimationDisplayer> _animation{"animation"};
  // Kept because each change of the selection sets the picture or animation again.
  std::string _id;
};

}  // namespace client
