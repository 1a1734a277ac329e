#pragma once

#include "shop_page.h"
#include "ui/framework/lobby_tab.h"
#include "ui/widgets/ui_experiment.h"

namespace client {

/// The shop in the lobby. An A/B test determines its design.
class ShopTab : public LobbyTab {
 public:
  void SetStartingSection(data::Currency currency) { _page->SetStartingSection(currency); }

  void OnCreate() override { _page = _design->InstantiateVariant<ShopPage>(&data::FeaturesConfig::ShopVariant); }

 private:
  Child<UIExperiment> _design{"design"};
  ShopPage* _page = nullptr;
};

}  // namespace client
