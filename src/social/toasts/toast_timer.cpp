#include "toast_timer.h"

#include "engine/scene/steps.h"

namespace client {

void ToastTimer::Run() {
  Box& bar = *GetNode().Find<Box>();
  bar.SetActive(_durationSeconds > 0);
  if (_durationSeconds > 0) {
    _countdown.Kill();
    auto show = [this, &bar](float seconds) {
      _elapsedSeconds = seconds;
      bar.SetFillAmount(seconds / _durationSeconds);
    };
    _countdown =
        Play(AnimateValue(_elapsedSeconds, _durationSeconds, _durationSeconds - _elapsedSeconds, show, Ease::Linear))
            .Then([this] { Elapsed.Raise(); });
  }
}

void ToastTimer::ResetElapsedTime() {
  _elapsedSeconds = 0;
  if (_countdown.IsPlaying()) {
    Run();
  }
}

}  // namespace client
