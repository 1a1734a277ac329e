#include "player_invite_table_cell.h"

namespace client {

PlayerInviteTableCell::PlayerInviteTableCell() {
  _sendInviteButton->Clicked.Add(this, &PlayerInviteTableCell::SendInvite);
}

void PlayerInviteTableCell::OnEnable() {
  _invitesActions->PlayerInvitesHandlersContainer.Add(this);
  ShowInvitationState();
}

void PlayerInviteTableCell::SetData(const data::PlayerPublic& player, bool openChatByClick) {
  PlayerTableCell::SetData(player, openChatByClick);
  _sendInviteButton->SetInteractable(true);  // may be disabled for the player whom this row showed before
  ShowInvitationState();
}

void PlayerInviteTableCell::ShowInvitationState() {
  PlayerInvitationState state = _invitesActions->GetPlayerInvitationState(Player().Id);
  _inviteAnimator->Set("State", static_cast<float>(state));
  _sendInviteButton->GetNode().SetTouchable(state == PlayerInvitationState::None);
}

/// By the time the server responds, this row may show another player.
Task<> PlayerInviteTableCell::SendInvite() {
  std::int64_t playerId = Player().Id;
  _sendInviteButton->SetInteractable(false);
  co_await _invitesActions->SendInvite(playerId);
  if (playerId == Player().Id) {
    _sendInviteButton->SetInteractable(true);
  }
}

}  // namespace client
