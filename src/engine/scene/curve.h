#pragma once

#include <vector>

#include "words.h"

namespace scene {

/// A smooth curve through points, each with a time and a value. It does not overshoot between them, and is constant
/// before the first and after the last one.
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

/// Evenly spaced colours between 0 and 1.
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
