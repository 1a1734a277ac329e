#pragma once

#include <algorithm>
#include <stdexcept>
#include <vector>

#include "client.h"
#include "engine/scene/pose.h"

// Bézier curves in 3D. A curve starts at the first point (t = 0) and ends at the last (t = 1). The points between them
// are control points.

namespace client {

inline Vector LineLerp(Vector p1, Vector p2, float t) { return p1 + (p2 - p1) * std::clamp(t, 0.0f, 1.0f); }

/// Throws std::invalid_argument for fewer than two points.
inline Vector NOrderBezier(std::vector<Vector> points, float t) {
  if (points.size() < 2) {
    throw std::invalid_argument("Bezier Curve needs at least 3 points, or 2 for a linear interpolation");
  }
  while (points.size() > 1) {
    for (std::size_t i = 0; i + 1 < points.size(); ++i) {
      points[i] = LineLerp(points[i], points[i + 1], t);
    }
    points.pop_back();
  }
  return points.front();
}

inline Vector QuadraticBezier(Vector p1, Vector p2, Vector p3, float t) { return NOrderBezier({p1, p2, p3}, t); }

inline Vector CubicBezier(Vector p1, Vector p2, Vector p3, Vector p4, float t) {
  return NOrderBezier({p1, p2, p3, p4}, t);
}

}  // namespace client
