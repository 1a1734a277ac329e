/*
 * Evaluates curves and colour gradients, and parses both from words. A Curve finds the two points
 * around a time and joins them by Hermite interpolation, with tangents from Slope. Parse rejects
 * times that do not increase, because the search needs sorted points and the slopes divide by the
 * time between them.
 */
#include "curve.h"

namespace scene {

float Curve::operator()(float time) const {
  if (_points.empty()) {
    return 0;
  }
  // A time exactly on a point selects the segment that starts there, with t = 0.
  auto next = std::ranges::upper_bound(_points, time, {}, &draw::Point::x);
  if (next == _points.begin()) {
    return _points.front().y;
  }
  if (next == _points.end()) {
    return _points.back().y;
  }
  std::size_t index = next - _points.begin();
  draw::Point from = _points[index - 1];
  float length = next->x - from.x;
  float t = (time - from.x) / length;
  // Converts the slope from per second of `time` to per unit of `t`: 2 over a length of 0.5
  // becomes 1.
  float startTangent = Slope(index - 1) * length;
  float endTangent = Slope(index) * length;
  return InterpolateHermite(from.y, next->y, startTangent, endTangent, t);
}

/// Returns the slope at a point. It is 0 at peaks and valleys, so that the curve does not overshoot them.
float Curve::Slope(std::size_t index) const {
  auto segmentSlope = [this](std::size_t i) {
    draw::Point delta = _points[i + 1] - _points[i];
    return delta.y / delta.x;
  };
  if (index == 0) {
    return segmentSlope(0);
  }
  float previousSlope = segmentSlope(index - 1);
  if (index + 1 == _points.size()) {
    return previousSlope;
  }
  float nextSlope = segmentSlope(index);
  // Includes a flat segment on either side, so the slopes summed below share a sign and cannot
  // cancel out.
  bool isPeakOrValley = previousSlope * nextSlope <= 0;
  if (isPeakOrValley) {
    return 0;
  }
  // Unlike the average, it stays close to the flatter slope, so that the curve does not overshoot.
  float harmonicMean = 2 * previousSlope * nextSlope / (previousSlope + nextSlope);
  // Slopes of 1 and 3 give 6 / 4 = 1.5, where the average would be 2.
  return harmonicMean;
}

draw::Colour Gradient::operator()(float t) const {
  float fractionalIndex = std::clamp(t, 0.0f, 1.0f) * static_cast<float>(_colours.size() - 1);
  auto index = static_cast<std::size_t>(fractionalIndex);
  // At t = 1 there is no next colour to mix. With three colours, t = 0.75 gives 1.5, halfway
  // between the last two.
  if (index + 1 == _colours.size()) {
    return _colours.back();
  }
  return Mix(_colours[index], _colours[index + 1], fractionalIndex - static_cast<float>(index));
}

void Parse(Words& words, Curve& value) {
  std::vector<draw::Point> points;
  do {
    Parse(words, points.emplace_back().x);
    Parse(words, points.back().y);
    if (points.size() > 1 && points.back().x <= points[points.size() - 2].x) {
      throw std::invalid_argument("the times of a curve must increase");
    }
  } while (!words.IsAtEnd());
  value = Curve(std::move(points));
}

void Parse(Words& words, Gradient& value) {
  std::vector<draw::Colour> colours;
  do {
    Parse(words, colours.emplace_back());
  } while (!words.IsAtEnd());
  value = Gradient(std::move(colours));
}

}  // namespace scene
