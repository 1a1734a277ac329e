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

/// Shows titles such as "For 7 days + one more message".
void GiftShopGroupComponent::ShowTitle(const data::GiftShopGroup& group) {
  constexpr std::int64_t SecondsPerDay = 24 * 60 * 60;
  std::string format = "{0}";
  std::string_view durationKey = "ui.gifts.separator.endless_gift_type_option";
  std::string_view daysKey;
  if (group.DurationSeconds) {
    auto days = static_cast<int>(*group.DurationSeconds / SecondsPerDay);
    format = "{0} " + std::to_string(days) + " {1}";
    durationKey = "ui.gifts.separator.duration_for";
    daysKey = _localization->ChoosePluralKey(
        days, "ui.gifts.separator.duration_days_one", "ui.gifts.separator.duration_days_few",
        "ui.gifts.separator.duration_days_many", "ui.gifts.separator.duration_days_other");
  }
  if (group.CanSendMessage) {
    format += " + {2}";
  }
  _title->SetTextWithLocalizedValues(format,
                                     {durationKey, daysKey, "ui.gifts.separator.extra_message_gift_type_option"});
}

}  // namespace client
