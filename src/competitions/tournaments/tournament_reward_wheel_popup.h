#pragma once

#include "engine/scene/particles.h"
#include "engine/scene/space.h"
#include "engine/ui/controls.h"
#include "room/tournament_series_actions.h"
#include "ui/framework/popup_base.h"
#include "ui/widgets/click_detector.h"
#include "wheel_slot.h"

namespace client {

/// The prizes around the wheel, and the one that the server has chosen already. That is one of them.
struct TournamentRewardWheelArgs {
  std::vector<int> Values;
  int WinnerSlotValue = 0;
};

/// The wheel that says what a series is played for. The player turns it once, with a finger or the button, and wherever
/// that comes from, it ends at the prize.
class TournamentRewardWheelPopup : public PopupBase {
 public:
  TournamentRewardWheelPopup();

  void Initialize(const TournamentRewardWheelArgs& args);
  void OnActivate() override;

 private:
  void Pull(const Pointer& pointer);
  void LetGo(const Pointer& pointer);
  void PlayAnimation(float power);
  void Finish();
  void SetAngle(float degrees);
  float DragUnit() const;

  Child<OffStage> _camera{"camera"};
  Child<Picture> _image{"image"};
  Child<Body> _wheel{"wheel"};
  Child<ClickDetector> _dragArea{"drag"};
  Child<Node> _hintFinger{"hintFinger"};
  Child<Node> _pointer{"pointer"};
  Child<Button> _spin{"spin"};
  Child<Particles> _winEffect{"winEffect"};
  Children<Particles> _startEffects{"startEffects"};
  Setting<float> _buttonSpinPower{"buttonSpinPower", 0.5f};
  Setting<float> _dragLimit{"dragLimit", 0.8f};  // of a pull down, in thirds of the screen
  Setting<Curve> _spring{"spring"};              // how far the wheel follows a pull up
  std::vector<WheelSlot*> _slots;
  std::size_t _winner = 0;
  float _angle = 0;
  double _pressTime = 0;
  bool _isSpinning = false;
};

class TournamentWheel : public Service, public ITournamentWheel {
 public:
  Task<> Turn(std::vector<int> values, int prize, CancellationToken token) override;

 private:
  Inject<IUIController> _uiController;
};

}  // namespace client
