#pragma once

#include <vector>

#include "words.h"

namespace scene {

/// Interpolates between two values or points with a cubic Hermite curve. The tangents are the slopes at both ends, per
/// unit of `t`.
template <class T>
T InterpolateHermite(T from, T to, T startTangent, T endTangent, float t) {
  T line = to - from;
  T startBend = startTangent - line;
  T endBend = endTangent - line;
  return from + line * t + (startBend * (1 - t) - endBend * t) * (t * (1 - t));
}

/// A smooth curve through points, each given by a time and a value. It does not overshoot between the points, and is
/// constant before the first point and after the last point. In a template:
///
///   lift="0 0  0.3 120  1 0"
class Curve {
 public:
  Curve(std::vector<draw::Point> points = {}) : _points(std::move(points)) {}

  float operator()(float time) const;

 private:
  float Slope(std::size_t index) const;

  std::vector<draw::Point> _points;  // sorted by time
};

/// A gradient of evenly spaced colours, with the first at 0 and the last at 1.
class Gradient {
 public:
  Gradient(std::vector<draw::Colour> colours = {draw::White}) : _colours(std::move(colours)) {}

  draw::Colour operator()(float t) const;

 private:
  std::vector<draw::Colour> _colours;
};

void Parse(Words& words, Curve& value);
void Parse(Words& words, Gradient& value);

}  // namespace scene
