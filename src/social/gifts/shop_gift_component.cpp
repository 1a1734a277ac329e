#include "shop_gift_component.h"

#include "gift_shop_screen.h"
#include "gifts_service.h"
#include "runtime/igame_room_actions.h"
#include "runtime/ishop_doors.h"
#include "runtime/time_service.h"
#include "services/player/player_profile_service.h"
#include "social/social_tab.h"
#include "ui/widgets/busy.h"
#include "util/result_keys.h"

namespace client {

class PublicProfileDialog;

ShopGiftComponent::ShopGiftComponent() { _buyButton->Clicked.Add(this, &ShopGiftComponent::Buy); }

void ShopGiftComponent::SetData(const data::ShopGift& gift, const data::GiftShopGroup& group,
                                const data::PlayerPublic& player) {
  constexpr std::size_t MaxLength = 4;
  _player = player;
  _gift = gift;
  _group = {group.DurationSeconds, group.CanSendMessage, group.TileType, {}};
  _picture->SetTileType(group.TileType);
  _picture->SetImage(gift.ImageUrl);
  _messageIcon->SetActive(group.CanSendMessage);
  _priceText->SetText(ToShortCurrencyString(gift.TicketsPrice, MaxLength, data::Currency::Tickets));
}

/// Says what is missing, if it is not so.
bool ShopGiftComponent::CanPay() const {
  if (_playerProfileService->PlayerProfile().Wallet.Tickets >= _gift.TicketsPrice) {
    return true;
  }
  if (_shop && !_gameRoomActions->IsInGame()) {
    _shop->ShowNotEnough(data::Currency::Tickets, _gift.TicketsPrice);
  } else {
    _uiController->EnqueueResultPopup({.Key = ResultKeys::PlayerNotEnoughTickets});
  }
  return false;
}

Task<> ShopGiftComponent::Buy() {
  if (!CanPay()) {
    co_return;
  }
  Busy busy({&*_buyButton});
  OperationResult result = co_await _giftsService->SendGift(_player.Id, _gift.GiftId);
  if (!result.Success) {
    co_return;
  }
  _uiController->EnqueueResultPopup({.Success = true, .Key = "gift_sent_successfully"});
  _uiController->PopScreen<PublicProfileDialog>();
  ShowInChat();
  _uiController->PopScreen<GiftShopScreen>();
}

/// A table has no place for a chat.
void ShopGiftComponent::ShowInChat() {
  auto* tab = _lobby ? _lobby->Open<SocialTab>() : nullptr;
  if (!tab) {
    return;
  }
  if (tab->IsChatOpenWithPlayer(_player.Id)) {
    tab->ShowSentGift(MakePayload(), _group.CanSendMessage);
  } else {
    tab->OpenChatWithPlayer(_player);
  }
}

data::GiftPayload ShopGiftComponent::MakePayload() const {
  data::GiftPayload payload{.GiftId = _gift.GiftId,
                            .GiftedAtTimestamp = _timeService->DeviceTimestampMs(),
                            .ImageUrl = _gift.ImageUrl,
                            .TileType = _group.TileType};
  if (_group.DurationSeconds) {
    payload.ExpirationTimestamp = payload.GiftedAtTimestamp + *_group.DurationSeconds * 1000;
  }
  return payload;
}

}  // namespace client
