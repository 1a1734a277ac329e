#pragma once

#include "client.h"
#include "engine/scene/particles.h"

namespace client {

/// Draws the particles around it to a place, as strongly as a curve of their age says:
///
///   <Particles picture="resource_chips" burst="20" speed="300 700" life="1 1.4">
///     <CurrencyParticlesTargetManager toTarget="0 0  0.5 0  1 1"/>
///   </Particles>
class CurrencyParticlesTargetManager : public Attachment {
 public:
  /// If that lies below, what falls goes up from now on, and the other way round.
  void SetTarget(const Node& target);

  void OnLateUpdate() override;

 private:
  Setting<Curve> _toTarget{"toTarget", Curve({{0, 0}, {1, 1}})};
  std::optional<Point> _target;  // on the stage
};

/// Moves the particles around it straight to another node, after a moment.
class BankCurrencyParticles : public Attachment {
 public:
  void Play();

  void OnStart() override { Play(); }
  void OnLateUpdate() override;

 private:
  Setting<Node*> _destination{"destination"};
  Setting<float> _delay{"delay", 0.25f};
  Setting<float> _speed{"speed", 2000};  // by the second
  double _startTime = 0;
};

}  // namespace client
