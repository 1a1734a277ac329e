#pragma once

#include "data/resources.h"
#include "engine/ui/scroll.h"
#include "shop_error_component.h"
#include "shop_items_group_component.h"
#include "util/shown_item.h"

namespace client {

class AnalService;
class AppRuntimeConfig;
class ConfigsKeeper;
class IShopOffers;
class IUIController;
class PlayerProfileService;
class TimeService;
class VipApplicationService;

/// All that is sold, in sections. The row above tells in which one the player is, and leads to the others.
class ShopPage : public Component {
 public:
  ShopPage();

  /// Where the page opens the next time, or a moment after it has opened.
  void SetStartingSection(data::Currency currency) { _startingSection = currency; }

  void OnEnable() override;
  void OnDisable() override;

 private:
  using Ends = std::vector<std::pair<std::string, std::optional<std::int64_t>>>;

  struct Section {
    Toggle* toggle;
    Node* node;
  };

  bool IsVipShown() const;
  void Build();
  std::vector<ResourceShopOfferItem> Offers() const;
  static Ends EndsOf(const std::vector<ResourceShopOfferItem>& offers);
  void FillGroups();
  Task<> FollowOffers();
  void ShowVip() const;
  void ShowUnavailable();
  Task<> LoadShop();
  Task<> OpenStartingSection();

  float PlaceOf(const Section& section) const;
  void JumpTo(Toggle& toggle);
  void ScrollTo(const Section& section);
  void Select(const Toggle& toggle) const;
  void FollowScroll();
  void MakeRoomFor(const Section& section, float growth);

  Inject<AnalService> _analService;
  Inject<AppRuntimeConfig> _config;
  Inject<ConfigsKeeper> _configsKeeper;
  Inject<IUIController> _uiController;
  Inject<PlayerProfileService> _profile;
  Inject<ShopCatalogue> _shop;
  Inject<TimeService> _time;
  Inject<VipApplicationService> _vipService;
  InjectIfAny<IShopOffers> _offers;
  Child<Node> _shopTabs{"shopTabs"};
  Child<Toggle> _vipToggle{"vipToggle"};
  Child<Toggle> _chipsToggle{"chipsToggle"};
  Child<Toggle> _ticketsToggle{"ticketsToggle"};
  Child<Scroll> _list{"list"};
  Child<Button> _vip{"vip"};
  Child<States> _vipLook{"vip"};
  Child<LocalizedText> _vipBenefit{"vipBenefit"};
  Child<ShopItemsGroupComponent> _chips{"chips"};
  Child<ShopItemsGroupComponent> _tickets{"tickets"};
  Child<Node> _loader{"loader"};
  Child<ShopErrorComponent> _error{"error"};
  Child<Button> _externalShop{"externalShop"};
  Setting<float> _additionalScrollWhenExpanded{"additionalScroll", 300};
  std::vector<Section> _sections;
  ShownItem _shownOffers;
  Ends _shownEnds;  // of their packs
  std::optional<data::Currency> _startingSection;
  Motion _scrolling;
};

}  // namespace client
