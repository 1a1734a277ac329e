/*
 * Animates a progress bar from the elapsed time to the limit and raises Elapsed at the end. The
 * elapsed time is saved at each step, so a stopped timer can resume.
 */
#include "toast_timer.h"

#include "engine/scene/steps.h"

namespace client {

void ToastTimer::Run() {
  Box& progressBar = *GetNode().Find<Box>();
  progressBar.SetActive(_durationSeconds > 0);
  if (_durationSeconds <= 0) {
    return;
  }
  auto showElapsed = [this, &progressBar](float seconds) {
    _elapsedSeconds = seconds;
    progressBar.SetFillAmount(seconds / _durationSeconds);
  };
  // With a limit of 5 seconds and 2 elapsed, the motion lasts 3 seconds and the bar starts at 0.4.
  float remainingSeconds = _durationSeconds - _elapsedSeconds;
  _countdown.Kill();
  _countdown = Play(AnimateValue(_elapsedSeconds, _durationSeconds, remainingSeconds, showElapsed, Ease::Linear));
  _countdown.Then([this] { Elapsed.Raise(); });
}

void ToastTimer::ResetElapsedTime() {
  _elapsedSeconds = 0;
  if (_countdown.IsPlaying()) {
    Run();
  }
}

}  // namespace client
