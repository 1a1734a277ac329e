#include "gift_shop_screen.h"

#include "data/gifts.h"
#include "gift_shop_group_component.h"
#include "gifts_service.h"
#include "social/friends/social_service.h"

namespace client {

/// Friends write without a limit, so that no gift brings them a message more.
Task<> GiftShopScreen::Load(data::PlayerPublic player) {
  _loader->SetActive(true);
  auto question = _social->GetFriendship(player.Id);
  auto shop = co_await _giftsService->LoadGiftShop(Lifetime());
  auto friendship = co_await question;
  bool isFriend = friendship && friendship->Status == data::FriendStatus::Friend;
  _loader->SetActive(false);
  _noResults->SetActive(!shop.Success);
  for (data::GiftShopGroup& group : shop.Item) {
    group.CanSendMessage &= !isFriend;
    Make<GiftShopGroupComponent>(*_content).SetData(group, player);
  }
}

}  // namespace client
