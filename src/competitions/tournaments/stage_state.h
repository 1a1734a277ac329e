#pragma once

#include "data/tournaments.h"
#include "engine/scene/animator.h"
#include "ui/states/states.h"

namespace client {

/// A dot that represents a stage of a series, or the line between two stages.
class StageState : public Component {
 public:
  void SetState(data::SeriesStageStatus status);

 private:
  Child<States> _look{"look"};
  OptionalChild<Animator> _animator{"animator"};
};

}  // namespace client
