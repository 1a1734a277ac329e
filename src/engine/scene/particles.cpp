/*
 * Simulates short-lived particles frame by frame and draws them relative to the node. Playing
 * discards the old particles and only queues the burst; each update then moves the living
 * particles, removes the expired ones and emits new ones from the pending count. Updates do
 * nothing once emission has ended and no particle is left. Play, Stop and Clear are passed on to
 * the Particles below the node.
 */
#include "particles.h"

#include "stage.h"

namespace scene {

void Particles::Play() {
  // Must come before the lines below, because it also turns emission off.
  Clear();
  _particles.reserve(static_cast<std::size_t>(*_maxCount));
  _isEmitting = true;
  _elapsedSeconds = 0;
  _pendingCount = static_cast<float>(*_burst);
  ApplyToNested(&Particles::Play);
}

void Particles::Stop() {
  _isEmitting = false;
  ApplyToNested(&Particles::Stop);
}

void Particles::Clear() {
  _isEmitting = false;
  _particles.clear();
  GetNode().RequestRedraw();
  ApplyToNested(&Particles::Clear);
}

// Starts at the children, because a search from the own node would find this component again and
// never end.
void Particles::ApplyToNested(Action action) {
  for (const Node* child : GetNode().Children()) {
    child->ForEachInTree<Particles>([action](Particles& nested) { (nested.*action)(); });
  }
}

void Particles::OnEnable() {
  if (_playsWhenShown) {
    Play();
  }
}

void Particles::OnUpdate() {
  if (!IsPlaying()) {
    return;
  }
  constexpr float MaxSlowSpeed = 150;
  bool isSlow = _gravity == 0 && _speedRange->y <= MaxSlowSpeed;
  Stage::HalfRateRedrawScope halfRateRedraw(GetStage(), isSlow);
  MoveParticles(GetStage().FrameSeconds());
  if (_isEmitting) {
    EmitParticles(GetStage().FrameSeconds());
  }
  // Also needed when the last particle has just expired, so that it disappears.
  GetNode().RequestRedraw();
}

/// Moves all particles, and removes those whose lifetime has ended.
void Particles::MoveParticles(float seconds) {
  for (Particle& particle : _particles) {
    particle.age += seconds;
    particle.velocity.y += _gravity * seconds;
    particle.position = particle.position + particle.velocity * seconds;
    particle.angle += particle.spin * seconds;
  }
  std::erase_if(_particles, [](const Particle& particle) { return particle.age >= particle.lifetime; });
}

void Particles::EmitParticles(float seconds) {
  _pendingCount += _rate * seconds;
  // The remainder carries over: at a rate of 6 and frames of 0.25 seconds, 1.5 emits one and
  // leaves 0.5, so the next frame emits two.
  for (; _pendingCount >= 1; --_pendingCount) {
    EmitParticle();
  }
  _elapsedSeconds += seconds;
  bool isEndless = _durationSeconds == 0;
  // With a rate of 0, emission ends here after the first update, which has already emitted the
  // burst.
  _isEmitting = _rate > 0 && (isEndless || _elapsedSeconds < _durationSeconds);
}

void Particles::EmitParticle() {
  if (_particles.size() >= static_cast<std::size_t>(*_maxCount)) {
    return;
  }
  // 0 degrees gives the direction (0, -1), which is up, and 90 gives (1, 0).
  float direction = RandomIn(_directionRange) * std::numbers::pi_v<float> / 180;
  Point size = GetNode().Size();
  Particle particle{.position = {RandomIn({0, size.x}), RandomIn({0, size.y})},
                    .velocity = Point{std::sin(direction), -std::cos(direction)} * RandomIn(_speedRange),
                    .spin = RandomIn(_spinRange),
                    .size = RandomIn(_sizeRange),
                    .lifetime = RandomIn(_lifetimeRange)};
  if (particle.spin != 0) {
    particle.angle = RandomIn({0, 360});
  }
  _particles.push_back(particle);
}

void Particles::Draw(draw::Canvas& canvas) {
  const Sprite& picture = _picture;
  for (const Particle& particle : _particles) {
    float progress = particle.age / particle.lifetime;
    float size = particle.size * (*_growth)(progress);
    Colour colour = (*_colours)(progress);
    // Centred on the origin, so that the particle turns around its own middle.
    Rect rect{-size / 2, -size / 2, size, size};
    canvas.PushTransform(draw::Transform::Move(particle.position) * draw::Transform::Rotate(particle.angle));
    if (picture) {
      canvas.DrawPicture(*picture, rect, {.tint = colour});
    } else {
      canvas.DrawBox(rect, {.fill = colour, .radius = draw::MaxRadius});
    }
    canvas.Pop();
  }
}

}  // namespace scene
