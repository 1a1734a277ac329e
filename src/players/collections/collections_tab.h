#pragma once

#include "hats_collections_tab.h"
#include "ui/framework/lobby_tab.h"
#include "ui/widgets/tabs_controller.h"

namespace client {

class AnalService;

/// Where the player buys hats, smiles and phrases, and puts hats on.
class CollectionsTab : public LobbyTab {
 public:
  CollectionsTab();

  void OnEnable() override;

  void OpenHatsTab() { _tabs->TrySelectTab<HatsCollectionsTab>(); }

 private:
  void UpdateState();

  Inject<AnalService> _analService;
  Inject<CollectionsService> _collections;
  InjectIfAny<IShopDoors> _shop;
  Child<TabsController> _tabs{"tabs"};
  Child<Node> _content{"content"};
  Child<Node> _loader{"loader"};
  Child<Button> _buyTickets{"buyTickets"};
  Child<Node> _plus{"plus"};
};

}  // namespace client
