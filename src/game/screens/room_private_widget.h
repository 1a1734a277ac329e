#pragma once

#include "client.h"
#include "engine/ui/controls.h"

namespace client {

class PlayerProfileService;
class RoomDataModel;
class RoomServerMethods;

/// Lets the owner of a private table open it to everybody.
class RoomPrivateWidget : public Component {
 public:
  void OnCreate() override;

 private:
  void Refresh();
  Task<> MakePublic();

  Inject<RoomDataModel> _room;
  Inject<PlayerProfileService> _playerProfileService;
  InjectLazy<RoomServerMethods> _server;
  Child<Node> _content{"content"};
  Child<Animator> _animator{"animator"};
  Child<Toggle> _toggle{"toggle"};
};

}  // namespace client
