#pragma once

#include "collections_service.h"

namespace client {

/// A page with all collection items of one type. Refreshes whenever it opens.
class CollectionsTabBase : public Component {
 public:
  void OnEnable() override { Refresh(); }

 protected:
  CollectionsTabBase();

  virtual void Refresh() = 0;

  Inject<CollectionsService> _collections;
};

}  // namespace client
