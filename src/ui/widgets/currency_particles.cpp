#include "currency_particles.h"

#include "engine/scene/stage.h"

namespace client {

namespace {

Point MiddleOf(const Node& node) { return node.ToStage()(node.Area().Centre()); }

}  // namespace

void CurrencyParticlesTargetManager::SetTarget(const Node& target) {
  GetStage().LayOut();
  _target = MiddleOf(target);
  auto& particles = *GetNode().Find<Particles>();
  if (MiddleOf(GetNode()).y < _target->y) {
    particles.SetGravity(-particles.Gravity());
  }
}

void CurrencyParticlesTargetManager::OnLateUpdate() {
  auto* particles = GetNode().Find<Particles>();
  if (!_target || !particles) {
    return;
  }
  Point target = GetNode().ToStage().Inverse()(*_target);
  for (Particles::Particle& particle : particles->Live()) {
    float pull = std::clamp((*_toTarget)(particle.age / particle.life), 0.0f, 1.0f);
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
  Point target = GetNode().ToStage().Inverse()(MiddleOf(**_destination));
  float step = _speed * GetStage().Seconds();
  for (Particles::Particle& particle : GetNode().Find<Particles>()->Live()) {
    Point way = target - particle.position;
    float length = std::hypot(way.x, way.y);
    particle.position = length <= step ? target : particle.position + way * (step / length);
  }
}

}  // namespace client
