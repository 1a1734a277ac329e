#pragma once

#include "engine/scene/particles.h"
#include "engine/scene/space.h"
#include "engine/ui/controls.h"
#include "room/tournament_series_actions.h"
#include "ui/framework/popup_base.h"
#include "ui/widgets/click_detector.h"
#include "wheel_slot.h"

namespace client {

/// The prizes on the wheel, and the one that the player wins. The server has already chosen it.
struct TournamentRewardWheelArgs {
  std::vector<int> Values;
  int WinnerSlotValue = 0;
};

/// The popup with a wheel of fortune that reveals the prize for winning a tournament series. The player spins the wheel
/// once, by dragging it or with a button. It always stops at the prize that the server has chosen.
class TournamentRewardWheelPopup : public PopupBase {
 public:
  TournamentRewardWheelPopup();

  void Initialize(const TournamentRewardWheelArgs& args);
  void OnActivate() override;

 private:
  void DragWheel(const Pointer& pointer);
  void ReleaseWheel(const Pointer& pointer);
  void Spin(float power);
  void Finish();
  void SetAngle(float degrees);
  float GetTargetAngle(float power) const;
  float ToStageThirds(float distance) const;

  Child<OffscreenLayer> _camera{"camera"};
  Child<Picture> _image{"image"};
  Child<Body> _wheel{"wheel"};
  Child<ClickDetector> _dragArea{"drag"};
  Child<Node> _hintFinger{"hintFinger"};
  Child<Node> _pointer{"pointer"};
  Child<Button> _spinButton{"spin"};
  Child<Particles> _winEffect{"winEffect"};
  Children<Particles> _startEffects{"startEffects"};
  Setting<float> _buttonSpinPower{"buttonSpinPower", 0.5f};
  Setting<float> _dragLimit{"dragLimit", 0.8f};  // how far to drag down, in thirds of the stage's height
  Setting<Curve> _upwardDragCurve{"spring"};     // how closely the wheel follows an upward drag
  std::vector<WheelSlot*> _slots;
  std::size_t _winningSlot = 0;
  float _angle = 0;
  double _pressTime = 0;
  bool _isSpinning = false;
};

class TournamentWheel : public Service, public ITournamentWheel {
 public:
  Task<> Spin(std::vector<int> values, int prize, CancellationToken token) override;

 private:
  Inject<IUIController> _uiController;
};

}  // namespace client
