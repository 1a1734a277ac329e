#pragma once

#include "data/player.h"
#include "players/badge/player_info_component_with_profile_button.h"
#include "services/sign_in/ianother_account_question.h"
#include "ui/framework/confirm_action_dialog.h"

namespace client {

class AnotherAccountQuestion : public Service, public IAnotherAccountQuestion {
 public:
  void Ask(const data::PlayerPublic& anotherProfile, std::function<Task<OperationResult>()> change) override;

 private:
  Inject<IUIController> _uiController;
};

}  // namespace client
