/*
 * Builds the steps of a motion as closures that turn progress into changes of a node or value.
 * Absolute steps read the start state on their first call and then interpolate to a target.
 * Relative steps remember what they last applied and add only the difference, so they can overlap
 * with others. This state lives inside the closure, so calling the same one again does not read a
 * new start. Nodes are held weakly, and a destroyed node turns the call into a no-op.
 */
#include "steps.h"

namespace scene {

namespace {

constexpr float Pi = std::numbers::pi_v<float>;

/// Animates properties, starting from their values at the beginning of the step.
template <std::size_t N>
Step AnimateProperties(Node& node, const std::array<Property, N>& properties, const std::array<float, N>& to,
                       float seconds, const Easing& easing) {
  // `from` is filled on the first call, not when the step is built, so a step that waits behind
  // others starts from the values they leave.
  auto apply = [node = core::WeakRef<Node>(&node), properties, to, from = std::array<float, N>(),
                hasBegun = false](float progress) mutable {
    if (!node) {
      return;
    }
    for (std::size_t i = 0; i < N; ++i) {
      if (!hasBegun) {
        from[i] = node->Get(properties[i]);
      }
      node->Set(properties[i], std::lerp(from[i], to[i], progress));
    }
    hasBegun = true;
  };
  return {seconds, std::move(apply), easing};
}

/// Animates a value. Calls `applyChange` with the previous and the current value, so that it can apply only the
/// difference. This way, several steps can change the same property at the same time.
template <class T, class ValueAt, class ApplyChange>
Step AnimateRelative(Node& node, float seconds, T initialValue, ValueAt valueAt, ApplyChange applyChange) {
  // `initialValue` must be the value that changes nothing, such as a scale of 1 or a zero offset,
  // because the first call applies the difference from it.
  auto apply = [node = core::WeakRef<Node>(&node), previousValue = initialValue, valueAt,
                applyChange](float progress) mutable {
    if (node) {
      T value = valueAt(progress);
      applyChange(*node, previousValue, value);
      previousValue = value;
    }
  };
  // Linear, because `valueAt` already shapes the movement over time.
  return {seconds, std::move(apply), Ease::Linear};
}

void MoveBy(Node& node, Point previousOffset, Point offset) {
  node.SetPosition(node.Position() + offset - previousOffset);
}

// The factor 1 - progress shrinks the swings and makes the value 0 at the end. With 3 half swings,
// progress 1/6 gives about 0.83 and progress 0.5 gives -0.5, which a rebound scale of 0.4 reduces
// to -0.2.
float SwingValue(const Swing& swing, float progress) {
  float value = (1 - progress) * std::sin(progress * static_cast<float>(swing.halfSwingCount) * Pi);
  return value < 0 ? value * swing.reboundScale : value;
}

}  // namespace

Step AnimateProperty(Node& node, Property property, float to, float seconds, const Easing& easing) {
  return AnimateProperties<1>(node, {property}, {to}, seconds, easing);
}

Step Move(Node& node, Point to, float seconds, const Easing& easing) {
  return AnimateProperties<2>(node, {Property::X, Property::Y}, {to.x, to.y}, seconds, easing);
}

Step Scale(Node& node, float to, float seconds, const Easing& easing) {
  return AnimateProperties<2>(node, {Property::ScaleX, Property::ScaleY}, {to, to}, seconds, easing);
}

Step Rotate(Node& node, float to, float seconds, const Easing& easing) {
  return AnimateProperty(node, Property::Rotation, to, seconds, easing);
}

Step Fade(Node& node, float to, float seconds, const Easing& easing) {
  return AnimateProperty(node, Property::Opacity, to, seconds, easing);
}

Step FollowPath(Node& node, std::vector<Point> points, float seconds, const Easing& easing, PathShape shape) {
  auto apply = [node = core::WeakRef<Node>(&node), points = std::move(points), shape,
                hasBegun = false](float progress) mutable {
    if (!node) {
      return;
    }
    if (!hasBegun) {
      // Only done once, as a repeated insertion would lengthen the path on each call.
      points.insert(points.begin(), node->Position());
      hasBegun = true;
    }
    auto pointAt = [&](std::size_t i) { return points[i]; };
    // Each segment takes an equal share of the progress, whatever its length: with two given
    // points, progress 0.5 is exactly at the first of them.
    node->SetPosition(PointAlong(points.size() - 1, pointAt, progress, shape));
  };
  return {seconds, std::move(apply), easing};
}

Step AnimateValue(float from, float to, float seconds, std::function<void(float)> set, const Easing& easing) {
  // There is no weak reference here, so everything that `set` refers to must outlive the step.
  return {seconds, [from, to, set = std::move(set)](float progress) { set(std::lerp(from, to, progress)); }, easing};
}

Step AnimateInteger(std::int64_t from, std::int64_t to, float seconds, std::function<void(std::int64_t)> set,
                    const Easing& easing) {
  auto apply = [from, to, set = std::move(set)](float progress) {
    // Only the change goes through floating point, so a large `from` keeps its exact value when
    // the change is small.
    double change = static_cast<double>(to - from) * progress;
    // A double cannot represent every large integer, so the end is set directly.
    set(progress == 1 ? to : from + static_cast<std::int64_t>(std::nearbyint(change)));
  };
  return {seconds, std::move(apply), easing};
}

Step Punch(Node& node, float strength, float seconds, Swing swing) {
  auto scaleAt = [=](float progress) { return 1 + strength * SwingValue(swing, progress); };
  return AnimateRelative(node, seconds, 1.0f, scaleAt, [](Node& target, float previousScale, float scale) {
    // Multiplies by the ratio of the two scales, which keeps the node's own scale and the changes
    // of other steps: going from 1.1 to 1.2 multiplies by 1.2 / 1.1.
    target.Set(Property::ScaleX, target.Get(Property::ScaleX) * scale / previousScale);
    target.Set(Property::ScaleY, target.Get(Property::ScaleY) * scale / previousScale);
  });
}

Step Push(Node& node, Point offset, float seconds, Swing swing) {
  auto offsetAt = [=](float progress) { return offset * SwingValue(swing, progress); };
  return AnimateRelative(node, seconds, Point(), offsetAt, MoveBy);
}

Step Shake(Node& node, float distance, float seconds, int halfSwingCount) {
  constexpr float VerticalFrequency = 1.3f;  // relative to the horizontal one, so that the direction always changes
  auto offsetAt = [=](float progress) {
    float angle = progress * static_cast<float>(halfSwingCount) * Pi;
    // Falls to 0 at the end, which brings the node back. With a distance of 20 and 10 half swings,
    // progress 0.5 gives an amplitude of 10 and an offset of about (0, 10).
    float amplitude = distance * (1 - progress);
    return Point{std::sin(angle) * amplitude, std::sin(angle * VerticalFrequency) * amplitude};
  };
  return AnimateRelative(node, seconds, Point(), offsetAt, MoveBy);
}

}  // namespace scene
