#include "reel_popup.h"

#include "engine/scene/motion.h"
#include "room/room_state_service.h"
#include "runtime/igame_room_actions.h"
#include "services/sounds/sound_type.h"
#include "services/sounds/sounds_and_vibrations.h"

namespace client {

/// During a game, waits until the table shows the results. The server may have removed the player from the room by
/// then.
Task<> ReelPopup::Run() {
  while (_roomActions->GameScreen() && !_roomStateService->IsShowingResults()) {
    co_await NextFrame();
  }
  PopupBase::OnActivate();
  co_await NextFrame();  // the popup has to be visible before it moves
  try {
    co_await AnimateReel();
  } catch (const std::exception&) {
    LogException(std::current_exception());
  }
  Close();
}

Task<> ReelPopup::Roll(std::int64_t oldPlace, std::int64_t newPlace, std::function<void(float progress)> onProgress) {
  constexpr int VibrationMilliseconds = 100;
  auto distance = static_cast<float>(newPlace - oldPlace);
  float start = static_cast<float>(oldPlace) + 0.5f;
  float end = start + distance;
  float overshoot = distance == 0 ? 0 : std::copysign(*_overshootPlaces, distance);
  _lastRolledPosition = oldPlace;
  SetReelPositionsState(start);
  onProgress(0);
  _sounds->Play(SoundType::ReelAppear);
  _sounds->Vibrate(VibrationMilliseconds, device::VibrationStyle::Light);
  co_await Component::Play(AnimateValue(
      0, 1, _durationSeconds,
      [=, this](float progress) {
        onProgress(progress);
        SetReelPositionsState(start + (distance + overshoot) * progress);
      },
      Ease::InOutQuad));
  co_await Component::Play(AnimateValue(
      end + overshoot, end, _rollbackSeconds, [this](float value) { SetReelPositionsState(value); }, Ease::InSine));
}

void ReelPopup::SetReelPositionsState(float value) {
  constexpr double MinTickIntervalSeconds = 0.05;
  auto place = static_cast<std::int64_t>(value);
  double now = Loop::Current().GameTime.Now();
  if (place != _lastRolledPosition && now - _rollSoundLastPlayTime > MinTickIntervalSeconds) {
    _rollSoundLastPlayTime = now;
    _lastRolledPosition = place;
    _sounds->Play(SoundType::ReelTick);
  }
  if (_positions.empty()) {
    return;
  }
  float shift = static_cast<float>(place) + 0.5f - value;
  _positionsContainer->Set(Property::Y, shift * _positions.front()->Height());
  std::int64_t shownPlace = place - std::ssize(_positions) / 2;
  for (LeagueReelPositionComponent* position : _positions) {
    position->SetPosition(shownPlace > 0 ? FormatPlace(shownPlace) : "");
    ++shownPlace;
  }
}

}  // namespace client
