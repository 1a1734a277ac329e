/*
 * Opens the lobby's shop tab at the section of a currency, or queues the popup that offers packs.
 */
#include "shop_navigator.h"

#include "not_enough_resource_popup.h"
#include "runtime/igame_room_actions.h"
#include "shop_tab.h"

namespace client {

void ShopNavigator::OpenShop(data::Currency currency) {
  _uiController->ShowExclusive<LobbyScreen>();
  if (auto* shop = _lobby->Open<ShopTab>()) {
    shop->SetStartingSection(currency);
  }
}

void ShopNavigator::ShowNotEnoughResource(data::Currency currency, std::int64_t targetAmount) {
  // The shop button is left out if there is a game screen when the popup is queued.
  _uiController->EnqueuePopup<NotEnoughResourcePopup>(NotEnoughResourcePopupArguments{
      .TargetAmount = targetAmount,
      .Currency = currency,
      .WithOpenShopButton = !_gameRoomActions->GameScreen(),
  });
}

}  // namespace client
