#pragma once

#include <array>
#include <vector>

#include "client.h"
#include "engine/scene/space.h"

namespace client {

/// Sets the drawing order of the cards, so that they overlap correctly even while they fly.
class GameCardSorter {
 public:
  /// Must be called every frame, after the bodies have moved. Does nothing if no body has moved since the last call.
  void Sort(const Space& space, const std::vector<Body*>& bodies);

 private:
  /// A body as seen by the camera.
  struct ProjectedBody {
    Body* body = nullptr;
    std::array<Vector, 4> corners;
    Vector normal;  // towards the camera
    Rect bounds;
    bool hasMoved = false;
  };

  /// A body that still needs its place in the drawing order.
  struct UnorderedBody {
    std::size_t index;
    int coveredCount;  // of the other unordered bodies
  };

  void Reset(const Space& space, const std::vector<Body*>& bodies);
  bool ProjectMovedBodies(const Space& space, bool projectAll);
  static void Project(const Space& space, ProjectedBody& projectedBody);
  static bool IsInFront(const ProjectedBody& a, const ProjectedBody& b);
  void UpdateWhichIsOnTop(std::size_t i, std::size_t j);
  void AssignDrawingOrder();

  bool& Covers(std::size_t i, std::size_t j) { return _covers[i * _projectedBodies.size() + j]; }

  std::vector<ProjectedBody> _projectedBodies;
  std::unique_ptr<bool[]> _covers;  // for each pair, whether the first body covers the second
  std::vector<UnorderedBody> _unorderedBodies;
  Pose _cameraPose;
};

}  // namespace client
