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

ShopPage::ShopPage() {
  _sections = {
      {&*_vipToggle, &_vip->GetNode()}, {&*_chipsToggle, &_chips->GetNode()}, {&*_ticketsToggle, &_tickets->GetNode()}};
  for (const Section& section : _sections) {
    section.toggle->Changed.Add(this, [this, section] { ScrollTo(section); });
    if (auto* group = section.node->Find<ShopItemsGroupComponent>()) {
      group->SectionHeightChanged.Add(this, [this, section](float growth) { MakeRoomFor(section, growth); });
    }
  }
  _list->Scrolled.Add(this, &ShopPage::FollowScroll);
  _vip->Clicked.Add(this, [this] { _vipService->OpenManualVipOffer(); });
  _vipService->VipStatusUpdated.Add(this, &ShopPage::ShowVip);
  _shop->ShopUpdated.Add(this, [this] {
    if (GetNode().IsShown()) {
      Build();
    }
  });
  if (_offers) {
    _offers->OffersUpdated.Add(this, [this] {
      if (EndsOf(Offers()) != _shownEnds) {  // else what the player has opened stays open
        FillGroups();
      }
    });
  }
  const std::string& address = _config->Profile().TelegramShopUrl;
  _externalShop->SetActive(!address.empty());
  _externalShop->Clicked.Add(this, [this, address] { _uiController->OpenPage(address); });
}

/// There has to be something behind the tile.
bool ShopPage::IsVipShown() const {
  const data::FeaturesConfig* features = _configsKeeper->FeaturesConfig();
  return features && features->StableFeatures.VipEnabled &&
         (_vipService->IsActive() || !_shop->VipSubscriptionItems().empty());
}

void ShopPage::OnEnable() {
  Build();
  if (_shop->IsAvailable() && _shop->ResourcesItems().empty()) {
    Start(_shop->LoadShop());  // there may be some by now
  }
  Start(OpenStartingSection());
  const data::PlayerWallet& wallet = _profile->PlayerProfile().Wallet;
  _analService->LogOpenShop(wallet.Chips, wallet.Tickets);
}

void ShopPage::OnDisable() { _list->JumpTo(0); }

void ShopPage::Build() {
  bool isAvailable = _shop->IsAvailable();
  _list->SetActive(isAvailable);
  _loader->SetActive(!isAvailable);
  _error->SetActive(false);
  _shopTabs->SetActive(true);
  if (!isAvailable) {
    ShowUnavailable();
    return;
  }
  FillGroups();
  ShowVip();
  _analService->LogScreenShown("ShopTab");
}

std::vector<ResourceShopOfferItem> ShopPage::Offers() const {
  const data::FeaturesConfig* features = _configsKeeper->FeaturesConfig();
  bool areShown = _offers && features && features->StableFeatures.ShowOffersInShop;
  return areShown ? _offers->GetActiveOffersForShop() : std::vector<ResourceShopOfferItem>();
}

ShopPage::Ends ShopPage::EndsOf(const std::vector<ResourceShopOfferItem>& offers) {
  Ends ends;
  for (const ResourceShopOfferItem& offer : offers) {
    ends.emplace_back(offer.Id, offer.EndTime);
  }
  return ends;
}

/// The next one may end while the player looks at its pack.
Task<> ShopPage::FollowOffers() {
  _shownOffers.Change();
  std::optional<std::int64_t> next;
  for (const auto& [pack, end] : _shownEnds) {
    next = end ? std::min(next.value_or(*end), *end) : next;
  }
  if (next) {
    co_await Delay(static_cast<double>(*next - _time->ServerTimestampSeconds()), _shownOffers.Token());
    FillGroups();
  }
}

void ShopPage::FillGroups() {
  if (!GetNode().IsShown() || !_shop->IsAvailable()) {
    return;
  }
  std::vector<ResourceShopOfferItem> offers = Offers();
  _shownEnds = EndsOf(offers);
  Start(FollowOffers());
  auto fill = [&](ShopItemsGroupComponent& group, bool (ResourceShopItem::*isIn)() const) {
    auto choose = [&](auto all) {
      std::erase_if(all, [&](const ResourceShopItem& item) { return !(item.*isIn)(); });
      return all;
    };
    group.InitializeShopItems(choose(_shop->ResourcesItems()), choose(offers));
  };
  fill(*_chips, &ResourceShopItem::InChipsGroup);
  fill(*_tickets, &ResourceShopItem::InTicketsGroup);
}

void ShopPage::ShowVip() const {
  _vipToggle->SetActive(IsVipShown());
  _vip->SetActive(IsVipShown());
  if (const auto& status = _vipService->VipStatus()) {
    _vipBenefit->SetText("ui.shop.text.vip_benefit_purchase_bonus", {status->PurchaseBonusPercent});
  }
  _vipLook->ApplyItems(_vipService->IsActive() ? "Active" : "Default");
}

void ShopPage::ShowUnavailable() {
  if (!_shop->IsBillingUnavailable()) {
    Start(LoadShop());
    return;
  }
  _error->SetCaption("ui.shop.text.auth_error_no_items", "platform.name.google_play");
  _error->SetActive(true);
  _shopTabs->SetActive(false);
  _loader->SetActive(false);
}

/// What has failed before may work now. If it does, the page is built.
Task<> ShopPage::LoadShop() {
  co_await _shop->LoadShop();
  if (!_shop->IsAvailable() && GetNode().IsShown()) {
    _uiController->EnqueueResultPopup({.Key = "cant_load_shop_items"});
  }
}

/// After a frame, in which whoever has opened the page says where it is to begin.
Task<> ShopPage::OpenStartingSection() {
  co_await NextFrame();
  std::optional<data::Currency> section = std::exchange(_startingSection, std::nullopt);
  if (section) {
    JumpTo(*section == data::Currency::Chips ? *_chipsToggle : *_ticketsToggle);
  } else {
    JumpTo(IsVipShown() && !_vipService->IsActive() ? *_vipToggle : *_chipsToggle);
  }
}

/// How far down the list is when a section begins at its upper edge, or as near to that as it gets.
float ShopPage::PlaceOf(const Section& section) const {
  float top = section.node->ToStage()(Point()).y - _list->GetNode().ToStage()(Point()).y + _list->Before();
  return std::clamp(top, 0.0f, std::max(_list->Before() + _list->After(), 0.0f));
}

void ShopPage::JumpTo(Toggle& toggle) {
  _scrolling.Kill();
  GetStage().LayOut();
  auto section = std::ranges::find(_sections, &toggle, &Section::toggle);
  _list->ScrollBy(PlaceOf(*section) - _list->Before());
  Select(toggle);
}

void ShopPage::ScrollTo(const Section& section) {
  constexpr float Seconds = 0.25f;
  Select(*section.toggle);
  float length = _list->Before() + _list->After();
  if (length > 0) {
    _scrolling = _list->ScrollTo(PlaceOf(section) / length, Seconds);
  }
}

void ShopPage::Select(const Toggle& toggle) const {
  for (const Section& section : _sections) {
    section.toggle->SetQuietly(section.toggle == &toggle);
  }
}

/// The section is the last that has begun, or the very last at the end of the list.
void ShopPage::FollowScroll() {
  constexpr float Nearly = 1;
  if (_scrolling.IsPlaying()) {
    return;
  }
  const Toggle* current = nullptr;
  for (const Section& section : _sections) {
    if (section.node->IsActive() && (!current || PlaceOf(section) <= _list->Before() + Nearly)) {
      current = section.toggle;
    }
  }
  Select(*current);
}

/// What a section has more is not to lie below the edge of the list.
void ShopPage::MakeRoomFor(const Section& section, float growth) {
  if (growth <= 0 || !_list->GetNode().IsShown()) {
    return;
  }
  float end = section.node->ToStage()({0, section.node->Size(Height)}).y + _additionalScrollWhenExpanded;
  float edge = _list->GetNode().ToStage()({0, _list->GetNode().Size(Height)}).y;
  _list->ScrollBy(std::clamp(end - edge, 0.0f, std::max(_list->After(), 0.0f)));
  Select(*section.toggle);
}

}  // namespace client
