/*
 * Declares the service that puts the question about another account to the player, in a popup
 * queued through the UI controller, along with the change to carry out.
 */
#pragma once

#include "data/player.h"
#include "engine/core/scope.h"
#include "services/sign_in/ianother_account_question.h"

namespace client {

class IUIController;

class AnotherAccountQuestion : public Service, public IAnotherAccountQuestion {
 public:
  void Ask(const data::PlayerPublic& anotherProfile, std::function<Task<OperationResult>()> change) override;

 private:
  Inject<IUIController> _uiController;
};

}  // namespace client
