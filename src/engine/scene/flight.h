#pragma once

#include "pose.h"
#include "steps.h"

namespace scene {

/// Returns the pose of a flying piece, such as a card, at `progress` (0 to 1) of its flight. All poses are relative to
/// the parent of the piece. `to` may change during the flight.
using TrajectoryFunction = std::function<Pose(const Pose& from, const Pose& to, float progress)>;

/// The default trajectory, with separate easings for position, rotation and scale.
struct Trajectory {
  /// A point through which the trajectory passes, relative to the straight line from start to end.
  struct Bend {
    float progress = 0.5f;  // along this line
    Vector offset{};        // from this line
  };

  Easing positionEasing = Ease::InOutSine;
  Easing rotationEasing = Ease::InOutCubic;
  Easing scaleEasing = Ease::InOutQuad;
  std::vector<Bend> bends{};                       // a single one makes an arc
  PathShape pathShape = PathShape::Smooth;         // through the bends
  Curve lift{};                                    // extra height as a function of the progress
  Curve growth{std::vector<draw::Point>{{0, 1}}};  // scale factor as a function of the progress

  Pose operator()(const Pose& from, const Pose& to, float progress) const;
};

/// A flight of a piece to its target in a fixed time. Without a flight, a piece glides there; see piece.h.
struct Flight {
  float seconds = 0.25f;
  TrajectoryFunction trajectory = Trajectory();
  float delay = 0;
  bool holdsPoseDuringDelay = true;  // true: keeps its place even if its parent moves; false: keeps gliding
  std::function<void()> onStart = nullptr;
  std::function<void()> onLanding = nullptr;
};

}  // namespace scene
