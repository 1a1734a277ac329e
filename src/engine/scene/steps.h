#pragma once

#include "component.h"
#include "ease.h"

namespace scene {

/// One movement: `apply` gets how far it is, from 0 to 1. A node that ends meanwhile is left alone.
struct Step {
  float seconds = 0;
  std::function<void(float)> apply = nullptr;  // none for a pause
  Pace pace = {};
};

// From where the node is when the step begins.
Step Change(Node& node, Property property, float to, float seconds, const Pace& pace = {});
Step Move(Node& node, Point to, float seconds, const Pace& pace = {});
Step Scale(Node& node, float to, float seconds, const Pace& pace = {});
Step Turn(Node& node, float to, float seconds, const Pace& pace = {});  // all the way, however often around
Step Fade(Node& node, float to, float seconds, const Pace& pace = {});

/// Whether a way through several places bends or has corners.
enum class Path { Smooth, Straight };

Step Follow(Node& node, std::vector<Point> through, float seconds, const Pace& pace = {}, Path path = Path::Smooth);

// Any other value.
Step Count(float from, float to, float seconds, std::function<void(float)> set, const Pace& pace = {});
Step CountWhole(std::int64_t from, std::int64_t to, float seconds, std::function<void(std::int64_t)> set,
                const Pace& pace = {});

// These come back to where they have begun. They only add to what else moves the node, so that several may go on at
// once.

/// How often something swings to and fro, and how far it swings to the other side, as a share.
struct Swing {
  int times = 3;
  float back = 1;
};

/// Swells by a share of its size and swings back.
Step Punch(Node& node, float strength = 0.15f, float seconds = 0.4f, Swing swing = {});

/// Is pushed so far and swings back.
Step Push(Node& node, Point by, float seconds = 0.4f, Swing swing = {});

/// Trembles in all directions, less and less.
Step Shake(Node& node, float distance, float seconds, int times = 10);

// For steps of your own.

/// Where one is when `share` of a way is over. `at` gives its places, from the first to the one with the number `last`.
template <class At>
auto Along(std::size_t last, const At& at, float share, Path path) {
  float place = share * static_cast<float>(last);
  std::size_t i = std::min(static_cast<std::size_t>(std::max(place, 0.0f)), last - 1);
  float t = place - static_cast<float>(i);
  auto from = at(i);
  auto way = at(i + 1) - from;
  auto straight = from + way * t;
  if (path == Path::Straight) {
    return straight;
  }
  // At each place it moves as if between its neighbours.
  auto out = i > 0 ? (at(i + 1) - at(i - 1)) * 0.5f : way;
  auto in = i + 1 < last ? (at(i + 2) - from) * 0.5f : way;
  return straight + ((out - way) * (1 - t) - (in - way) * t) * (t * (1 - t));
}

}  // namespace scene
