#pragma once

#include "competitions/reel_popup.h"
#include "data/grand_tournament.h"
#include "engine/scene/particles.h"
#include "ui/states/states.h"

namespace client {

/// The popup that appears after a tournament series. Shows the points that the player has won for the grand tournament,
/// and how their place has changed.
class TournamentReelPopup : public ReelPopup {
 public:
  void Initialize(const data::GrandTournamentPointsUpdatedMessage& message) { _message = message; }

 private:
  Task<> AnimateReel() override;
  std::string FormatPlace(std::int64_t place) const override;
  Task<> ChangeGroup();

  Child<States> _look{"look"};
  Child<Text> _points{"points"};
  Child<Animator> _pointsAnimator{"pointsAnimator"};
  Child<Particles> _changeGroupParticles{"changeGroupParticles"};
  Setting<float> _changeGroupSeconds{"changeGroupSeconds"};
  Setting<int> _maxPointsLength{"maxPointsLength", 6};
  Setting<int> _maxPlaceLength{"maxPlaceLength", 6};
  data::GrandTournamentPointsUpdatedMessage _message;
};

}  // namespace client
