#pragma once

#include "data/gifts.h"
#include "engine/ui/controls.h"
#include "gift_component.h"
#include "ui/framework/dialog_base.h"

namespace client {

class GiftsService;
class IGameRoomActions;
class ILobbyTabs;
class IShopNavigator;
class PlayerProfileService;

/// A gift in the gift shop. Its button sends the gift to another player, and then opens the chat with them.
class ShopGiftComponent : public Component {
 public:
  ShopGiftComponent();

  /// `group` is the shop group that contains the gift.
  void SetData(const data::ShopGift& gift, const data::GiftShopGroup& group, const data::PlayerPublic& player);

 private:
  bool HasEnoughTickets() const;
  void ShowNotEnoughTickets();
  Task<> Buy();
  void OpenChat();

  Inject<GiftsService> _giftsService;
  Inject<PlayerProfileService> _playerProfileService;
  Inject<IUIController> _uiController;
  Inject<IGameRoomActions> _gameRoomActions;
  InjectOptional<IShopNavigator> _shopNavigator;
  InjectOptional<ILobbyTabs> _lobby;
  Child<GiftComponent> _picture{"gift"};
  Child<Node> _messageIcon{"messageIcon"};
  Child<Button> _buyButton{"buy"};
  Child<Text> _priceText{"price"};
  data::PlayerPublic _player;
  data::ShopGift _gift;
  data::GiftShopGroup _group;
};

}  // namespace client
