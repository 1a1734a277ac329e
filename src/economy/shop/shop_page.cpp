#include "shop_page.h"

#include "data/configs.h"
#include "economy/vip/vip_application_service.h"
#include "engine/scene/stage.h"
#include "ishop_offers.h"
#include "runtime/app_runtime_config.h"
#include "runtime/iui_controller.h"
#include "runtime/time_service.h"
#include "services/analytics/anal_service.h"
#include "services/configs/configs_keeper.h"
#include "services/player/player_profile_service.h"
#include "util/operation_result.h"

namespace client {

namespace {

template <class Item>
std::vector<Item> Filter(std::vector<Item> items, bool (ResourceShopItem::*isWanted)() const) {
  std::erase_if(items, [&](const Item& item) { return !std::invoke(isWanted, item); });
  return items;
}

}  // namespace

ShopPage::ShopPage() {
  _sections = {{&*_vipToggle, &_vipButton->GetNode()},
               {&*_chipsToggle, &_chips->GetNode()},
               {&*_ticketsToggle, &_tickets->GetNode()}};
  for (const Section& section : _sections) {
    section.toggle->Changed.Add(this, [this, section] { ScrollTo(section); });
    if (auto* group = section.node->Find<ShopItemsGroupComponent>()) {
      group->SectionHeightChanged.Add(this, [this, section](float growth) {
        if (growth > 0) {
          ShowExpandingSection(section);
        }
      });
    }
  }
  _list->Scrolled.Add(this, &ShopPage::UpdateHighlightedTab);
  _vipButton->Clicked.Add(this, [this] { _vipService->OpenManualVipOffer(); });
  _vipService->VipStatusUpdated.Add(this, &ShopPage::ShowVip);
  _shop->ShopUpdated.Add(this, [this] {
    if (GetNode().IsShown()) {
      bool wasEmpty = !_list->GetNode().IsActive();
      Build();
      if (wasEmpty) {
        Start(OpenStartingSection());
      }
    }
  });
  if (_offers) {
    _offers->OffersUpdated.Add(this, [this] {
      if (GetEndTimes(CurrentOffers()) != _shownEndTimes) {  // otherwise, keep the sections that the player expanded
        FillGroups();
      }
    });
  }
  const std::string& url = _config->Profile().TelegramShopUrl;
  _externalShopButton->SetActive(!url.empty());
  _externalShopButton->Clicked.Add(this, [this, url] { _uiController->OpenUrl(url); });
}

/// The VIP tile is shown only if the player is a VIP or can buy a subscription.
bool ShopPage::IsVipShown() const {
  const data::FeaturesConfig* features = _configsKeeper->FeaturesConfig();
  return features && features->StableFeatures.VipEnabled &&
         (_vipService->IsActive() || !_shop->VipSubscriptionItems().empty());
}

void ShopPage::OnEnable() {
  Build();
  if (_shop->IsAvailable() && _shop->ResourcesItems().empty()) {
    Start(_shop->LoadShop());  // there may be items by now
  }
  Start(OpenStartingSection());
  const data::PlayerWallet& wallet = _profile->PlayerProfile().Wallet;
  _analytics->LogOpenShop(wallet.Chips, wallet.Tickets);
}

void ShopPage::OnDisable() {
  _list->JumpTo(0);
  _startingSection.reset();
}

void ShopPage::Build() {
  bool isAvailable = _shop->IsAvailable();
  _list->SetActive(isAvailable);
  _loader->SetActive(!isAvailable);
  _error->SetActive(false);
  _shopTabs->SetActive(true);
  if (!isAvailable) {
    LoadShopOrShowError();
    return;
  }
  FillGroups();
  ShowVip();
  _analytics->LogScreenShown("ShopTab");  // also after each update
}

std::vector<ResourceShopOfferItem> ShopPage::CurrentOffers() const {
  const data::FeaturesConfig* features = _configsKeeper->FeaturesConfig();
  bool areOffersShown = _offers && features && features->StableFeatures.ShowOffersInShop;
  return areOffersShown ? _offers->GetActiveOffersForShop() : std::vector<ResourceShopOfferItem>();
}

ShopPage::OfferEndTimes ShopPage::GetEndTimes(const std::vector<ResourceShopOfferItem>& offers) {
  OfferEndTimes endTimes;
  for (const ResourceShopOfferItem& offer : offers) {
    endTimes.emplace_back(offer.Id, offer.EndTime);
  }
  return endTimes;
}

Task<> ShopPage::RefreshWhenOfferEnds() {
  _offerEndCancellation.CancelPending();
  std::optional<std::int64_t> nextEndTime;
  for (const auto& [pack, endTime] : _shownEndTimes) {
    if (endTime && (!nextEndTime || *endTime < *nextEndTime)) {
      nextEndTime = endTime;
    }
  }
  if (nextEndTime) {
    co_await Delay(static_cast<double>(*nextEndTime - _time->ServerTimestampSeconds()), _offerEndCancellation.Token());
    FillGroups();
  }
}

void ShopPage::FillGroups() {
  if (!GetNode().IsShown() || !_shop->IsAvailable()) {
    return;
  }
  std::vector<ResourceShopOfferItem> offers = CurrentOffers();
  _shownEndTimes = GetEndTimes(offers);
  Start(RefreshWhenOfferEnds());
  const std::vector<ResourceShopItem>& packs = _shop->ResourcesItems();
  _chips->InitializeShopItems(Filter(packs, &ResourceShopItem::InChipsGroup),
                              Filter(offers, &ResourceShopItem::InChipsGroup));
  _tickets->InitializeShopItems(Filter(packs, &ResourceShopItem::InTicketsGroup),
                                Filter(offers, &ResourceShopItem::InTicketsGroup));
}

void ShopPage::ShowVip() const {
  _vipToggle->SetActive(IsVipShown());
  _vipButton->SetActive(IsVipShown());
  if (const auto& status = _vipService->VipStatus()) {
    _vipBenefit->SetText("ui.shop.text.vip_benefit_purchase_bonus", {status->PurchaseBonusPercent});
  }
  _vipLook->ApplyItems(_vipService->IsActive() ? "Active" : "Default");
}

void ShopPage::LoadShopOrShowError() {
  if (_shop->IsSignInRequired()) {  // only by Google Play
    _error->SetCaption("ui.shop.text.auth_error_no_items", "platform.name.google_play");
    _error->SetActive(true);
    _shopTabs->SetActive(false);
    _loader->SetActive(false);
  } else {
    Start(LoadShop());
  }
}

/// Loads the shop again after an earlier failure. If this succeeds, the handler of ShopUpdated builds the page.
Task<> ShopPage::LoadShop() {
  co_await _shop->LoadShop();
  if (!_shop->IsAvailable() && GetNode().IsShown()) {
    _uiController->EnqueueResultPopup({.Key = "cant_load_shop_items"});
  }
}

void ShopPage::SetStartingSection(data::Currency currency) {
  _startingSection = currency;
  if (GetNode().IsShown()) {
    Start(OpenStartingSection());
  }
}

/// Waits for a frame, because SetStartingSection may be called right after the page opens.
Task<> ShopPage::OpenStartingSection() {
  co_await NextFrame();
  if (_startingSection) {
    JumpTo(*_startingSection == data::Currency::Chips ? *_chipsToggle : *_ticketsToggle);
  } else {
    bool canBuyVip = IsVipShown() && !_vipService->IsActive();
    JumpTo(canBuyVip ? *_vipToggle : *_chipsToggle);
  }
}

/// Returns the scroll offset that puts the section at the top of the list, or as close to it as possible.
float ShopPage::GetScrollOffset(const Section& section) const {
  float top = section.node->ToStage()(Point()).y - _list->GetNode().ToStage()(Point()).y + _list->DistanceToStart();
  return std::clamp(top, 0.0f, std::max(_list->DistanceToStart() + _list->DistanceToEnd(), 0.0f));
}

void ShopPage::JumpTo(Toggle& toggle) {
  _scrollMotion.Kill();
  GetStage().LayOut();
  auto section = std::ranges::find(_sections, &toggle, &Section::toggle);
  _list->ScrollBy(GetScrollOffset(*section) - _list->DistanceToStart());
  HighlightTab(toggle);
}

void ShopPage::ScrollTo(const Section& section) {
  constexpr float Seconds = 0.25f;
  HighlightTab(*section.toggle);
  float length = _list->DistanceToStart() + _list->DistanceToEnd();
  if (length > 0) {
    float fraction = GetScrollOffset(section) / length;
    _scrollMotion = _list->ScrollTo(fraction, Seconds);
  }
}

void ShopPage::HighlightTab(const Toggle& toggle) const {
  for (const Section& section : _sections) {
    section.toggle->SetWithoutNotifying(section.toggle == &toggle);
  }
}

/// At the end of the list, this is true for all sections, even if the last one can't reach the top.
bool ShopPage::HasScrolledTo(const Section& section) const {
  constexpr float Tolerance = 1;
  return GetScrollOffset(section) <= _list->DistanceToStart() + Tolerance;
}

/// Highlights the tab of the last section to which the player has scrolled.
void ShopPage::UpdateHighlightedTab() {
  if (_scrollMotion.IsPlaying()) {
    return;  // the player has tapped a tab, which is already highlighted
  }
  const Toggle* current = nullptr;
  for (const Section& section : _sections) {
    if (section.node->IsActive() && (!current || HasScrolledTo(section))) {
      current = section.toggle;
    }
  }
  HighlightTab(*current);  // not null, because the chips are always shown
}

/// Highlights the section's tab. Scrolls down if the section extends beyond the bottom of the visible area.
void ShopPage::ShowExpandingSection(const Section& section) {
  if (!_list->GetNode().IsShown()) {
    return;
  }
  float sectionBottom = section.node->ToStage()({0, section.node->Size(Height)}).y + _additionalScrollWhenExpanded;
  float listBottom = _list->GetNode().ToStage()({0, _list->GetNode().Size(Height)}).y;
  float maxDistance = std::max(_list->DistanceToEnd(), 0.0f);
  _list->ScrollBy(std::clamp(sectionBottom - listBottom, 0.0f, maxDistance));
  HighlightTab(*section.toggle);
}

}  // namespace client
