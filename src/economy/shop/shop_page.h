/*
 * Declares a scrolling shop page whose widgets are children bound by id and whose data comes from
 * injected services. Loading, opening a section and waiting for an offer to end are tasks, so they
 * can span frames and share the state at the end of the class.
 */
#pragma once

#include "data/resources.h"
#include "engine/ui/scroll_view.h"
#include "shop_error_component.h"
#include "shop_items_group_component.h"
#include "util/cancellation_scope.h"

namespace client {

class AnalService;
class AppRuntimeConfig;
class ConfigsKeeper;
class IShopOffers;
class IUIController;
class PlayerProfileService;
class TimeService;
class VipApplicationService;

/// Lists everything that is for sale, in sections. The tabs above the list show which section is visible. Tapping a tab
/// scrolls to its section.
class ShopPage : public Component {
 public:
  ShopPage();

  /// Selects the section to open with. If the page is already open, jumps there.
  void SetStartingSection(data::Currency currency);

  void OnEnable() override;
  void OnDisable() override;

 private:
  using OfferEndTimes = std::vector<std::pair<std::string, std::optional<std::int64_t>>>;  // by pack id

  // Ties a tab to its part of the list. Both pointers are non-owning, so a Section must not
  // outlive the nodes it refers to.
  struct Section {
    Toggle* toggle;
    Node* node;
  };

  bool IsVipShown() const;
  void Build();
  std::vector<ResourceShopOfferItem> CurrentOffers() const;
  // Uses nothing but the given offers. An offer without an end time can be represented by an empty
  // optional.
  static OfferEndTimes GetEndTimes(const std::vector<ResourceShopOfferItem>& offers);
  void FillGroups();
  Task<> RefreshWhenOfferEnds();
  void ShowVip() const;
  void LoadShopOrShowError();
  Task<> LoadShop();
  Task<> OpenStartingSection();

  float GetScrollOffset(const Section& section) const;
  bool HasScrolledTo(const Section& section) const;
  void JumpTo(Toggle& toggle);
  void ScrollTo(const Section& section);
  void HighlightTab(const Toggle& toggle) const;
  void UpdateHighlightedTab();
  void ShowExpandingSection(const Section& section);

  Inject<AnalService> _analytics;
  Inject<AppRuntimeConfig> _config;
  Inject<ConfigsKeeper> _configsKeeper;
  Inject<IUIController> _uiController;
  Inject<PlayerProfileService> _profile;
  Inject<ShopCatalogue> _shop;
  Inject<TimeService> _time;
  Inject<VipApplicationService> _vipService;
  // May be absent, unlike the other services, so check it before each use.
  InjectOptional<IShopOffers> _offers;
  Child<Node> _shopTabs{"shopTabs"};
  Child<Toggle> _vipToggle{"vipToggle"};
  Child<Toggle> _chipsToggle{"chipsToggle"};
  Child<Toggle> _ticketsToggle{"ticketsToggle"};
  Child<ScrollView> _list{"list"};
  // This field and the next one bind to the same id, so a change to that id in the layout affects
  // both.
  Child<Button> _vipButton{"vip"};
  Child<States> _vipLook{"vip"};
  Child<LocalizedText> _vipBenefit{"vipBenefit"};
  Child<ShopItemsGroupComponent> _chips{"chips"};
  Child<ShopItemsGroupComponent> _tickets{"tickets"};
  Child<Node> _loader{"loader"};
  Child<ShopErrorComponent> _error{"error"};
  Child<Button> _externalShopButton{"externalShop"};
  // The layout can override this through its "additionalScroll" setting; otherwise 300 applies.
  Setting<float> _additionalScrollWhenExpanded{"additionalScroll", 300};
  std::vector<Section> _sections;
  CancellationScope _offerEndCancellation;
  // Has the same form as the result of GetEndTimes(), so the two can be compared with ==. Order
  // counts: the same packs in another order are unequal.
  OfferEndTimes _shownEndTimes;
  // Starts out empty, so the page must also be able to open without a requested section.
  std::optional<data::Currency> _startingSection;
  Motion _scrollMotion;
};

}  // namespace client
