#include "tournament_reward_wheel_popup.h"

#include "engine/scene/stage.h"

namespace client {

TournamentRewardWheelPopup::TournamentRewardWheelPopup() {
  _wheel->GetNode().ForEachBelow<WheelSlot>([this](WheelSlot& slot) { _slots.push_back(&slot); });
  _spin->Clicked.Add(this, [this] { PlayAnimation(_buttonSpinPower); });
  _dragArea->BeginDrag.Add(this, [this] { _pressTime = Loop::Current().RealTime.Now(); });
  _dragArea->Drag.Add(this, &TournamentRewardWheelPopup::Pull);
  _dragArea->EndDrag.Add(this, &TournamentRewardWheelPopup::LetGo);
}

/// The first slots never win, so that the wheel has to turn.
void TournamentRewardWheelPopup::Initialize(const TournamentRewardWheelArgs& args) {
  constexpr int NeverWin = 5;
  if (std::ranges::find(args.Values, args.WinnerSlotValue) == args.Values.end()) {
    throw std::invalid_argument("Values should contain winnerSlotValue");
  }
  for (std::size_t i = 0; i < _slots.size(); ++i) {
    _slots[i]->SetValue(args.Values[i % args.Values.size()]);
  }
  _winner = Random().Integer(NeverWin, static_cast<int>(_slots.size()));
  _slots[_winner]->SetValue(args.WinnerSlotValue);
}

void TournamentRewardWheelPopup::OnActivate() {
  PopupBase::OnActivate();
  _image->SetPicture(_camera->GetPicture());  // which shows the wheel as it is in each frame
}

float TournamentRewardWheelPopup::DragUnit() const { return GetStage().Root().Size().y / 3; }

void TournamentRewardWheelPopup::SetAngle(float degrees) {
  _angle = degrees;
  _wheel->SetPose({.rotation = Rotation::Around({1, 0, 0}, degrees)});
}

/// The wheel follows the finger. Against its way it does so ever less, and far enough along it turns by itself.
void TournamentRewardWheelPopup::Pull(const Pointer& pointer) {
  constexpr float DegreesInUnit = 170;
  if (_isSpinning) {
    return;
  }
  float pull = (pointer.position.y - pointer.pressedAt.y) / DragUnit();
  if (pull >= _dragLimit) {
    PlayAnimation(_buttonSpinPower);
  } else {
    float share = pull < 0 ? (*_spring)(-pull) : 1;
    SetAngle(_angle - pointer.movement.y / DragUnit() * DegreesInUnit * share);
  }
}

void TournamentRewardWheelPopup::LetGo(const Pointer& pointer) {
  constexpr float FullPull = 0.6f;       // up, in thirds of the screen
  constexpr float FullSpeed = 100;       // down, in units of the screen by the second
  constexpr double ShortestTime = 0.01;  // a finger can be let go at once
  if (_isSpinning) {
    return;
  }
  float way = pointer.position.y - pointer.pressedAt.y;
  LogInfo("End Drag {0} Total Delta: {1}", pointer.movement.y, way);
  if (way < 0) {
    PlayAnimation(-way / DragUnit() / FullPull);
    return;
  }
  double seconds = std::max(Loop::Current().RealTime.Now() - _pressTime, ShortestTime);
  float speed = way / static_cast<float>(seconds);
  LogInfo("Speed: {0}", speed);
  PlayAnimation(speed / FullSpeed);
}

void TournamentRewardWheelPopup::PlayAnimation(float power) {
  constexpr float FullTurn = 360;
  constexpr float MostExtraTurns = 4;
  if (std::exchange(_isSpinning, true)) {
    return;
  }
  LogInfo("Play Animation with power {0}", power);
  power = std::isfinite(power) ? std::clamp(power, 0.0f, 1.0f) : 0;
  _spin->SetInteractable(false);
  _hintFinger->SetActive(false);
  float goal = FullTurn / static_cast<float>(_slots.size()) * static_cast<float>(_winner);
  goal -= std::ceil((goal - _angle + 1) / FullTurn) * FullTurn;  // the next time that it comes by
  goal -= std::floor(MostExtraTurns * power) * FullTurn;
  float seconds = 2.5f + power;
  Component::Play(Count(_angle, goal, seconds, [this](float angle) { SetAngle(angle); }, {Ease::OutBack, 0.47f}))
      .With(Shake(*_image, 10 + 20 * power, 0.3f + 1.7f * power))
      .At(0.9f * seconds, Step{.seconds = 0.01f, .apply = [this](float share) {
                                 if (share >= 1) {
                                   Finish();
                                 }
                               }});
  for (Particles* effect : _startEffects) {
    effect->Play();
  }
}

Task<> TournamentWheel::Turn(std::vector<int> values, int prize, CancellationToken token) {
  TournamentRewardWheelArgs args{values, prize};
  if (auto* popup = _uiController->EnqueuePopup<TournamentRewardWheelPopup>(args, {.cancellation = token})) {
    co_await popup->Completion();
  }
}

void TournamentRewardWheelPopup::Finish() {
  constexpr float Seconds = 0.4f;
  _slots[_winner]->ShowActiveSlotIndicator();
  _winEffect->Play();
  Motion pulse = Component::Play();
  for (int i = 0; i < 3; ++i) {
    pulse.Then(Scale(*_pointer, 1.3f, Seconds, Ease::OutQuad)).Then(Scale(*_pointer, 1, Seconds, Ease::InQuad));
  }
  pulse.Then([this] { Close(); });
}

}  // namespace client
