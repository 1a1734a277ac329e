/*
 * Shows a column of numbers that appears to roll from one place to another. ShowAfterGame waits
 * for a running game, makes the popup visible, runs the subclass's AnimateReel and closes the
 * popup. Roll animates a position and hands each value to SetReelPositionsState, which shifts the
 * container by at most half a row and rewrites the row texts.
 */
#include "reel_popup.h"

#include "engine/scene/motion.h"
#include "room/room_state_service.h"
#include "runtime/igame_room_actions.h"
#include "services/sounds/sound_type.h"
#include "services/sounds/sounds_and_vibrations.h"

namespace client {

namespace {

/// On the reel, place 3 extends from position 3 to 4, so its centre is at 3.5.
constexpr float CentreOfPlace = 0.5f;

}  // namespace

/// True while the game screen is open, until it shows the results. Doesn't check the room, because the server may
/// remove the player from it earlier.
bool ReelPopup::IsGameInProgress() const {
  return _roomActions->GameScreen() && !_roomStateService->IsShowingResults();
}

Task<> ReelPopup::ShowAfterGame() {
  while (IsGameInProgress()) {
    co_await NextFrame();
  }
  MakeVisible();
  co_await NextFrame();  // an Animator animates nothing before its first frame
  try {
    // Errors are caught so that Close is still reached and a failed animation does not leave the
    // popup open.
    co_await AnimateReel();
  } catch (const std::exception&) {
    LogException(std::current_exception());
  }
  Close();
}

Task<> ReelPopup::Roll(std::int64_t oldPlace, std::int64_t newPlace, std::function<void(float progress)> onProgress) {
  constexpr int VibrationMilliseconds = 100;
  float start = static_cast<float>(oldPlace) + CentreOfPlace;
  float end = static_cast<float>(newPlace) + CentreOfPlace;
  // Equal places need their own case, because copysign would return 1 for a difference of zero.
  // From place 10 to 4 with an overshoot of 0.4, the reel goes from 10.5 to 4.1, and back to 4.5.
  float direction = newPlace == oldPlace ? 0 : std::copysign(1.0f, end - start);
  float turningPoint = end + direction * _overshootPlaces;
  // Keeps the first position from playing a tick.
  _lastRolledPosition = oldPlace;
  SetReelPositionsState(start);
  onProgress(0);
  _sounds->Play(SoundType::ReelAppear);
  _sounds->Vibrate(VibrationMilliseconds, device::VibrationStyle::Light);
  auto rollToTurningPoint = [=, this](float progress) {
    onProgress(progress);
    SetReelPositionsState(std::lerp(start, turningPoint, progress));
  };
  auto rollBack = [this](float reelPosition) { SetReelPositionsState(reelPosition); };
  co_await Play(AnimateValue(0, 1, _rollSeconds, rollToTurningPoint, Ease::InOutQuad));
  co_await Play(AnimateValue(turningPoint, end, _rollbackSeconds, rollBack, Ease::InSine));
}

void ReelPopup::SetReelPositionsState(float reelPosition) {
  auto middlePlace = static_cast<std::int64_t>(reelPosition);
  PlayTickForNewPlace(middlePlace);
  if (_rows.empty()) {
    return;
  }
  float centreOfMiddlePlace = static_cast<float>(middlePlace) + CentreOfPlace;
  float rowHeight = _rows.front()->Height();
  // Just below position 4, place 3 is in the middle and the offset is nearly -0.5 rows; at 4,
  // place 4 is in the middle and the offset is 0.5. The jump by one row cancels out the change of
  // texts.
  _positionsContainer->Set(Property::Y, (centreOfMiddlePlace - reelPosition) * rowHeight);
  // With 5 rows and place 1 in the middle, the rows start at -1, and the two above place 1 stay
  // blank.
  std::int64_t place = middlePlace - std::ssize(_rows) / 2;
  for (LeagueReelPositionComponent* row : _rows) {
    row->SetPosition(place > 0 ? FormatPlace(place) : "");
    ++place;
  }
}

void ReelPopup::PlayTickForNewPlace(std::int64_t place) {
  constexpr double MinTickIntervalSeconds = 0.05;
  double now = Loop::Current().GameTime.Now();
  // A place reached too soon after the last tick is not recorded, so a later frame can still play
  // its tick.
  if (place != _lastRolledPosition && now - _rollSoundLastPlayTime > MinTickIntervalSeconds) {
    _rollSoundLastPlayTime = now;
    _lastRolledPosition = place;
    _sounds->Play(SoundType::ReelTick);
  }
}

}  // namespace client
