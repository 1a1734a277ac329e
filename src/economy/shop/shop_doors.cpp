/*
 * Takes the player to the shop tab at the section of a currency, or queues the popup for a missing
 * amount.
 */
#include "shop_doors.h"

#include "not_enough_resource_popup.h"
#include "runtime/ilobby.h"
#include "shop_tab.h"

namespace client {

void ShopDoors::OpenShop(data::Currency currency) {
  auto* lobby = _uiController->ShowExclusive<ILobby>();
  if (auto* shop = lobby ? lobby->OpenTab<ShopTab>() : nullptr) {
    shop->SetStartingSection(currency);
  }
}

void ShopDoors::ShowNotEnough(data::Currency currency, std::int64_t targetAmount) {
  // The popup gets its shop button only if the lobby is open at the time of this call.
  _uiController->EnqueuePopup<NotEnoughResourcePopup>(NotEnoughResourcePopupArguments{
      .TargetAmount = targetAmount,
      .Currency = currency,
      .WithOpenShopButton = _uiController->IsScreenOpen<ILobby>(),
  });
}

}  // namespace client
