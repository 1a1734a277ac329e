#include "game_card_sorter.h"

#include "engine/scene/stage.h"

namespace client {

void GameCardSorter::Sort(const Space& space, const std::vector<Body*>& bodies) {
  bool shouldRebuild =
      !std::ranges::equal(bodies, _projectedBodies, {}, {}, &ProjectedBody::body) || _cameraPose != space.CameraPose();
  if (shouldRebuild) {
    space.GetStage().LayOut();  // new cards have no size yet
    _cameraPose = space.CameraPose();
    _projectedBodies.resize(bodies.size());
    _covers = std::make_unique<bool[]>(bodies.size() * bodies.size());
  }
  bool hasAnyMoved = shouldRebuild;
  for (std::size_t i = 0; i < bodies.size(); ++i) {
    ProjectedBody& projectedBody = _projectedBodies[i];
    projectedBody.body = bodies[i];
    projectedBody.hasMoved = projectedBody.body->HasMovedSinceLastCall() || shouldRebuild;
    if (projectedBody.hasMoved) {
      Project(space, projectedBody);
      hasAnyMoved = true;
    }
  }
  if (!hasAnyMoved) {
    return;
  }
  for (std::size_t i = 0; i < _projectedBodies.size(); ++i) {
    for (std::size_t j = 0; j < i; ++j) {
      if (_projectedBodies[i].hasMoved || _projectedBodies[j].hasMoved) {
        UpdateCovers(i, j);
      }
    }
  }
  AssignDrawingOrder();
}

void GameCardSorter::Project(const Space& space, ProjectedBody& projectedBody) {
  Pose pose = space.CameraPose().Inverse() * projectedBody.body->PoseInSpace();
  Point halfSize = projectedBody.body->GetNode().Size() * 0.5f;
  Point min{1e9f, 1e9f};
  Point max{-1e9f, -1e9f};
  for (std::size_t i = 0; i < projectedBody.corners.size(); ++i) {
    Vector corner = pose({i % 2 == 0 ? -halfSize.x : halfSize.x, i < 2 ? -halfSize.y : halfSize.y, 0});
    projectedBody.corners[i] = corner;
    Point projectedCorner{corner.x / -corner.z, corner.y / -corner.z};
    min = {std::min(min.x, projectedCorner.x), std::min(min.y, projectedCorner.y)};
    max = {std::max(max.x, projectedCorner.x), std::max(max.y, projectedCorner.y)};
  }
  projectedBody.outline = {min.x, min.y, max.x - min.x, max.y - min.y};
  Vector normal = pose.rotation({0, 0, 1});
  projectedBody.normal = Dot(normal, pose.position) > 0 ? normal * -1 : normal;
}

/// True if `a` is entirely on the camera's side of the plane of `b`, or if no part of `b` is on the camera's side of
/// the plane of `a`.
bool GameCardSorter::IsInFront(const ProjectedBody& a, const ProjectedBody& b) {
  constexpr float Tolerance = 0.1f;  // for bodies in the same plane
  auto isInFrontOf = [](const ProjectedBody& plane) {
    return [&plane](const Vector& corner) { return Dot(plane.normal, corner - plane.corners[0]) > -Tolerance; };
  };
  return std::ranges::all_of(a.corners, isInFrontOf(b)) || std::ranges::none_of(b.corners, isInFrontOf(a));
}

void GameCardSorter::UpdateCovers(std::size_t i, std::size_t j) {
  const Rect& a = _projectedBodies[i].outline;
  const Rect& b = _projectedBodies[j].outline;
  bool isOverlapping = a.x < b.Right() && b.x < a.Right() && a.y < b.Bottom() && b.y < a.Bottom();
  bool isInFront = isOverlapping && IsInFront(_projectedBodies[i], _projectedBodies[j]);
  bool isBehind = isOverlapping && IsInFront(_projectedBodies[j], _projectedBodies[i]);
  Covers(i, j) = isInFront && !isBehind;
  Covers(j, i) = isBehind && !isInFront;
}

/// Numbers the bodies from back to front. Each next body covers none of the remaining ones. The previous order breaks
/// ties and cycles.
void GameCardSorter::AssignDrawingOrder() {
  std::size_t count = _projectedBodies.size();
  _coveredCounts.assign(count, 0);
  for (std::size_t i = 0; i < count * count; ++i) {
    _coveredCounts[i / count] += _covers[i] ? 1 : 0;
  }
  constexpr int Numbered = std::numeric_limits<int>::max();
  for (std::size_t number = 1; number <= count; ++number) {
    std::size_t next = 0;
    for (std::size_t i = 1; i < count; ++i) {
      if (std::pair(_coveredCounts[i], _projectedBodies[i].body->Order()) <
          std::pair(_coveredCounts[next], _projectedBodies[next].body->Order())) {
        next = i;
      }
    }
    _coveredCounts[next] = Numbered;
    _projectedBodies[next].body->SetOrder(static_cast<int>(number));
    for (std::size_t i = 0; i < count; ++i) {
      _coveredCounts[i] -= _coveredCounts[i] != Numbered && Covers(i, next) ? 1 : 0;
    }
  }
}

}  // namespace client
