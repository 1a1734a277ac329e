/*
 * Fills the shop card of a phrase with its text.
 */
#include "phrase_shop_item.h"

namespace client {

void PhraseShopItem::Show(const std::shared_ptr<PhraseCollectionItem>& phrase) {
  SetItem(phrase);
  _text->SetText(phrase->PhraseKey);
}

}  // namespace client
