#pragma once

#include "curve.h"
#include "engine/core/random.h"
#include "graphics.h"

namespace scene {

/// Emits small pictures or dots from its node, such as coins, confetti or sparks.
///
///   <Particles picture="chip" burst="24" lifetime="0.6 1.1" speed="300 700" direction="0 40" gravity="900"
///              size="40 60"/>
///
/// If an attribute has two numbers, each particle gets a random value between them. Directions are in degrees,
/// clockwise from straight up. Any Particles inside this component are played, stopped and cleared together with it.
class Particles : public Component {
 public:
  struct Particle {
    Point position;  // relative to the node
    Point velocity;  // this and `spin` are per second
    float spin = 0;
    float angle = 0;
    float size = 0;
    float lifetime = 1;  // in seconds
    float age = 0;
  };

  Particles() { GetNode().SetTouchable(false); }

  void Play();   // from the beginning
  void Stop();   // emits no more particles
  void Clear();  // removes all particles
  bool IsPlaying() const { return _isEmitting || !_particles.empty(); }

  /// The particles that are currently flying. To steer them, change them in OnLateUpdate, which runs after they have
  /// moved.
  std::span<Particle> LiveParticles() { return _particles; }

  float Gravity() const { return _gravity; }
  void SetGravity(float gravity) { _gravity = gravity; }

  void OnEnable() override;
  void OnUpdate() override;
  void OnDisable() override { Clear(); }
  void Draw(draw::Canvas& canvas) override;

 private:
  using Action = void (Particles::*)();
  void ApplyToNested(Action action);
  void MoveParticles(float seconds);
  void EmitParticles(float seconds);
  void EmitParticle();
  float RandomIn(Point range) { return _random.Number(range.x, range.y); }

  Setting<bool> _playsWhenShown{"autoPlay", true};  // automatically when it is shown
  Setting<int> _burst{"burst"};                     // number of particles at the start
  Setting<float> _rate{"rate"};                     // particles per second
  Setting<float> _durationSeconds{"seconds"};       // duration in seconds; 0 to run until stopped
  Setting<int> _maxCount{"maxCount", 200};
  Setting<Point> _lifetimeRange{"lifetime", {1, 1}};
  Setting<Point> _speedRange{"speed"};
  Setting<Point> _directionRange{"direction", {0, 360}};
  Setting<Point> _sizeRange{"size", {20, 20}};
  Setting<Point> _spinRange{"spin"};  // degrees per second
  Setting<float> _gravity{"gravity"};
  Setting<Curve> _growth{"growth", Curve({{0, 1}})};  // size factor over the lifetime, which runs from 0 to 1
  Setting<Gradient> _colours{"colours"};              // over the lifetime
  Setting<Sprite> _picture{"picture"};                // dots if missing
  core::Random _random;
  std::vector<Particle> _particles;
  float _elapsedSeconds = 0;
  float _pendingCount = 0;  // particles still to emit, including a fraction of one
  bool _isEmitting = false;
};

}  // namespace scene
