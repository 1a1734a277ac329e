/*
 * Drives the popup that compares the wallet with a target balance and lists the packs that the
 * server proposes. Initialize stores the arguments, sets the texts and starts LoadPacks, which
 * fetches the amount and the packs and chooses between the tiles and the error. Profile updates
 * and activation both lead to CloseIfEnough, while a shop update restarts LoadPacks if the error
 * is showing and the shop is available.
 */
#include "not_enough_resource_popup.h"

#include "ishop_offers.h"
#include "runtime/ishop_navigator.h"
#include "services/player/player_profile_service.h"
#include "shop_catalogue.h"
#include "shop_item_component.h"
#include "ui/widgets/dialog_frame.h"
#include "util/operation_result.h"
#include "util/task_helper.h"

namespace client {

struct NotEnoughResourcePopup::Texts {
  std::string_view windowTitle;
  std::string_view title;
  std::string_view notEnough;
  // A string, unlike the others, because SetCaption takes this key as one.
  std::string name;

  // Whatever isn't chips gets the ticket texts, so Initialize has to turn LeaguePoints away first.
  static Texts Of(data::Currency currency) {
    return currency == data::Currency::Chips
               ? Texts{"ui.context_shop.title.chips", "ui.context_shop.text.chips_choose_pack",
                       "ui.context_shop.text.chips_not_enough", "ui.shop.tab.chips"}
               : Texts{"ui.context_shop.title.tickets", "ui.context_shop.text.tickets_choose_pack",
                       "ui.context_shop.text.tickets_not_enough", "ui.shop.tab.tickets"};
  }
};

NotEnoughResourcePopup::NotEnoughResourcePopup() {
  _profile->ProfileUpdated.Add(this, &NotEnoughResourcePopup::CloseIfEnough);
  _shop->ShopUpdated.Add(this, [this] {
    // While the error is hidden, updates are ignored, so a reload made by LoadPacks doesn't start
    // a second LoadPacks.
    if (_error->IsActive() && _shop->IsAvailable()) {  // the store has become available
      Start(LoadPacks());
    }
  });
  _openShopButton->Clicked.Add(this, [this] {
    _shopNavigator->OpenShop(_arguments.Currency);
    Close();
  });
}

void NotEnoughResourcePopup::Initialize(const NotEnoughResourcePopupArguments& arguments) {
  // Has to be set before CloseIfEnough runs: with the default target of 0, a balance of 0 would
  // already be enough.
  _arguments = arguments;
  if (arguments.Currency == data::Currency::LeaguePoints) {
    LogError("Unknown currency in not enough resource popup");
    CloseSilent();
    return;
  }
  const Texts texts = Texts::Of(arguments.Currency);
  _frame->Title().SetText(texts.windowTitle);
  _title->SetText(texts.title);
  _notEnoughText->SetText(texts.notEnough);
  _error->SetCaption("ui.shop.text.placeholder_google_auth", texts.name);
  ShowError(_shop->IsSignInRequired());
  Start(LoadPacks());
  if (_offers) {
    Start(_offers->UpdateOffersIfStale());  // the player may be entitled to free chips by now
  }
}

/// Shows the error instead of the packs, or hides it.
void NotEnoughResourcePopup::ShowError(bool isShown) const {
  _error->SetActive(isShown);
  _content->SetActive(!isShown);
  _openShopButton->SetActive(!isShown && _arguments.WithOpenShopButton);
}

void NotEnoughResourcePopup::OnActivate() {
  PopupBase::OnActivate();
  CloseIfEnough();
}

void NotEnoughResourcePopup::CloseIfEnough() {
  // With a target of 500, a balance of 499 keeps the popup open and 500 closes it.
  if (_profile->PlayerProfile().Wallet.GetResourceAmount(_arguments.Currency) < _arguments.TargetAmount) {
    return;
  }
  if (GetNode().IsShown()) {
    Close();
  } else {
    CloseSilent();
  }
}

Task<> NotEnoughResourcePopup::LoadPacks() {
  // A load wouldn't help if the player has to sign in first.
  if (!_shop->IsAvailable() && !_shop->IsSignInRequired()) {
    co_await _shop->LoadShop();  // try again after an earlier failure
  }
  auto shop = co_await RetryUntilSuccess(
      *this, [this] { return _shop->GetContextShopItems(_arguments.Currency, _arguments.TargetAmount); }, /*token=*/{},
      [this](const auto&) { _uiController->EnqueueResultPopup({.Key = "cant_load_shop_items"}); });
  constexpr std::size_t MaxAmountLength = 9;
  _amountNeeded->SetText(ToShortCurrencyString(shop->AmountNeeded, MaxAmountLength, _arguments.Currency));
  // Checked again, because GetContextShopItems may have reloaded the catalogue in the meantime.
  ShowError(!_shop->IsAvailable());
  if (_shop->IsAvailable()) {
    ShowPacks(*shop);
  } else if (!_shop->IsSignInRequired()) {
    _uiController->EnqueueResultPopup({.Key = "cant_load_shop_items"});
  }
  _loader->SetActive(false);
}

void NotEnoughResourcePopup::ShowPacks(const ContextShop& shop) const {
  _tiles->DestroyChildren();
  // Has to come after ShowError, which has just turned the content on. Without packs, it is hidden
  // again.
  _content->SetActive(!shop.ShopItems.empty());
  for (const ResourceShopItem& item : shop.ShopItems) {
    Make<ShopItemComponent>(*_tiles).Initialize(item);
  }
}

}  // namespace client
