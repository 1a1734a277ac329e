#pragma once

#include "data/player.h"
#include "room/game_invites_actions.h"
#include "social/friends/player_table_cell.h"
#include "ui/framework/dialog_base.h"

namespace client {

/// A row that shows a friend, with an invite button or the status of their invitation to the table.
class PlayerInviteTableCell : public PlayerTableCell, public IPlayerInvitesHandler {
 public:
  PlayerInviteTableCell();

  void OnEnable() override;
  void OnDisable() override { _invitesActions->PlayerInvitesHandlersContainer.Remove(this); }

  void SetData(const data::PlayerPublic& player, bool openChatByClick) override;
  void OnAnyInvitationStateUpdated() override { ShowInvitationState(); }

 private:
  void ShowInvitationState();
  Task<> SendInvite();

  Inject<GameInvitesActions> _invitesActions;
  Child<Animator> _inviteAnimator{"animator"};
  Child<Button> _sendInviteButton{"invite"};
};

}  // namespace client
