#include "gift_shop_group_component.h"

#include "services/texts/localization_service.h"
#include "shop_gift_component.h"

namespace client {

void GiftShopGroupComponent::SetData(const data::GiftShopGroup& group, const data::PlayerPublic& player) {
  ShowTitle(group);
  for (const data::ShopGift& gift : group.Gifts) {
    Make<ShopGiftComponent>(*_content).SetData(gift, group, player);
  }
}

/// As in "For 7 days + one more message".
void GiftShopGroupComponent::ShowTitle(const data::GiftShopGroup& group) {
  constexpr std::int64_t SecondsPerDay = 24 * 60 * 60;
  std::string text = "{0}";
  std::string first = "ui.gifts.separator.endless_gift_type_option";
  std::string_view days;
  if (group.DurationSeconds) {
    auto count = static_cast<int>(*group.DurationSeconds / SecondsPerDay);
    first = "ui.gifts.separator.duration_for";
    days = _localization->ChoosePluralKey(
        count, "ui.gifts.separator.duration_days_one", "ui.gifts.separator.duration_days_few",
        "ui.gifts.separator.duration_days_many", "ui.gifts.separator.duration_days_other");
    text += " " + std::to_string(count) + " {1}";
  }
  if (group.CanSendMessage) {
    text += " + {2}";
  }
  _title->SetTextOfKeys(text, {first, days, "ui.gifts.separator.extra_message_gift_type_option"});
}

}  // namespace client
