#pragma once

#include "data/gifts.h"
#include "engine/ui/controls.h"
#include "gift_component.h"
#include "ui/framework/dialog_base.h"

namespace client {

class GiftsService;
class IGameRoomActions;
class ILobbyTabs;
class IShopDoors;
class PlayerProfileService;

/// A gift to buy. The button sends it, and leads to the chat in which it comes.
class ShopGiftComponent : public Component {
 public:
  ShopGiftComponent();

  /// `group` is the shelf on which it lies.
  void SetData(const data::ShopGift& gift, const data::GiftShopGroup& group, const data::PlayerPublic& player);

 private:
  bool CanPay() const;
  Task<> Buy();
  void OpenChat();

  Inject<GiftsService> _giftsService;
  Inject<PlayerProfileService> _playerProfileService;
  Inject<IUIController> _uiController;
  Inject<IGameRoomActions> _gameRoomActions;
  InjectIfAny<IShopDoors> _shop;
  InjectIfAny<ILobbyTabs> _lobby;
  Child<GiftComponent> _picture{"gift"};
  Child<Node> _messageIcon{"messageIcon"};
  Child<Button> _buyButton{"buy"};
  Child<Text> _priceText{"price"};
  data::PlayerPublic _player;
  data::ShopGift _gift;
  data::GiftShopGroup _group;  // without its gifts
};

}  // namespace client
