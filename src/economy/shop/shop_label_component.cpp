/*
 * Matches a pack's LabelType against a fixed table and applies the look and text found there.
 */
#include "shop_label_component.h"

#include "shop_catalogue.h"

namespace client {

std::string_view ShopLabelComponent::TryApplyGroup(const ResourceShopItem& item) const {
  struct Label {
    std::string_view type;
    std::string_view look;
    std::string_view text;
  };
  constexpr Label Labels[] = {
      {"everyoneTakes", "HotDeal", "pack_label.name.everyone_takes"},
      {"bestPrice", "BestPrice", "pack_label.name.best_price"},
  };
  auto label = std::ranges::find(Labels, item.LabelType, &Label::type);
  if (label == std::end(Labels)) {
    // An unlisted type changes nothing here, and ShopItemComponent falls back to "Common" colours.
    return {};
  }
  _look->ApplyItems(label->look);
  _text->SetText(label->text);
  return label->look;
}

}  // namespace client
