/*
 * Declares the shop card of a phrase, which adds just a text to the shared card.
 */
#pragma once

#include "collection_shop_item_component.h"
#include "ui/widgets/localized_text.h"

namespace client {

class PhraseShopItem : public CollectionShopItemComponent {
 public:
  void Show(const std::shared_ptr<PhraseCollectionItem>& phrase);

 private:
  Child<LocalizedText> _text{"text"};
};

}  // namespace client
