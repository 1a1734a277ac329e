#pragma once

#include "collections_service.h"

namespace client {

class IVipStatus;

/// Turns the button it is attached to into a "free with VIP" offer.
class VipUpsell : public Attachment {
 public:
  void OnCreate() override;

  /// Shows the offer only if VIP is enabled and the group is not VIP-only.
  void ShowFor(data::CollectionGroupType group);

 private:
  Inject<ConfigsKeeper> _configsKeeper;
  InjectOptional<IVipStatus> _vip;
};

}  // namespace client
