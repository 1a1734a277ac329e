#include "shop_gift_component.h"

#include "gift_shop_screen.h"
#include "gifts_service.h"
#include "runtime/igame_room_actions.h"
#include "runtime/ishop_navigator.h"
#include "services/player/player_profile_service.h"
#include "social/social_tab.h"
#include "ui/widgets/busy_guard.h"
#include "util/result_keys.h"
#include "util/text_helper.h"

namespace client {

ShopGiftComponent::ShopGiftComponent() { _buyButton->Clicked.Add(this, &ShopGiftComponent::Buy); }

void ShopGiftComponent::SetData(const data::ShopGift& gift, const data::GiftShopGroup& group,
                                const data::PlayerPublic& player) {
  constexpr std::size_t MaxPriceLength = 5;
  _player = player;
  _gift = gift;
  _group = {.DurationSeconds = group.DurationSeconds, .TileType = group.TileType};  // all that SendGift() needs
  _picture->SetTileType(group.TileType);
  _picture->SetImage(gift.ImageUrl);
  _messageIcon->SetActive(group.CanSendMessage);
  _priceText->SetText(ToShortCurrencyString(gift.TicketsPrice, MaxPriceLength, data::Currency::Tickets));
}

bool ShopGiftComponent::HasEnoughTickets() const {
  return _playerProfileService->PlayerProfile().Wallet.Tickets >= _gift.TicketsPrice;
}

/// In the lobby, shows how to get more tickets. During a game, only shows an error.
void ShopGiftComponent::ShowNotEnoughTickets() {
  if (_shopNavigator && !_gameRoomActions->IsInGame()) {
    _shopNavigator->ShowNotEnoughResource(data::Currency::Tickets, _gift.TicketsPrice);
  } else {
    _uiController->EnqueueResultPopup({.Key = ResultKeys::PlayerNotEnoughTickets});
  }
}

Task<> ShopGiftComponent::Buy() {
  if (!HasEnoughTickets()) {
    ShowNotEnoughTickets();
    co_return;
  }
  BusyGuard busy({&*_buyButton});
  bool isSent = co_await _giftsService->SendGift(_player, _gift, _group);
  if (isSent) {
    _uiController->PopScreen<PublicProfileDialog>();
    OpenChat();
    _uiController->PopScreen<GiftShopScreen>();  // last, because this component is part of it
  }
}

/// Does nothing at a table, where there are no chats.
void ShopGiftComponent::OpenChat() {
  auto* tab = _lobby ? _lobby->Open<SocialTab>() : nullptr;
  if (tab && !tab->IsChatOpenWithPlayer(_player.Id)) {
    tab->OpenChatWithPlayer(_player);
  }
}

}  // namespace client
