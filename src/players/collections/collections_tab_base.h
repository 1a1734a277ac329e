#pragma once

#include "collections_service.h"

namespace client {

/// The page of one kind of things. It begins anew whenever it is opened.
class CollectionsTabBase : public Component {
 public:
  void OnEnable() override { Refresh(); }

 protected:
  CollectionsTabBase();

  virtual void Refresh() = 0;

  Inject<CollectionsService> _collections;
};

}  // namespace client
