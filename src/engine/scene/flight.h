#pragma once

#include "pose.h"
#include "steps.h"

namespace scene {

/// Where a piece is while a `share` of its time passes. Both poses are in what is around it, and the second may move.
using Way = std::function<Pose(const Pose& from, const Pose& to, float share)>;

/// The usual way: each part of the pose has a pace of its own.
struct Course {
  /// A place beside the straight way, through which it goes.
  struct Bend {
    float share = 0.5f;  // of the straight way
    Vector aside{};
  };

  Pace move = Ease::InOutSine;
  Pace turn = Ease::InOutCubic;
  Pace scale = Ease::InOutQuad;
  std::vector<Bend> bends{};                      // one makes an arc
  Path path = Path::Smooth;                       // through them
  Curve lift{};                                   // from the table, over the time
  Curve swell{std::vector<draw::Point>{{0, 1}}};  // its size beside that, over the time

  Pose operator()(const Pose& from, const Pose& to, float share) const;
};

/// How a piece goes to its goal for once, instead of gliding there.
struct Flight {
  float seconds = 0.25f;
  Way way = Course();
  float delay = 0;
  bool staysUntilThen = true;  // where it is in space, or else it goes on gliding
  std::function<void()> onStart = nullptr;
  std::function<void()> onLanding = nullptr;
};

}  // namespace scene
