#pragma once

#include "engine/core/scope.h"
#include "runtime/iresource_offer.h"
#include "runtime/ishop_doors.h"

namespace client {

class IGameRoomActions;
class ILobbyTabs;
class IUIController;

/// Leads to the shop of the lobby. Whoever sits at a table is told what is missing, and stays there.
class ShopDoors : public Service, public IShopDoors, public IResourceOffer {
 public:
  void OpenShop(data::Currency currency) override;
  void ShowNotEnough(data::Currency currency, std::int64_t targetAmount) override;
  void OfferMissing(data::Currency currency, std::int64_t amount) override { ShowNotEnough(currency, amount); }

 private:
  Inject<IUIController> _uiController;
  InjectLater<ILobbyTabs> _lobby;
  InjectLater<IGameRoomActions> _gameRoomActions;
};

}  // namespace client
