/*
 * Connects the play button of the settings panel to a call that starts a game with the stored
 * friend.
 */
#include "table_invite_sender.h"

#include "matchmaking/play_panel.h"
#include "runtime/igame_room_actions.h"

namespace client {

TableInviteSender::TableInviteSender() {
  _settings->SetPlayButtonCallback([this] { return Play(); });
}

Task<OperationResult> TableInviteSender::Play() {
  // Without a friend, returns a default result and calls nothing.
  if (!_friendId) {
    co_return {};
  }
  co_return co_await _roomActions->PlayWith(*_friendId);
}

}  // namespace client
