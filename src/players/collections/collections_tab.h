#pragma once

#include "hats_collections_tab.h"
#include "ui/framework/lobby_tab.h"
#include "ui/widgets/tabs_controller.h"

namespace client {

class AnalService;

/// The lobby tab where players buy hats, emojis and phrases, and put on hats.
class CollectionsTab : public LobbyTab {
 public:
  CollectionsTab();

  void OnEnable() override;

  void OpenHatsTab() { _tabs->TrySelectTab<HatsCollectionsTab>(); }

 private:
  void UpdateState();

  Inject<AnalService> _analytics;
  Inject<CollectionsService> _collections;
  InjectOptional<IShopNavigator> _shopNavigator;
  Child<TabsController> _tabs{"tabs"};
  Child<Node> _content{"content"};
  Child<Node> _loader{"loader"};
  Child<Button> _buyTicketsButton{"buyTickets"};
  Child<Node> _plusIcon{"plus"};
};

}  // namespace client
