#pragma once

#include "data/lobby_rooms.h"
#include "engine/ui/controls.h"
#include "ui/framework/popup_base.h"

namespace client {

class LobbyServerMethods;

/// Tells the player that a higher bet has been unlocked.
class NewBetAvailablePopup : public PopupBase {
 public:
  NewBetAvailablePopup();

  void Initialize(const data::NewBetAvailableMessage& message);

  HandleBackButtonResult HandleBackButton() override;

 private:
  void Claim();

  Inject<LobbyServerMethods> _server;
  Child<Text> _newBet{"newBet"};
  Child<Text> _leagueScore{"leagueScore"};
  Child<Button> _claimButton{"claim"};
};

}  // namespace client
