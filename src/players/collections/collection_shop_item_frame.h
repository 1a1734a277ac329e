#pragma once

#include "collection_pictures.h"
#include "engine/ui/controls.h"
#include "ui/widgets/localized_text.h"

namespace client {

/// A card with the name and price of a collection item and a button to buy it. Tapping the card selects it.
class CollectionShopItemFrame : public Toggle {
 public:
  void ShowItem(const BaseCollectionItem& item);
  void SetFlag(std::string_view flag, bool isOn) { _animator->Set(flag, isOn); }

  Child<Button> BuyButton{"buy"};
  Child<LocalizedText> Title{"title"};

 private:
  Child<Animator> _animator{"animator"};
  Child<LocalizedText> _price{"price"};
};

}  // namespace client
