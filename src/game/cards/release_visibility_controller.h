#pragma once

#include "client.h"
#include "engine/ui/controls.h"
#include "room/room_data_model.h"
#include "runtime/iui_controller.h"
#include "ui/states/states.h"
#include "ui/widgets/floating_hint.h"

namespace client {

class PlayerProfileService;
class QuarnBaseGameActions;
class QuarnPlayerStorageService;
class ReleaseCardsPopup;
class TimeService;

/// Whether a player may look at the discarded cards now. Not over the result, and while his own time runs, there is an
/// end to it.
bool IsReleaseVisibleByTimer(const data::RoomUpdateDataOf<data::QuarnGame>& update,
                             const data::RoomUpdatePlayerData& player, std::int64_t serverSeconds);

/// Sells the player a look at the cards that have left the game, and then opens it. It slides in from the edge where
/// there is something to sell.
class ReleaseVisibilityController : public Component {
 public:
  void OnCreate() override;
  void OnStart() override;
  void OnDestroy() override;

 private:
  using Update = data::RoomUpdateDataOf<data::QuarnGame>;

  const Update* Presented() const { return _presentedRoom->RoomUpdateData().get(); }
  bool IsAvailableByTimer() const;
  bool IsAffordableOrPurchased() const;

  Task<> UpdateAtDeadline(CancellationToken token);
  void UpdateState() { UpdateStateWithMotion(true); }
  void UpdateStateWithMotion(bool isAnimated);
  void Slide(bool isShown, bool isAnimated);
  Task<> Purchase();
  Task<> Explain();
  Task<> Open();
  Task<> ShowPopup();

  Inject<IUIController> _uiController;
  Inject<PlayerProfileService> _profile;
  Inject<PresentedRoomDataModelOf<data::QuarnGame>> _presentedRoom;
  Inject<QuarnBaseGameActions> _gameActions;
  Inject<QuarnPlayerStorageService> _playerStorage;
  Inject<TimeService> _timeService;
  Child<Text> _cost{"cost"};
  Child<Button> _purchase{"purchase"};
  Child<Button> _open{"open"};
  Child<States> _state{"state"};
  Child<States> _availability{"availability"};
  Child<Node> _buttons{"buttons"};
  Child<FloatingHint> _hint{"hint"};
  Motion _appearance;
  bool _isShown = true;
  CancellationSource _shown;  // until it looks again
  Ref<ReleaseCardsPopup> _popup;
};

}  // namespace client
