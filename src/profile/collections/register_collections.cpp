/*
 * Registers the collections' views, partly in the scope's Templates and partly through
 * RegisterViews(), and their services as singletons.
 */
#include "register_collections.h"

#include "collections_tab.h"
#include "reaction_item.h"

namespace client {

void RegisterCollectionsViews(Scope& scope) {
  scope.Get<Templates>()
      .Add<CollectionGroupDisplayer, CollectionShopItemFrame, CollectionsTab, CollectionsWithGroups, HatsCollectionsTab,
           PhrasesCollectionsTab, SmileAnimationDisplayer, SmileDisplayer, SmilesCollectionsTab, FreeWithVip>();
  RegisterViews<CollectionItemsGroupPreview, HatShopItem, PhraseReactionItem, PhraseShopItem, SmileReactionItem,
                SmileShopItem>(scope);
}

void RegisterCollectionsServices(Scope& scope) {
  scope.Singleton<RecentCollectionsQueue>();
  // One object serves both types, so the decor catalogue answers from the same collections as the
  // service.
  scope.Singleton<CollectionsService>().As<IDecorCatalogue>();
}

}  // namespace client
