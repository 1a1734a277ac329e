#include "game_card_sorter.h"

#include "engine/scene/stage.h"

namespace client {

void GameCardSorter::Sort(const Space& space, const std::vector<Body*>& bodies) {
  bool isAnew = !std::ranges::equal(bodies, _seen, {}, {}, &Seen::body) || _eye != space.Eye();
  if (isAnew) {
    space.GetStage().LayOut();  // new ones have no size yet
    _eye = space.Eye();
    _seen.resize(bodies.size());
    _covers = std::make_unique<bool[]>(bodies.size() * bodies.size());
  }
  bool hasAnyMoved = isAnew;
  for (std::size_t i = 0; i < bodies.size(); ++i) {
    Seen& seen = _seen[i];
    seen.body = bodies[i];
    seen.hasMoved = seen.body->HasMoved() || isAnew;
    if (seen.hasMoved) {
      Look(space, seen);
      hasAnyMoved = true;
    }
  }
  if (!hasAnyMoved) {
    return;
  }
  for (std::size_t i = 0; i < _seen.size(); ++i) {
    for (std::size_t j = 0; j < i; ++j) {
      if (_seen[i].hasMoved || _seen[j].hasMoved) {
        Compare(i, j);
      }
    }
  }
  Number();
}

void GameCardSorter::Look(const Space& space, Seen& seen) {
  Pose pose = space.Eye().Inverse() * seen.body->ToSpace();
  Point half = seen.body->GetNode().Size() * 0.5f;
  Point least{1e9f, 1e9f};
  Point most{-1e9f, -1e9f};
  for (std::size_t i = 0; i < seen.corners.size(); ++i) {
    Vector corner = pose({i % 2 == 0 ? -half.x : half.x, i < 2 ? -half.y : half.y, 0});
    seen.corners[i] = corner;
    Point flat{corner.x / -corner.z, corner.y / -corner.z};
    least = {std::min(least.x, flat.x), std::min(least.y, flat.y)};
    most = {std::max(most.x, flat.x), std::max(most.y, flat.y)};
  }
  seen.outline = {least.x, least.y, most.x - least.x, most.y - least.y};
  Vector normal = pose.rotation({0, 0, 1});
  seen.normal = Dot(normal, pose.position) > 0 ? normal * -1 : normal;
}

/// Whether all of a body lies on the eye's side of the other one's plane, or none of that on its own.
bool GameCardSorter::IsOver(const Seen& a, const Seen& b) {
  constexpr float Tolerance = 0.1f;  // for those in one plane
  auto isInFront = [](const Seen& plane) {
    return [&plane](const Vector& corner) { return Dot(plane.normal, corner - plane.corners[0]) > -Tolerance; };
  };
  return std::ranges::all_of(a.corners, isInFront(b)) || std::ranges::none_of(b.corners, isInFront(a));
}

void GameCardSorter::Compare(std::size_t i, std::size_t j) {
  const Rect& a = _seen[i].outline;
  const Rect& b = _seen[j].outline;
  bool doMeet = a.x < b.Right() && b.x < a.Right() && a.y < b.Bottom() && b.y < a.Bottom();
  bool isOver = doMeet && IsOver(_seen[i], _seen[j]);
  bool isUnder = doMeet && IsOver(_seen[j], _seen[i]);
  Covers(i, j) = isOver && !isUnder;
  Covers(j, i) = isUnder && !isOver;
}

/// Next is always one that covers none of the rest. Of several, and where bodies cover each other in a ring, it is the
/// one that has been the lowest before.
void GameCardSorter::Number() {
  std::size_t count = _seen.size();
  _below.assign(count, 0);
  for (std::size_t i = 0; i < count * count; ++i) {
    _below[i / count] += _covers[i] ? 1 : 0;
  }
  constexpr int Numbered = std::numeric_limits<int>::max();
  for (std::size_t number = 1; number <= count; ++number) {
    std::size_t next = 0;
    for (std::size_t i = 1; i < count; ++i) {
      if (std::pair(_below[i], _seen[i].body->Order()) < std::pair(_below[next], _seen[next].body->Order())) {
        next = i;
      }
    }
    _below[next] = Numbered;
    _seen[next].body->SetOrder(static_cast<int>(number));
    for (std::size_t i = 0; i < count; ++i) {
      _below[i] -= _below[i] != Numbered && Covers(i, next) ? 1 : 0;
    }
  }
}

}  // namespace client
