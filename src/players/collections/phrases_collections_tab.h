#pragma once

#include "collections_tab_base.h"
#include "engine/ui/list.h"
#include "free_with_vip.h"

namespace client {

class PhrasesCollectionsTab : public CollectionsTabBase {
 public:
  void OnEnable() override {
    CollectionsTabBase::OnEnable();
    _items->JumpTo(0);
  }

 protected:
  void Refresh() override;

 private:
  Child<FreeWithVip> _vipStatus{"vipStatus"};
  Child<List> _items{"items"};
};

}  // namespace client
