#pragma once

#include "client.h"
#include "engine/scene/animator.h"
#include "engine/ui/controls.h"
#include "room/room_data_model.h"
#include "util/cancellation_scope.h"

namespace client {

class QuarnBaseGameActions;
class TimeService;

/// Buttons for moves without a card: take, pass and done. At most one of them is visible. It shakes when the player's
/// time is running out.
class QuarnActionButtonsController : public Component {
 public:
  void OnCreate() override;
  void OnStart() override;

 private:
  using Action = Task<bool> (QuarnBaseGameActions::*)();

  /// Returns the button for the player's current role, or null if they can only play cards or wait.
  Button* FindButton() const;

  void UpdateState();
  void Show(const Button& shownButton);
  void Hide();
  Task<> ShakeWhenTimeRunsOut(CancellationToken token);
  Task<> PerformAction(Button& button, Action action);

  Inject<PresentedRoomDataModelOf<data::QuarnGame>> _presentedRoom;
  Inject<QuarnBaseGameActions> _gameActions;
  Inject<RoomDataModelOf<data::QuarnGame>> _room;
  Inject<TimeService> _timeService;
  Child<Animator> _animator{"animator"};
  Child<Button> _takeButton{"take"};
  Child<Button> _passButton{"pass"};
  Child<Button> _doneButton{"done"};
  CancellationScope _updateCancellation;  // cancelled when the table shows the next room update
};

}  // namespace client
