#pragma once

#include "curve.h"
#include "engine/core/random.h"
#include "graphics.h"

namespace scene {

/// Small pictures or dots that fly out of its node: coins, confetti, sparks.
///
///   <Particles picture="chip" burst="24" life="0.6 1.1" speed="300 700" direction="0 40" gravity="900" size="40 60"/>
///
/// Two numbers are the least and the most of what each gets by chance. Directions are degrees, from straight up
/// clockwise. What stands inside plays, stops and is cleared with it.
class Particles : public Component {
 public:
  struct Particle {
    Point position;  // in the node
    Point speed;     // these by the second
    float spin = 0;
    float turn = 0;
    float size = 0;
    float life = 1;  // in seconds
    float age = 0;
  };

  Particles() { GetNode().SetTouched(false); }

  void Play();   // from the beginning
  void Stop();   // lets out no more
  void Clear();  // lets all vanish
  bool IsPlaying() const { return _isPlaying || !_live.empty(); }

  /// Those that fly now. Whoever steers them does it in OnLateUpdate, when they have moved.
  std::span<Particle> Live() { return _live; }

  float Gravity() const { return _gravity; }
  void SetGravity(float gravity) { _gravity = gravity; }

  void OnEnable() override;
  void OnUpdate() override;
  void OnDisable() override { Clear(); }
  void Draw(draw::Canvas& canvas) override;

 private:
  using Action = void (Particles::*)();
  void DoInside(Action action);
  void Add();
  float Choose(Point range) { return _random.Number(range.x, range.y); }

  Setting<bool> _plays{"plays", true};  // whenever it is shown
  Setting<int> _burst{"burst"};         // so many at once, at the beginning
  Setting<float> _rate{"rate"};         // so many a second
  Setting<float> _time{"time"};         // for so long; 0 is until it is stopped
  Setting<int> _most{"most", 200};
  Setting<Point> _life{"life", {1, 1}};
  Setting<Point> _speed{"speed"};
  Setting<Point> _direction{"direction", {0, 360}};
  Setting<Point> _size{"size", {20, 20}};
  Setting<Point> _spin{"spin"};  // degrees a second
  Setting<float> _gravity{"gravity"};
  Setting<Curve> _growth{"growth", Curve({{0, 1}})};  // of their size in their life, from 0 to 1
  Setting<Gradient> _colours{"colours"};              // the same of their colour
  Setting<Sprite> _picture{"picture"};                // else they are dots
  core::Random _random;
  std::vector<Particle> _live;
  float _played = 0;
  float _due = 0;  // a part of one
  bool _isPlaying = false;
};

}  // namespace scene
