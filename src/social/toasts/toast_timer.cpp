#include "toast_timer.h"

#include "engine/scene/steps.h"

namespace client {

void ToastTimer::Run() {
  Box& bar = *GetNode().Find<Box>();
  bar.SetActive(_seconds > 0);
  if (_seconds > 0) {
    _countdown.Kill();
    auto show = [this, &bar](float seconds) {
      _past = seconds;
      bar.SetAmount(seconds / _seconds);
    };
    _countdown = Play(Count(_past, _seconds, _seconds - _past, show, Ease::Linear)).Then([this] { Over.Raise(); });
  }
}

void ToastTimer::BeginAnew() {
  _past = 0;
  if (_countdown.IsPlaying()) {
    Run();
  }
}

}  // namespace client
