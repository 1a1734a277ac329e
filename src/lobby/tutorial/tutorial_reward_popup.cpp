/*
 * Holds the tutorial reward back until the lobby screen is open, then shows it in a popup and
 * waits until that popup is completed.
 */
#include "tutorial_reward_popup.h"

#include "engine/ui/controls.h"

namespace client {

class LobbyScreen;

TutorialRewardPopup::TutorialRewardPopup() {
  Child<Button>("claim")->Clicked.Add(this, [this] { Close(); });
}

Task<> TutorialReward::Show(data::ResourceUpdateMessage message) {
  constexpr double PollIntervalSeconds = 0.5;
  while (!_uiController->IsScreenOpen<LobbyScreen>()) {
    co_await Delay(PollIntervalSeconds);
  }
  // Without a popup there is nothing to wait for.
  if (auto* popup = _uiController->EnqueuePopup<TutorialRewardPopup>(message)) {
    co_await popup->Completion();
  }
}

}  // namespace client
