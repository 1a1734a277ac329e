/*
 * Plays a Lottie animation, or the part of it that a marker names, by advancing a frame position
 * on each update and requesting that frame. SetAnimation reads the marker before loading, since
 * the load is given its start frame. Without a matching marker, _currentState stays empty and the
 * whole animation plays from frame 0.
 */
#include "lottie_player_quarn.h"

#include "engine/json/json.h"
#include "engine/scene/stage.h"

namespace client {

Task<bool> LottiePlayerQuarn::SetAnimation(std::string json) {
  if (json.empty()) {
    co_return false;
  }
  Stop();
  // Must come before the JSON is moved into Load.
  SelectState(json);
  try {
    co_return co_await Load(std::move(json), _currentState.Start);
  } catch (const std::invalid_argument& exception) {
    LogError("[LottiePlayerQuarn] Can't create the animation, check its JSON: {0}", exception.what());
  }
  co_return false;
}

void LottiePlayerQuarn::SelectState(const std::string& json) {
  _currentState = {};
  if (_stateName->empty()) {
    return;
  }
  static constexpr json::Options MarkerOptions{.maxDepth = 200};  // animations contain deeply nested layers
  json::Result<LottieMarkers> markers = json::FromText<LottieMarkers>(json, MarkerOptions);
  if (!markers) {
    LogWarning("[LottiePlayerQuarn] Can't read the markers: {0}", markers.error);
    return;
  }
  auto found = std::ranges::find(markers->Markers, *_stateName, &LottieMarkers::State::Name);
  if (found != markers->Markers.end()) {
    _currentState = *found;
  }
}

void LottiePlayerQuarn::PlayAnimation() {
  PlayFirstFrame();
  _frame = _currentState.Start;
  _isPlaying = GetNode().IsShown();
}

void LottiePlayerQuarn::PlayFirstFrame() { RequestFrame(_currentState.Start); }

void LottiePlayerQuarn::OnUpdate() {
  if (!_isPlaying || IsLoading()) {
    return;
  }
  if (FrameRate() == 0) {
    Stop();  // there is nothing to play
    return;
  }
  _frame += GetStage().FrameSeconds() * FrameRate();
  // A marker with start 30 and duration 60 is over at frame 90.
  bool isStateOver = !_currentState.Name.empty() && _frame >= _currentState.Start + _currentState.Duration;
  bool isOver = isStateOver || _frame >= FrameCount();
  if (isOver && !_loop) {
    // Stop first, so that a handler can call PlayAnimation without being undone here. It gets a
    // copy of the name, because SetAnimation would replace _currentState.
    Stop();
    OnAnimationFinished.Raise(std::string(_currentState.Name));
    return;
  }
  if (isOver) {
    _frame = isStateOver ? _currentState.Start : 0;
  }
  RequestFrame(_frame);
}

void LottiePlayerQuarn::OnEnable() {
  if (_autoPlay) {
    PlayAnimation();
  }
}

void LottiePlayerQuarn::OnDisable() {
  Stop();
  Clear();
}

}  // namespace client
