#pragma once

#include "client.h"
#include "data/configs.h"
#include "engine/json/enumerator.h"
#include "engine/scene/template.h"

namespace client {

class ConfigsKeeper;

/// A placeholder for one of several designs, for A/B tests. The server chooses the design for each player.
///
///   <UIExperiment id="design" default="ShopPage">
///     <Variant name="HorizontalWithoutExpandableSections" template="ShopPageWithRows"/>
///   </UIExperiment>
class UIExperiment : public Component {
 public:
  UIExperiment();

  /// Replaces the current design with the one that the server has set in `property`. Returns the component at the root
  /// of the new design:
  ///
  ///   _design->InstantiateVariant<ShopPage>(&data::FeaturesConfig::ShopVariant)
  template <class T, class Variant>
  T* InstantiateVariant(Variant data::FeaturesConfig::* property) {
    const data::FeaturesConfig* config = GetConfig();
    std::string_view variant = config ? json::NameOf(config->*property) : "";
    return Instantiate(variant).template Find<T>();
  }

 private:
  const data::FeaturesConfig* GetConfig() const;
  Node& Instantiate(std::string_view variant);

  Inject<ConfigsKeeper> _configsKeeper;
  Setting<std::string> _defaultTemplate{"default"};
  std::map<std::string, std::string, std::less<>> _variants;
  WeakRef<Node> _currentDesign;
};

}  // namespace client
