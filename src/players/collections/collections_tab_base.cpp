/*
 * Redraws a shown page whenever the collections have been reloaded.
 */
#include "collections_tab_base.h"

namespace client {

CollectionsTabBase::CollectionsTabBase() {
  _collections->PlayerCollectionsUpdated.Add(this, [this] {
    if (GetNode().IsShown()) {
      Refresh();
    }
  });
}

}  // namespace client
