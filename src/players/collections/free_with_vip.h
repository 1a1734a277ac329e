#pragma once

#include "collections_service.h"

namespace client {

class IVipStatus;

/// Makes the button around it the one that says that all this is free for VIPs.
class FreeWithVip : public Attachment {
 public:
  void OnCreate() override;

  /// It is not shown for what only VIPs get, nor where there are none.
  void ShowFor(data::CollectionGroupType group);

 private:
  Inject<ConfigsKeeper> _configsKeeper;
  InjectIfAny<IVipStatus> _vip;
};

}  // namespace client
