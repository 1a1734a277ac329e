/*
 * Offers a switch to another account in a popup, but only while the settings dialog is open;
 * otherwise the request is dropped.
 */
#pragma once

#include "data/player.h"
#include "engine/core/scope.h"
#include "services/sign_in/iaccount_switch_prompt.h"

namespace client {

class IUIController;

class AccountSwitchPrompt : public Service, public IAccountSwitchPrompt {
 public:
  void Show(const data::PlayerPublic& anotherProfile, std::function<Task<OperationResult>()> switchAccount) override;

 private:
  Inject<IUIController> _uiController;
};

}  // namespace client
