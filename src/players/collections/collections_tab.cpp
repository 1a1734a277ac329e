#include "collections_tab.h"

#include "runtime/ishop_doors.h"
#include "services/analytics/anal_service.h"
#include "smiles_collections_tab.h"

namespace client {

CollectionsTab::CollectionsTab() {
  _plus->SetActive(bool(_shop));
  _buyTickets->Clicked.Add(this, [this] {
    if (_shop) {
      _shop->OpenShop(data::Currency::Tickets);
    }
  });
  _collections->PlayerCollectionsUpdated.Add(this, &CollectionsTab::UpdateState);
}

void CollectionsTab::OnEnable() {
  _tabs->TrySelectTab<SmilesCollectionsTab>();
  UpdateState();
  _analService->LogScreenShown("CollectionsTab");
}

void CollectionsTab::UpdateState() {
  _content->SetActive(_collections->AreCollectionsFetched());
  _loader->SetActive(!_collections->AreCollectionsFetched());
}

}  // namespace client
