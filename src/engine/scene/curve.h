#pragma once

#include <vector>

#include "words.h"

namespace scene {

/// A smooth line through points, which are times and values. Between two of them it stays between their values; before
/// the first and after the last it keeps theirs.
///
///   lift="0 0  0.3 120  1 0"
class Curve {
 public:
  Curve(std::vector<draw::Point> points = {}) : _points(std::move(points)) {}

  float operator()(float time) const;

 private:
  float Slope(std::size_t index) const;

  std::vector<draw::Point> _points;  // by their time
};

/// Colours from 0 to 1, with the same way from each to the next.
class Gradient {
 public:
  Gradient(std::vector<draw::Colour> colours = {draw::White}) : _colours(std::move(colours)) {}

  draw::Colour operator()(float share) const;

 private:
  std::vector<draw::Colour> _colours;
};

void Parse(Words& words, Curve& value);
void Parse(Words& words, Gradient& value);

}  // namespace scene
