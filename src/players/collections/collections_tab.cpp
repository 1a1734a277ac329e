/*
 * Switches the tab between a loader and its content, depending on whether the collections have
 * been fetched, and opens the ticket shop if there is a navigator. The state is set on opening and
 * after each update.
 */
#include "collections_tab.h"

#include "runtime/ishop_navigator.h"
#include "services/analytics/anal_service.h"
#include "smiles_collections_tab.h"

namespace client {

CollectionsTab::CollectionsTab() {
  _plusIcon->SetActive(bool(_shopNavigator));
  _buyTicketsButton->Clicked.Add(this, [this] {
    if (_shopNavigator) {
      _shopNavigator->OpenShop(data::Currency::Tickets);
    }
  });
  _collections->PlayerCollectionsUpdated.Add(this, &CollectionsTab::UpdateState);
}

void CollectionsTab::OnEnable() {
  // Each opening starts on the smiles, so OpenHatsTab has an effect only after this.
  _tabs->TrySelectTab<SmilesCollectionsTab>();
  UpdateState();
  _analytics->LogScreenShown("CollectionsTab");
}

void CollectionsTab::UpdateState() {
  _content->SetActive(_collections->AreCollectionsFetched());
  _loader->SetActive(!_collections->AreCollectionsFetched());
}

}  // namespace client
