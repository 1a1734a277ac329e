#pragma once

#include "component.h"
#include "ease.h"

namespace scene {

/// One step of a motion. `apply` receives the eased progress, from 0 to 1. Steps that animate a node do nothing once
/// the node is destroyed.
struct Step {
  float seconds = 0;
  std::function<void(float)> apply = nullptr;  // null for a pause
  Easing easing = {};
};

// These steps animate a node, starting from its state at the beginning of the step.
Step AnimateProperty(Node& node, Property property, float to, float seconds, const Easing& easing = {});
Step Move(Node& node, Point to, float seconds, const Easing& easing = {});
Step Scale(Node& node, float to, float seconds, const Easing& easing = {});
Step Rotate(Node& node, float to, float seconds, const Easing& easing = {});  // may be more than a full turn
Step Fade(Node& node, float to, float seconds, const Easing& easing = {});

/// Whether a path through several points is curved or has corners.
enum class PathShape { Smooth, Straight };

Step FollowPath(Node& node, std::vector<Point> points, float seconds, const Easing& easing = {},
                PathShape shape = PathShape::Smooth);

// Animate any other value.
Step AnimateValue(float from, float to, float seconds, std::function<void(float)> set, const Easing& easing = {});
Step AnimateInteger(std::int64_t from, std::int64_t to, float seconds, std::function<void(std::int64_t)> set,
                    const Easing& easing = {});

// These steps return the node to its original state. Each applies only its own changes, so several steps can run at the
// same time.

/// How an object swings until it comes to rest.
struct Swing {
  int halfSwingCount = 3;
  float reboundScale = 1;  // the relative size of the half swings to the opposite side
};

/// Scales the node up by `strength`, then springs back.
Step Punch(Node& node, float strength = 0.15f, float seconds = 0.4f, Swing swing = {});

/// Moves the node by `offset`, then springs back.
Step Push(Node& node, Point offset, float seconds = 0.4f, Swing swing = {});

/// Shakes the node in all directions, with decreasing strength.
Step Shake(Node& node, float distance, float seconds, int halfSwingCount = 10);

// For custom steps.

/// Returns the point at `progress` along a path from `pointAt(0)` to `pointAt(lastIndex)`, through all points between
/// them. Some easings take `progress` below 0 or above 1, which extends the path.
template <class PointAt>
auto PointAlong(std::size_t lastIndex, const PointAt& pointAt, float progress, PathShape shape) {
  float fractionalIndex = progress * static_cast<float>(lastIndex);
  std::size_t i = std::min(static_cast<std::size_t>(std::max(fractionalIndex, 0.0f)), lastIndex - 1);
  float t = fractionalIndex - static_cast<float>(i);
  auto from = pointAt(i);
  auto to = pointAt(i + 1);
  if (shape == PathShape::Straight) {
    return from + (to - from) * t;
  }
  // At each point, the curve runs parallel to the line between the previous and the next point.
  auto startTangent = i > 0 ? (to - pointAt(i - 1)) * 0.5f : to - from;
  auto endTangent = i + 1 < lastIndex ? (pointAt(i + 2) - from) * 0.5f : to - from;
  return InterpolateHermite(from, to, startTangent, endTangent, t);
}

}  // namespace scene
