/*
 * Makes the views and services of the collections available through a scope. Some views go
 * straight into the scope's Templates, while the group previews, shop tiles and reaction buttons
 * go through RegisterViews().
 */
#include "register_collections.h"

#include "collection_items_group_preview.h"
#include "collections_tab.h"
#include "phrase_reaction_item.h"
#include "phrase_shop_item.h"
#include "phrases_collections_tab.h"
#include "smile_reaction_item.h"
#include "smile_shop_item.h"
#include "smiles_collections_tab.h"

namespace client {

void RegisterCollectionsViews(Scope& scope) {
  scope.Get<Templates>()
      .RegisterComponents<CollectionGroupDisplayer, CollectionShopItemFrame, CollectionsTab, CollectionsWithGroups,
                          HatsCollectionsTab, PhrasesCollectionsTab, SmileAnimationDisplayer, SmileDisplayer,
                          SmilesCollectionsTab, VipUpsell>();
  RegisterViews<CollectionItemsGroupPreview, HatShopItem, PhraseReactionItem, PhraseShopItem, SmileReactionItem,
                SmileShopItem>(scope);
}

void RegisterCollectionsServices(Scope& scope) {
  scope.Singleton<RecentCollectionsQueue>();
  // Registered under the interface too, so that code which needs only the decor catalogue does not
  // depend on the whole service.
  scope.Singleton<CollectionsService>().As<IDecorCatalogue>();
}

}  // namespace client
