#pragma once

#include "data/presets.h"
#include "engine/scene/animator.h"
#include "players/badge/trophy_container.h"

namespace client {

/// A stage of a series, or the way to one.
class StageState : public Component {
 public:
  void SetState(data::SeriesStageStatus status);

 private:
  Child<States> _look{"look"};
  OptionalChild<Animator> _animator{"animator"};
};

}  // namespace client
