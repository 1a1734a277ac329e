#pragma once

#include "data/resources.h"
#include "engine/scene/particles.h"
#include "ui/framework/popup_base.h"
#include "ui/widgets/flying_coins.h"

namespace client {

/// Animates chips or tickets that fly to the player's balance.
///
///   _uiController->EnqueuePopup<CurrencyParticlesPopup>(reward, {.queue = PopupsQueueType::CurrencyParticles});
class CurrencyParticlesPopup : public PopupBase {
 public:
  /// Opens a popup for each kind of reward, except for league points, which are not part of the balance.
  static void EnqueueAll(IUIController& uiController, const std::vector<data::ResourceUpdateItem>& rewards);

  void Initialize(const data::ResourceData& resource) {
    _resource = resource;
    _flight.emplace(*_flyingCoins, resource);
  }

  HandleBackButtonResult HandleBackButton() override { return HandleBackButtonResult::PassThrough; }
  void OnActivate() override;

 private:
  void SetParticlesTarget(const Node& particles) const;
  Task<> UpdateBalanceWhenParticlesLand();
  Task<> CloseAfterMotion();

  Inject<SoundsAndVibrations> _sounds;
  Inject<FlyingCoins> _flyingCoins;
  Child<Particles> _chips{"chips"};
  Child<Particles> _tickets{"tickets"};
  Child<Text> _amountText{"count"};
  data::ResourceData _resource;
  std::optional<FlyingCoins::Flight> _flight;  // hides the amount from the displayed balance until it lands
};

}  // namespace client
