#include "tournament_reward_wheel_popup.h"

#include "engine/scene/stage.h"

namespace client {

TournamentRewardWheelPopup::TournamentRewardWheelPopup() {
  _wheel->GetNode().ForEachInTree<WheelSlot>([this](WheelSlot& slot) { _slots.push_back(&slot); });
  _spinButton->Clicked.Add(this, [this] { Spin(_buttonSpinPower); });
  _dragArea->BeginDrag.Add(this, [this] { _pressTime = Loop::Current().RealTime.Now(); });
  _dragArea->Drag.Add(this, &TournamentRewardWheelPopup::DragWheel);
  _dragArea->EndDrag.Add(this, &TournamentRewardWheelPopup::ReleaseWheel);
}

void TournamentRewardWheelPopup::Initialize(const TournamentRewardWheelArgs& args) {
  constexpr int FirstWinningSlot = 5;  // to reach the slots before it, the wheel would have to turn faster
  if (std::ranges::find(args.Values, args.WinnerSlotValue) == args.Values.end()) {
    throw std::invalid_argument("Values should contain winnerSlotValue");
  }
  for (std::size_t i = 0; i < _slots.size(); ++i) {
    _slots[i]->SetValue(args.Values[i % args.Values.size()]);
  }
  int slotCount = static_cast<int>(_slots.size());
  _winningSlot = Random().Integer(FirstWinningSlot, /*end=*/slotCount);
  _slots[_winningSlot]->SetValue(args.WinnerSlotValue);
}

void TournamentRewardWheelPopup::OnActivate() {
  PopupBase::OnActivate();
  _image->SetPicture(_camera->MakeLivePicture());
}

/// Converts a vertical distance to thirds of the stage's height.
float TournamentRewardWheelPopup::ToStageThirds(float distance) const {
  float stageThird = GetStage().Root().Size().y / 3;
  return distance / stageThird;
}

void TournamentRewardWheelPopup::SetAngle(float degrees) {
  _angle = degrees;
  _wheel->SetPose({.rotation = Rotation::Around({1, 0, 0}, degrees)});
}

/// Turns the wheel while the player drags it. The further they drag it up, the more slowly it turns. Dragging it down
/// by `_dragLimit` starts the spin.
void TournamentRewardWheelPopup::DragWheel(const Pointer& pointer) {
  constexpr float DegreesPerStageThird = 170;
  if (_isSpinning) {
    return;
  }
  float draggedThirds = ToStageThirds(pointer.position.y - pointer.pressPosition.y);
  if (draggedThirds >= _dragLimit) {
    Spin(_buttonSpinPower);
    return;
  }
  bool isDraggedUp = draggedThirds < 0;
  float dragFactor = isDraggedUp ? (*_upwardDragCurve)(-draggedThirds) : 1;
  SetAngle(_angle - ToStageThirds(pointer.movement.y) * DegreesPerStageThird * dragFactor);
}

/// Starts the spin. Its power depends on how far the player has dragged the wheel up, or how fast they have dragged it
/// down.
void TournamentRewardWheelPopup::ReleaseWheel(const Pointer& pointer) {
  constexpr float FullPowerUpwardDrag = 0.6f;    // in thirds of the stage's height
  constexpr float FullPowerDownwardSpeed = 100;  // in stage units per second
  constexpr double MinDragSeconds = 0.01;        // avoids a division by zero
  if (_isSpinning) {
    return;
  }
  float dragDistance = pointer.position.y - pointer.pressPosition.y;
  LogInfo("End Drag {0} Total Delta: {1}", pointer.movement.y, dragDistance);
  bool isDraggedUp = dragDistance < 0;
  if (isDraggedUp) {
    float power = ToStageThirds(-dragDistance) / FullPowerUpwardDrag;
    Spin(power);
    return;
  }
  double seconds = std::max(Loop::Current().RealTime.Now() - _pressTime, MinDragSeconds);
  float speed = dragDistance / static_cast<float>(seconds);
  LogInfo("Speed: {0}", speed);
  float power = speed / FullPowerDownwardSpeed;
  Spin(power);
}

/// Spins the wheel until it stops at the prize. `power` is from 0 to 1. With more power, the wheel makes more turns and
/// shakes more.
void TournamentRewardWheelPopup::Spin(float power) {
  if (_isSpinning) {
    return;
  }
  _isSpinning = true;
  LogInfo("Play Animation with power {0}", power);
  power = std::isfinite(power) ? std::clamp(power, 0.0f, 1.0f) : 0;
  _spinButton->SetInteractable(false);
  _hintFinger->SetActive(false);
  float seconds = 2.5f + power;
  float finishTime = 0.9f * seconds;  // when the wheel has almost stopped
  float shakeDistance = 10 + 20 * power;
  float shakeSeconds = 0.3f + 1.7f * power;
  auto setAngle = [this](float angle) { SetAngle(angle); };
  Play(AnimateValue(_angle, GetTargetAngle(power), seconds, setAngle, {Ease::OutBack, 0.47f}))
      .With(Shake(*_image, shakeDistance, shakeSeconds));
  Play().Wait(finishTime).Then([this] { Finish(); });
  for (Particles* effect : _startEffects) {
    effect->Play();
  }
}

/// Returns the angle at which the wheel stops with the winning slot in front. The wheel spins towards smaller angles.
/// With more `power`, it makes more full turns.
float TournamentRewardWheelPopup::GetTargetAngle(float power) const {
  constexpr float FullTurn = 360;
  constexpr float MaxExtraTurns = 4;
  constexpr float MinDegrees = 1;  // if the slot is already in front, the wheel makes a full turn
  float slotAngle = FullTurn / static_cast<float>(_slots.size()) * static_cast<float>(_winningSlot);
  float turnsToSlot = std::ceil((slotAngle - _angle + MinDegrees) / FullTurn);
  float extraTurns = std::floor(MaxExtraTurns * power);
  return slotAngle - turnsToSlot * FullTurn - extraTurns * FullTurn;
}

void TournamentRewardWheelPopup::Finish() {
  constexpr float Seconds = 0.4f;
  constexpr int PulseCount = 3;
  _slots[_winningSlot]->ShowActiveSlotIndicator();
  _winEffect->Play();
  Motion pulse = Play();
  for (int i = 0; i < PulseCount; ++i) {
    pulse.Then(Scale(*_pointer, 1.3f, Seconds, Ease::OutQuad)).Then(Scale(*_pointer, 1, Seconds, Ease::InQuad));
  }
  pulse.Then([this] { Close(); });
}

Task<> TournamentWheel::Spin(std::vector<int> values, int prize, CancellationToken token) {
  TournamentRewardWheelArgs args{values, prize};
  if (auto* popup = _uiController->EnqueuePopup<TournamentRewardWheelPopup>(args, {.cancellation = token})) {
    co_await popup->Completion();
  }
}

}  // namespace client
