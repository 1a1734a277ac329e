#include "tournament_reward_wheel_popup.h"

#include "engine/scene/stage.h"

namespace client {

TournamentRewardWheelPopup::TournamentRewardWheelPopup() {
  _wheel->GetNode().ForEachDescendant<WheelSlot>([this](WheelSlot& slot) { _slots.push_back(&slot); });
  _spinButton->Clicked.Add(this, [this] { PlayAnimation(_buttonSpinPower); });
  _dragArea->BeginDrag.Add(this, [this] { _pressTime = Loop::Current().RealTime.Now(); });
  _dragArea->Drag.Add(this, &TournamentRewardWheelPopup::DragWheel);
  _dragArea->EndDrag.Add(this, &TournamentRewardWheelPopup::ReleaseWheel);
}

/// Never places the prize in the first slots, so that the wheel always has to turn.
void TournamentRewardWheelPopup::Initialize(const TournamentRewardWheelArgs& args) {
  constexpr int FirstWinningSlot = 5;
  if (std::ranges::find(args.Values, args.WinnerSlotValue) == args.Values.end()) {
    throw std::invalid_argument("Values should contain winnerSlotValue");
  }
  for (std::size_t i = 0; i < _slots.size(); ++i) {
    _slots[i]->SetValue(args.Values[i % args.Values.size()]);
  }
  _winningSlot = Random().Integer(FirstWinningSlot, static_cast<int>(_slots.size()));
  _slots[_winningSlot]->SetValue(args.WinnerSlotValue);
}

void TournamentRewardWheelPopup::OnActivate() {
  PopupBase::OnActivate();
  _image->SetPicture(_camera->GetPicture());  // updated every frame
}

float TournamentRewardWheelPopup::DragUnit() const { return GetStage().Root().Size().y / 3; }

void TournamentRewardWheelPopup::SetAngle(float degrees) {
  _angle = degrees;
  _wheel->SetPose({.rotation = Rotation::Around({1, 0, 0}, degrees)});
}

/// Turns the wheel with the finger. Dragging up meets growing resistance. Dragging down to `_dragLimit` starts the
/// spin.
void TournamentRewardWheelPopup::DragWheel(const Pointer& pointer) {
  constexpr float DegreesPerUnit = 170;
  if (_isSpinning) {
    return;
  }
  float pull = (pointer.position.y - pointer.pressPosition.y) / DragUnit();
  if (pull >= _dragLimit) {
    PlayAnimation(_buttonSpinPower);
  } else {
    float dragFactor = pull < 0 ? (*_spring)(-pull) : 1;
    SetAngle(_angle - pointer.movement.y / DragUnit() * DegreesPerUnit * dragFactor);
  }
}

void TournamentRewardWheelPopup::ReleaseWheel(const Pointer& pointer) {
  constexpr float FullPull = 0.6f;         // upwards, in thirds of the stage's height
  constexpr float FullSpeed = 100;         // downwards, in stage units per second
  constexpr double MinDragSeconds = 0.01;  // avoids a division by zero
  if (_isSpinning) {
    return;
  }
  float dragDistance = pointer.position.y - pointer.pressPosition.y;
  LogInfo("End Drag {0} Total Delta: {1}", pointer.movement.y, dragDistance);
  if (dragDistance < 0) {
    PlayAnimation(-dragDistance / DragUnit() / FullPull);
    return;
  }
  double seconds = std::max(Loop::Current().RealTime.Now() - _pressTime, MinDragSeconds);
  float speed = dragDistance / static_cast<float>(seconds);
  LogInfo("Speed: {0}", speed);
  PlayAnimation(speed / FullSpeed);
}

void TournamentRewardWheelPopup::PlayAnimation(float power) {
  constexpr float FullTurn = 360;
  constexpr float MaxExtraTurns = 4;
  if (std::exchange(_isSpinning, true)) {
    return;
  }
  LogInfo("Play Animation with power {0}", power);
  power = std::isfinite(power) ? std::clamp(power, 0.0f, 1.0f) : 0;
  _spinButton->SetInteractable(false);
  _hintFinger->SetActive(false);
  float targetAngle = FullTurn / static_cast<float>(_slots.size()) * static_cast<float>(_winningSlot);
  // Stop the next time that the winning slot comes to the front.
  targetAngle -= std::ceil((targetAngle - _angle + 1) / FullTurn) * FullTurn;
  targetAngle -= std::floor(MaxExtraTurns * power) * FullTurn;
  float seconds = 2.5f + power;
  Component::Play(
      AnimateValue(_angle, targetAngle, seconds, [this](float angle) { SetAngle(angle); }, {Ease::OutBack, 0.47f}))
      .With(Shake(*_image, 10 + 20 * power, 0.3f + 1.7f * power))
      .At(0.9f * seconds, Step{.seconds = 0.01f, .apply = [this](float progress) {
                                 if (progress >= 1) {
                                   Finish();
                                 }
                               }});
  for (Particles* effect : _startEffects) {
    effect->Play();
  }
}

Task<> TournamentWheel::Spin(std::vector<int> values, int prize, CancellationToken token) {
  TournamentRewardWheelArgs args{values, prize};
  if (auto* popup = _uiController->EnqueuePopup<TournamentRewardWheelPopup>(args, {.cancellation = token})) {
    co_await popup->Completion();
  }
}

void TournamentRewardWheelPopup::Finish() {
  constexpr float Seconds = 0.4f;
  _slots[_winningSlot]->ShowActiveSlotIndicator();
  _winEffect->Play();
  Motion pulse = Component::Play();
  for (int i = 0; i < 3; ++i) {
    pulse.Then(Scale(*_pointer, 1.3f, Seconds, Ease::OutQuad)).Then(Scale(*_pointer, 1, Seconds, Ease::InQuad));
  }
  pulse.Then([this] { Close(); });
}

}  // namespace client
