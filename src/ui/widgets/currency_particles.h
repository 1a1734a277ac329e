#pragma once

#include "client.h"
#include "engine/scene/particles.h"

namespace client {

/// Pulls the particles of its node towards a target. The curve `toTarget` defines how strong the pull is at each age of
/// a particle:
///
///   <Particles picture="resource_chips" burst="20" speed="300 700" lifetime="1 1.4">
///     <CurrencyParticlesTargetManager toTarget="0 0  0.5 0  1 1"/>
///   </Particles>
class CurrencyParticlesTargetManager : public Attachment {
 public:
  /// Sets the node that the particles fly to. If it is below this node, also reverses their gravity, which must pull
  /// away from the target.
  void SetTarget(const Node& target);

  void OnLateUpdate() override;

 private:
  Setting<Curve> _pullCurve{"toTarget", Curve({{0, 0}, {1, 1}})};
  std::optional<Point> _target;  // in stage coordinates
};

/// After a short delay, moves the particles of its node to another node in a straight line.
class BankCurrencyParticles : public Attachment {
 public:
  void Play();

  void OnStart() override { Play(); }
  void OnLateUpdate() override;

 private:
  Setting<Node*> _destination{"destination"};
  Setting<float> _delay{"delay", 0.25f};
  Setting<float> _speed{"speed", 2000};  // in units per second
  double _startTime = 0;
};

}  // namespace client
