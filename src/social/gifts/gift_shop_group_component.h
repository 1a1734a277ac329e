#pragma once

#include "data/gifts.h"
#include "engine/ui/controls.h"
#include "ui/framework/dialog_base.h"

namespace client {

class LocalizationService;

/// A group of gifts in the shop that all have the same duration.
class GiftShopGroupComponent : public Component {
 public:
  void SetData(const data::GiftShopGroup& group, const data::PlayerPublic& player);

 private:
  void ShowTitle(const data::GiftShopGroup& group);

  Inject<LocalizationService> _localization;
  Child<LocalizedText> _title{"title"};
  Child<Node> _content{"content"};
};

}  // namespace client
