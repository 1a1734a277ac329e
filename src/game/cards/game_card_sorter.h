#pragma once

#include <array>
#include <vector>

#include "client.h"
#include "engine/scene/space.h"

namespace client {

/// Sets the drawing order of the cards, so that they overlap correctly even while they fly.
class GameCardSorter {
 public:
  /// Must be called every frame, after all bodies have moved. Does nothing if no body has moved.
  void Sort(const Space& space, const std::vector<Body*>& bodies);

 private:
  /// A body as the camera sees it.
  struct ProjectedBody {
    Body* body = nullptr;
    std::array<Vector, 4> corners;
    Vector normal;  // towards the camera
    Rect outline;
    bool hasMoved = false;
  };

  static void Project(const Space& space, ProjectedBody& projectedBody);
  static bool IsInFront(const ProjectedBody& a, const ProjectedBody& b);
  void UpdateCovers(std::size_t i, std::size_t j);
  void AssignDrawingOrder();

  bool& Covers(std::size_t i, std::size_t j) { return _covers[i * _projectedBodies.size() + j]; }

  std::vector<ProjectedBody> _projectedBodies;
  std::unique_ptr<bool[]> _covers;  // for each pair, whether the first body covers the second
  std::vector<int> _coveredCounts;  // for each body, the number of bodies it covers that are not numbered yet
  Pose _cameraPose;
};

}  // namespace client
