#pragma once

#include "engine/core/scope.h"
#include "runtime/iresource_offer.h"
#include "runtime/ishop_navigator.h"

namespace client {

class IGameRoomActions;
class ILobbyTabs;
class IUIController;

/// Opens the shop in the lobby. If the player does not have enough chips or tickets, opens a popup that sells them.
/// During a game, the popup has no link to the shop, so that the player does not leave the table.
class ShopNavigator : public Service, public IShopNavigator, public IResourceOffer {
 public:
  void OpenShop(data::Currency currency) override;
  void ShowNotEnoughResource(data::Currency currency, std::int64_t targetAmount) override;
  void OfferTopUp(data::Currency currency, std::int64_t amount) override { ShowNotEnoughResource(currency, amount); }

 private:
  Inject<IUIController> _uiController;
  InjectLazy<ILobbyTabs> _lobby;
  InjectLazy<IGameRoomActions> _gameRoomActions;
};

}  // namespace client
