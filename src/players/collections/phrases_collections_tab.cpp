#include "phrases_collections_tab.h"

#include "phrase_shop_item.h"

namespace client {

void PhrasesCollectionsTab::Refresh() {
  _vipUpsell->ShowFor(data::CollectionGroupType::Default);  // phrases have no groups
  _items->Show<PhraseShopItem>(SortedByPrice(_collections->Collections().Phrases.VisibleInShop()));
}

}  // namespace client
