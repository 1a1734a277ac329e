#pragma once

#include "client.h"
#include "engine/scene/animator.h"
#include "engine/ui/controls.h"
#include "room/room_data_model.h"

namespace client {

class QuarnBaseGameActions;
class TimeService;

/// What a player can do beside laying cards: take them, or say that he has no more to throw in. There is never more
/// than one of these buttons, and it shakes when his time runs out.
class QuarnActionButtonsController : public Component {
 public:
  void OnCreate() override;
  void OnStart() override;

 private:
  /// The button for the player as the table shows him. None if he can only lay cards, or wait.
  const Child<Button>* FindButton() const;

  void UpdateState();
  void Show(const Child<Button>* button);
  Task<> ShakeWhenTimeRunsOut(CancellationToken token);
  Task<> Act(Ref<Button> button, Task<bool> (QuarnBaseGameActions::*action)());

  Inject<PresentedRoomDataModelOf<data::QuarnGame>> _presentedRoom;
  Inject<QuarnBaseGameActions> _gameActions;
  Inject<RoomDataModelOf<data::QuarnGame>> _room;
  Inject<TimeService> _timeService;
  Child<Animator> _animator{"animator"};
  Child<Button> _takeButton{"take"};
  Child<Button> _passButton{"pass"};
  Child<Button> _doneButton{"done"};
  CancellationSource _shown;  // until the next update is presented
};

}  // namespace client
