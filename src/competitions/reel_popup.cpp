#include "reel_popup.h"

#include "engine/scene/motion.h"
#include "room/room_state_service.h"
#include "runtime/igame_room_actions.h"
#include "services/sounds/sound_type.h"
#include "services/sounds/sounds_and_vibrations.h"

namespace client {

/// The server may have sent the player away long before the table shows how the game has ended.
Task<> ReelPopup::Run() {
  while (_room->GameScreen() && !_roomStateService->IsShowingResults()) {
    co_await NextFrame();
  }
  PopupBase::OnActivate();
  co_await NextFrame();  // from which on one can see it move
  try {
    co_await AnimateReel();
  } catch (const std::exception&) {
    LogFailure(std::current_exception());
  }
  Close();
}

Task<> ReelPopup::Roll(std::int64_t oldPlace, std::int64_t newPlace, std::function<void(float share)> showPoints) {
  constexpr int VibrationMilliseconds = 100;
  auto way = static_cast<float>(newPlace - oldPlace);
  float start = static_cast<float>(oldPlace) + 0.5f;
  float end = start + way;
  float overshoot = way == 0 ? 0 : std::copysign(*_exceedingPlaces, way);
  _lastRolledPosition = oldPlace;
  SetReelPositionsState(start);
  showPoints(0);
  _sounds->Play(SoundType::ReelAppear);
  _sounds->Vibrate(VibrationMilliseconds, device::VibrationStyle::Light);
  co_await Component::Play(Count(
      0, 1, _durationSeconds,
      [=, this](float share) {
        showPoints(share);
        SetReelPositionsState(start + (way + overshoot) * share);
      },
      Ease::InOutQuad));
  co_await Component::Play(Count(
      end + overshoot, end, _rollbackSeconds, [this](float value) { SetReelPositionsState(value); }, Ease::InSine));
}

void ReelPopup::SetReelPositionsState(float value) {
  constexpr double SecondsBetweenTicks = 0.05;
  auto place = static_cast<std::int64_t>(value);
  double now = Loop::Current().GameTime.Now();
  if (place != _lastRolledPosition && now - _rollSoundLastPlayTime > SecondsBetweenTicks) {
    _rollSoundLastPlayTime = now;
    _lastRolledPosition = place;
    _sounds->Play(SoundType::ReelTick);
  }
  if (_positions.empty()) {
    return;
  }
  float shift = static_cast<float>(place) + 0.5f - value;
  _positionsContainer->Set(Property::Y, shift * _positions.front()->Height());
  std::int64_t first = place - std::ssize(_positions) / 2;
  for (LeagueReelPositionComponent* position : _positions) {
    position->SetPosition(first > 0 ? TextOf(first) : "");
    ++first;
  }
}

}  // namespace client
