#include "gift_shop_screen.h"

#include "data/gifts.h"
#include "gift_shop_group_component.h"
#include "gifts_service.h"

namespace client {

Task<> GiftShopScreen::Load(data::PlayerPublic player, bool isFriend) {
  _loader->SetActive(true);
  auto shop = co_await _giftsService->LoadGiftShop(Lifetime());
  _loader->SetActive(false);
  _noResults->SetActive(!shop.Success);
  for (data::GiftShopGroup& group : shop.Item) {
    if (isFriend) {  // friends can chat without a limit, so the extra message of some gifts is worth nothing to them
      group.CanSendMessage = false;
    }
    Make<GiftShopGroupComponent>(*_content).SetData(group, player);
  }
}

}  // namespace client
