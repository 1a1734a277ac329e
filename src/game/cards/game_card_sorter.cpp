#include "game_card_sorter.h"

#include "engine/scene/stage.h"

namespace client {

namespace {

/// Projects the corners, and returns the bounding box of the projections.
Rect GetProjectedBounds(const std::array<Vector, 4>& corners) {
  constexpr float Infinity = std::numeric_limits<float>::infinity();
  Point min{Infinity, Infinity};
  Point max{-Infinity, -Infinity};
  for (const Vector& corner : corners) {
    Point projectedCorner{corner.x / -corner.z, corner.y / -corner.z};
    min = {std::min(min.x, projectedCorner.x), std::min(min.y, projectedCorner.y)};
    max = {std::max(max.x, projectedCorner.x), std::max(max.y, projectedCorner.y)};
  }
  return {min.x, min.y, max.x - min.x, max.y - min.y};
}

}  // namespace

void GameCardSorter::Sort(const Space& space, const std::vector<Body*>& bodies) {
  bool hasSameBodies = std::ranges::equal(bodies, _projectedBodies, {}, {}, &ProjectedBody::body);
  bool shouldRebuild = !hasSameBodies || _cameraPose != space.CameraPose();
  if (shouldRebuild) {
    Reset(space, bodies);
  }
  bool hasAnyMoved = ProjectMovedBodies(space, shouldRebuild);
  if (!hasAnyMoved) {
    return;
  }
  for (std::size_t i = 0; i < _projectedBodies.size(); ++i) {
    for (std::size_t j = 0; j < i; ++j) {
      if (_projectedBodies[i].hasMoved || _projectedBodies[j].hasMoved) {
        UpdateWhichIsOnTop(i, j);
      }
    }
  }
  AssignDrawingOrder();
}

void GameCardSorter::Reset(const Space& space, const std::vector<Body*>& bodies) {
  space.GetStage().LayOut();  // new cards have no size yet
  _cameraPose = space.CameraPose();
  _projectedBodies.resize(bodies.size());
  for (std::size_t i = 0; i < bodies.size(); ++i) {
    _projectedBodies[i].body = bodies[i];
  }
  _covers = std::make_unique<bool[]>(bodies.size() * bodies.size());
}

/// Updates the bodies that have moved, or all of them if `projectAll` is true. Returns false if there was nothing to
/// update.
bool GameCardSorter::ProjectMovedBodies(const Space& space, bool projectAll) {
  bool hasAnyMoved = false;
  for (ProjectedBody& projectedBody : _projectedBodies) {
    projectedBody.hasMoved = projectedBody.body->HasMovedSinceLastCall() || projectAll;
    if (projectedBody.hasMoved) {
      Project(space, projectedBody);
      hasAnyMoved = true;
    }
  }
  return hasAnyMoved;
}

void GameCardSorter::Project(const Space& space, ProjectedBody& projectedBody) {
  Pose poseInCamera = space.CameraPose().Inverse() * projectedBody.body->WorldPose();
  Point halfSize = projectedBody.body->GetNode().Size() * 0.5f;
  projectedBody.corners = {poseInCamera({-halfSize.x, -halfSize.y, 0}), poseInCamera({halfSize.x, -halfSize.y, 0}),
                           poseInCamera({-halfSize.x, halfSize.y, 0}), poseInCamera({halfSize.x, halfSize.y, 0})};
  projectedBody.bounds = GetProjectedBounds(projectedBody.corners);
  Vector normal = poseInCamera.rotation({0, 0, 1});
  bool isPointingAway = Dot(normal, poseInCamera.position) > 0;
  projectedBody.normal = isPointingAway ? normal * -1 : normal;
}

/// True if `a` is in front of `b`: either all of `a` is in front of the plane of `b`, or all of `b` is behind the plane
/// of `a`.
bool GameCardSorter::IsInFront(const ProjectedBody& a, const ProjectedBody& b) {
  auto isOnCameraSideOf = [](const ProjectedBody& plane, const Vector& corner) {
    constexpr float Tolerance = 0.1f;  // for bodies in the same plane
    return Dot(plane.normal, corner - plane.corners[0]) > -Tolerance;
  };
  return std::ranges::all_of(a.corners, [&](const Vector& corner) { return isOnCameraSideOf(b, corner); }) ||
         std::ranges::none_of(b.corners, [&](const Vector& corner) { return isOnCameraSideOf(a, corner); });
}

void GameCardSorter::UpdateWhichIsOnTop(std::size_t i, std::size_t j) {
  const ProjectedBody& a = _projectedBodies[i];
  const ProjectedBody& b = _projectedBodies[j];
  bool isOverlapping = Overlap(a.bounds, b.bounds);
  bool isInFront = isOverlapping && IsInFront(a, b);
  bool isBehind = isOverlapping && IsInFront(b, a);
  // Both are true if the bodies lie in the same plane. Their order then stays the same.
  Covers(i, j) = isInFront && !isBehind;
  Covers(j, i) = isBehind && !isInFront;
}

/// Draws each body after those that it covers. If bodies cover each other in a circle, starts with the one that covers
/// the fewest. If there are several candidates, their previous order decides.
void GameCardSorter::AssignDrawingOrder() {
  _unorderedBodies.clear();
  for (std::size_t i = 0; i < _projectedBodies.size(); ++i) {
    int coveredCount = 0;
    for (std::size_t j = 0; j < _projectedBodies.size(); ++j) {
      coveredCount += Covers(i, j) ? 1 : 0;
    }
    _unorderedBodies.push_back({i, coveredCount});
  }
  auto getRank = [this](const UnorderedBody& candidate) {
    return std::pair(candidate.coveredCount, _projectedBodies[candidate.index].body->Order());
  };
  for (int order = 1; !_unorderedBodies.empty(); ++order) {
    auto lowest = std::ranges::min_element(_unorderedBodies, {}, getRank);
    std::size_t lowestIndex = lowest->index;
    _projectedBodies[lowestIndex].body->SetOrder(order);
    _unorderedBodies.erase(lowest);
    for (UnorderedBody& other : _unorderedBodies) {
      other.coveredCount -= Covers(other.index, lowestIndex) ? 1 : 0;
    }
  }
}

}  // namespace client
