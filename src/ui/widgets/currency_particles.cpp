/*
 * Moves the live particles of a node towards a target in OnLateUpdate, either blended by a curve
 * over their age or at constant speed after a delay. Targets are found in stage coordinates and
 * converted to those of the particles' own node before use.
 */
#include "currency_particles.h"

#include "engine/scene/stage.h"

namespace client {

namespace {

Point CentreOnStage(const Node& node) { return node.ToStage()(node.Area().Centre()); }

}  // namespace

void CurrencyParticlesTargetManager::SetTarget(const Node& target) {
  // The centres read below depend on the layout, so it must be up to date first.
  GetStage().LayOut();
  _target = CentreOnStage(target);
  auto& particles = *GetNode().Find<Particles>();
  if (CentreOnStage(GetNode()).y < _target->y) {
    particles.SetGravity(-particles.Gravity());  // must pull away from the target
  }
}

void CurrencyParticlesTargetManager::OnLateUpdate() {
  auto* particles = GetNode().Find<Particles>();
  if (!_target || !particles) {
    return;
  }
  Point target = GetNode().ToStage().Inverse()(*_target);
  for (Particles::Particle& particle : particles->LiveParticles()) {
    // A pull of 0 leaves the particle in place and 1 puts it on the target. The clamp stops a
    // curve outside this range from overshooting.
    float pull = std::clamp((*_pullCurve)(particle.age / particle.lifetime), 0.0f, 1.0f);
    particle.position = draw::Mix(particle.position, target, pull);
  }
}

void BankCurrencyParticles::Play() {
  _startTime = Loop::Current().GameTime.Now();
  GetNode().Find<Particles>()->Play();
}

void BankCurrencyParticles::OnLateUpdate() {
  if (Loop::Current().GameTime.Now() - _startTime < _delay) {
    return;
  }
  const Node* destination = *_destination;
  auto fromStage = GetNode().ToStage().Inverse();
  // Read again on each update, so the particles follow a destination that moves.
  Point target = fromStage(CentreOnStage(*destination));
  float step = _speed * GetStage().FrameSeconds();
  for (Particles::Particle& particle : GetNode().Find<Particles>()->LiveParticles()) {
    Point offset = target - particle.position;
    float distance = std::hypot(offset.x, offset.y);
    // With a step of 32, a particle 100 units away moves 32, and one 20 away lands exactly. This
    // also avoids dividing by a distance of zero.
    particle.position = distance <= step ? target : particle.position + offset * (step / distance);
  }
}

}  // namespace client
