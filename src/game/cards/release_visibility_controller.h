#pragma once

#include "client.h"
#include "engine/ui/controls.h"
#include "room/room_data_model.h"
#include "runtime/iui_controller.h"
#include "ui/states/states.h"
#include "ui/widgets/floating_hint.h"
#include "util/cancellation_scope.h"

namespace client {

class PlayerProfileService;
class QuarnBaseGameActions;
class QuarnPlayerStorageService;
class ReleaseCardsPopup;
class TimeService;

/// True if the player may look at the discard pile now. During their own turn, this is allowed only until the deadline
/// that the server has set. After the game, it is never allowed.
bool CanViewDiscardPile(const data::RoomUpdateDataOf<data::QuarnGame>& update, const data::RoomUpdatePlayerData& player,
                        std::int64_t serverSeconds);

/// The buttons for viewing the discard pile: one to pay for it, and one to open the popup that shows it. Both are
/// off-screen if the game doesn't offer this.
class ReleaseVisibilityController : public Component {
 public:
  void OnCreate() override;
  void OnStart() override;
  void OnDestroy() override;

 private:
  using Update = data::RoomUpdateDataOf<data::QuarnGame>;

  const Update* GetPresentedUpdate() const { return _presentedRoom->RoomUpdateData().get(); }
  bool IsWithinTimeLimit() const;
  bool IsAffordable() const;

  Task<> UpdateAtDeadline(CancellationToken token);
  void UpdateState() { ApplyState(/*isAnimated=*/true); }
  void ApplyState(bool isAnimated);
  void SetShown(bool isShown, bool isAnimated);
  Task<> Purchase();
  Task<> ShowPurchaseHint();
  Task<> Open();
  Task<> ShowPopup();

  Inject<IUIController> _uiController;
  Inject<PlayerProfileService> _profile;
  Inject<PresentedRoomDataModelOf<data::QuarnGame>> _presentedRoom;
  Inject<QuarnBaseGameActions> _gameActions;
  Inject<QuarnPlayerStorageService> _playerStorage;
  Inject<TimeService> _timeService;
  Child<Text> _cost{"cost"};
  Child<Button> _purchaseButton{"purchase"};
  Child<Button> _openButton{"open"};
  Child<States> _state{"state"};
  Child<States> _availability{"availability"};
  Child<Node> _buttons{"buttons"};
  Child<FloatingHint> _hint{"hint"};
  Motion _slideMotion;
  bool _isShown = true;
  CancellationScope _deadlineCancellation;  // cancelled at the next update
  WeakRef<ReleaseCardsPopup> _popup;
};

}  // namespace client
