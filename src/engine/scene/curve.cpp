#include "curve.h"

namespace scene {

float Curve::operator()(float time) const {
  auto next = std::ranges::upper_bound(_points, time, {}, &draw::Point::x);
  if (_points.empty()) {
    return 0;
  }
  if (next == _points.begin() || next == _points.end()) {
    return next == _points.begin() ? next->y : _points.back().y;
  }
  std::size_t index = next - _points.begin();
  draw::Point from = _points[index - 1];
  float length = next->x - from.x;
  float t = (time - from.x) / length;
  float straight = std::lerp(from.y, next->y, t);
  float rise = next->y - from.y;
  float out = Slope(index - 1) * length - rise;
  float in = Slope(index) * length - rise;
  return straight + (out * (1 - t) - in * t) * t * (1 - t);
}

/// Level at peaks, so that nothing lies beyond them.
float Curve::Slope(std::size_t index) const {
  auto between = [this](std::size_t i) {
    draw::Point way = _points[i + 1] - _points[i];
    return way.y / way.x;
  };
  if (index == 0 || index + 1 == _points.size()) {
    return between(index == 0 ? 0 : index - 1);
  }
  float before = between(index - 1);
  float after = between(index);
  return before * after <= 0 ? 0 : 2 * before * after / (before + after);
}

draw::Colour Gradient::operator()(float share) const {
  float place = std::clamp(share, 0.0f, 1.0f) * static_cast<float>(_colours.size() - 1);
  auto index = static_cast<std::size_t>(place);
  return index + 1 < _colours.size() ? Mix(_colours[index], _colours[index + 1], place - static_cast<float>(index))
                                     : _colours.back();
}

void Parse(Words& words, Curve& value) {
  std::vector<draw::Point> points;
  do {
    Parse(words, points.emplace_back().x);
    Parse(words, points.back().y);
    if (points.size() > 1 && points.back().x <= points[points.size() - 2].x) {
      throw std::invalid_argument("the times of a curve have to grow");
    }
  } while (!words.IsEnd());
  value = Curve(std::move(points));
}

void Parse(Words& words, Gradient& value) {
  std::vector<draw::Colour> colours;
  do {
    Parse(words, colours.emplace_back());
  } while (!words.IsEnd());
  value = Gradient(std::move(colours));
}

}  // namespace scene
