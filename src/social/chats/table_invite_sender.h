#pragma once

#include "client.h"
#include "engine/ui/controls.h"

namespace client {

class IGameRoomActions;
class PlayPanel;
struct OperationResult;

/// The panel where the player chooses table settings, opens the table and invites a friend to it.
class TableInviteSender : public Component {
 public:
  TableInviteSender();

  void SetFriendId(std::optional<std::int64_t> friendId) { _friendId = friendId; }

 private:
  Task<OperationResult> Play();

  Inject<IGameRoomActions> _roomActions;
  Child<PlayPanel> _settings{"settings"};
  std::optional<std::int64_t> _friendId;
};

}  // namespace client
