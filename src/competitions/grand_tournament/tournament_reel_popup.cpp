/*
 * Animates the player's place and points from the old values to the new ones. AnimateReel awaits
 * Roll, whose callback moves the points along with the reel. If the group differs, ChangeGroup
 * runs at the same time with its own delays.
 */
#include "tournament_reel_popup.h"

#include "util/text_helper.h"

namespace client {

std::string TournamentReelPopup::FormatPlace(std::int64_t place) const {
  return ToShortString(place, static_cast<std::size_t>(*_maxPlaceLength));
}

Task<> TournamentReelPopup::AnimateReel() {
  _pointsAnimator->Set("IsShow", true);
  _look->ApplyItems(_message.OldGroupId);
  if (_message.OldGroupId != _message.NewGroupId) {
    // Not awaited, so that the colours can change while the reel is rolling.
    Start(ChangeGroup());
  }
  co_await Roll(_message.OldPlace, _message.NewPlace, [this](float progress) {
    // With 100 old and 300 new points, a progress of 0.25 shows 150.
    double points = static_cast<double>(_message.OldPoints) +
                    static_cast<double>(_message.NewPoints - _message.OldPoints) * progress;
    _points->SetText(ToShortString(std::llround(points), static_cast<std::size_t>(*_maxPointsLength)));
  });
  _pointsAnimator->Set("IsShow", false);
  co_await DelayScaled(_staySeconds);
}

/// Halfway through the roll, changes the colours to those of the new group.
Task<> TournamentReelPopup::ChangeGroup() {
  co_await DelayScaled(_rollSeconds / 2);
  _changeGroupParticles->Clear();
  _changeGroupParticles->Play();
  co_await DelayScaled(_changeGroupSeconds);
  _look->ApplyItems(_message.NewGroupId);
}

}  // namespace client
