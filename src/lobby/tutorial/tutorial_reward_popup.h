#pragma once

#include "economy/wallet/itutorial_reward.h"
#include "economy/wallet/reward_rows.h"
#include "ui/framework/popup_base.h"

namespace client {

/// Shows a new player's first chips.
class TutorialRewardPopup : public PopupBase {
 public:
  TutorialRewardPopup();

  void Initialize(const data::ResourceUpdateMessage& message) { _rewards->Show(message.UpdatedResources); }

 private:
  Child<RewardRows> _rewards{"rewards"};
};

/// Shows the reward once the player is in the lobby.
class TutorialReward : public Service, public ITutorialReward {
 public:
  Task<> Show(data::ResourceUpdateMessage message) override;

 private:
  Inject<IUIController> _uiController;
};

}  // namespace client
