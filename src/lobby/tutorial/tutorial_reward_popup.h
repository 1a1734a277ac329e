#pragma once

#include "economy/wallet/itutorial_reward.h"
#include "economy/wallet/reward_rows.h"
#include "ui/framework/popup_base.h"

namespace client {

/// Shows the chips that a new player receives for completing the tutorial.
class TutorialRewardPopup : public PopupBase {
 public:
  TutorialRewardPopup();

  void Initialize(const data::ResourceUpdateMessage& message) { _rewards->Show(message.UpdatedResources); }

 private:
  Child<RewardRows> _rewards{"rewards"};
};

/// Shows the tutorial reward as soon as the player is in the lobby.
class TutorialReward : public Service, public ITutorialReward {
 public:
  Task<> Show(data::ResourceUpdateMessage message) override;

 private:
  Inject<IUIController> _uiController;
};

}  // namespace client
