/*
 * Fills one section of the gift shop: a title built from the group's duration and message option,
 * then one entry for each gift, which also receives the group and the player.
 */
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

/// Shows titles such as "For 7 days + an extra message".
void GiftShopGroupComponent::ShowTitle(const data::GiftShopGroup& group) {
  constexpr std::int64_t SecondsPerDay = 24 * 60 * 60;
  constexpr const char* ExtraMessageKey = "ui.gifts.separator.extra_message_gift_type_option";
  // A group without a duration holds gifts that never expire.
  if (!group.DurationSeconds) {
    _title->SetTextWithLocalizedValues(group.CanSendMessage ? "{0} + {1}" : "{0}",
                                       {"ui.gifts.separator.endless_gift_type_option", ExtraMessageKey});
    return;
  }
  // Whole days only: 604800 seconds give 7, and a remainder is dropped.
  auto days = static_cast<int>(*group.DurationSeconds / SecondsPerDay);
  std::string_view daysKey = _localization->ChoosePluralKey(
      days, "ui.gifts.separator.duration_days_one", "ui.gifts.separator.duration_days_few",
      "ui.gifts.separator.duration_days_many", "ui.gifts.separator.duration_days_other");
  // The number is written into the pattern itself, because the arguments are text keys. Seven days
  // give "{0} 7 {1}", and with the extra message "{0} 7 {1} + {2}".
  std::string durationPattern = "{0} " + std::to_string(days) + " {1}";
  _title->SetTextWithLocalizedValues(group.CanSendMessage ? durationPattern + " + {2}" : durationPattern,
                                     {"ui.gifts.separator.duration_for", daysKey, ExtraMessageKey});
}

}  // namespace client
