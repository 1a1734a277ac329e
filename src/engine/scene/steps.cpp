#include "steps.h"

namespace scene {

namespace {

constexpr float Pi = std::numbers::pi_v<float>;

/// Moves some properties from where they are when it begins.
template <std::size_t N>
Step Change(Node& node, const std::array<Property, N>& properties, const std::array<float, N>& to, float seconds,
            const Pace& pace) {
  auto apply = [node = core::Ref<Node>(&node), properties, to, from = to, hasBegun = false](float share) mutable {
    for (std::size_t i = 0; node && i < N; ++i) {
      if (!hasBegun) {
        from[i] = node->Get(properties[i]);
      }
      node->Set(properties[i], std::lerp(from[i], to[i], share));
    }
    hasBegun = true;
  };
  return {seconds, std::move(apply), pace};
}

/// Gives `add` how far it has moved since the last time.
template <class T, class Place, class Add>
Step Wobble(Node& node, float seconds, T rest, Place place, Add add) {
  auto apply = [node = core::Ref<Node>(&node), last = rest, place, add](float share) mutable {
    if (node) {
      T now = place(share);
      add(*node, std::exchange(last, now), now);
    }
  };
  return {seconds, std::move(apply), Ease::Linear};
}

void MoveBy(Node& node, Point before, Point now) { node.SetPosition(node.Position() + now - before); }

float At(const Swing& swing, float share) {
  float place = (1 - share) * std::sin(share * static_cast<float>(swing.times) * Pi);
  return place < 0 ? place * swing.back : place;
}

}  // namespace

Step Change(Node& node, Property property, float to, float seconds, const Pace& pace) {
  return Change<1>(node, {property}, {to}, seconds, pace);
}

Step Move(Node& node, Point to, float seconds, const Pace& pace) {
  return Change<2>(node, {Property::X, Property::Y}, {to.x, to.y}, seconds, pace);
}

Step Scale(Node& node, float to, float seconds, const Pace& pace) {
  return Change<2>(node, {Property::ScaleX, Property::ScaleY}, {to, to}, seconds, pace);
}

Step Turn(Node& node, float to, float seconds, const Pace& pace) {
  return Change(node, Property::Turn, to, seconds, pace);
}

Step Fade(Node& node, float to, float seconds, const Pace& pace) {
  return Change(node, Property::Opacity, to, seconds, pace);
}

Step Follow(Node& node, std::vector<Point> through, float seconds, const Pace& pace, Path path) {
  auto apply = [node = core::Ref<Node>(&node), places = std::move(through), path,
                hasBegun = false](float share) mutable {
    if (!node) {
      return;
    }
    if (!std::exchange(hasBegun, true)) {
      places.insert(places.begin(), node->Position());
    }
    node->SetPosition(Along(places.size() - 1, [&](std::size_t i) { return places[i]; }, share, path));
  };
  return {seconds, std::move(apply), pace};
}

Step Count(float from, float to, float seconds, std::function<void(float)> set, const Pace& pace) {
  return {seconds, [from, to, set = std::move(set)](float share) { set(std::lerp(from, to, share)); }, pace};
}

Step CountWhole(std::int64_t from, std::int64_t to, float seconds, std::function<void(std::int64_t)> set,
                const Pace& pace) {
  auto apply = [from, to, set = std::move(set)](float share) {
    auto way = static_cast<double>(to - from);
    set(share == 1 ? to : from + static_cast<std::int64_t>(std::nearbyint(way * share)));
  };
  return {seconds, std::move(apply), pace};
}

Step Punch(Node& node, float strength, float seconds, Swing swing) {
  auto size = [=](float share) { return 1 + strength * At(swing, share); };
  return Wobble(node, seconds, 1.0f, size, [](Node& punched, float before, float now) {
    punched.Set(Property::ScaleX, punched.Get(Property::ScaleX) * now / before);
    punched.Set(Property::ScaleY, punched.Get(Property::ScaleY) * now / before);
  });
}

Step Push(Node& node, Point by, float seconds, Swing swing) {
  return Wobble(node, seconds, Point(), [=](float share) { return by * At(swing, share); }, MoveBy);
}

Step Shake(Node& node, float distance, float seconds, int times) {
  auto place = [=](float share) {
    float angle = share * static_cast<float>(times) * Pi;
    float far = distance * (1 - share);
    return Point{std::sin(angle) * far, std::sin(angle * 1.3f) * far};  // no two ways are the same
  };
  return Wobble(node, seconds, Point(), place, MoveBy);
}

}  // namespace scene
