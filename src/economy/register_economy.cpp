#include "register_economy.h"

#include "wallet/currency_particles_popup.h"
#include "wallet/player_resources_wallet.h"
#include "wallet/resources_reward_popup.h"

namespace client {

void RegisterEconomyViews(Scope& scope) { RegisterViews<CurrencyParticlesPopup, ResourcesRewardPopup>(scope); }

void RegisterEconomyServices(Scope& scope) { scope.Singleton<PlayerResourcesWallet>(); }

}  // namespace client
