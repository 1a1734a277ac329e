#include "particles.h"

#include "stage.h"

namespace scene {

void Particles::Play() {
  Clear();
  _live.reserve(static_cast<std::size_t>(*_most));
  _isPlaying = true;
  _played = 0;
  _due = static_cast<float>(*_burst);
  DoInside(&Particles::Play);
}

void Particles::Stop() {
  _isPlaying = false;
  DoInside(&Particles::Stop);
}

void Particles::Clear() {
  _isPlaying = false;
  _live.clear();
  GetNode().MarkPicture();
  DoInside(&Particles::Clear);
}

void Particles::DoInside(Action action) {
  for (const Node* child : GetNode().Children()) {
    child->ForEachBelow<Particles>([action](Particles& inner) { (inner.*action)(); });
  }
}

void Particles::OnEnable() {
  if (_plays) {
    Play();
  }
}

void Particles::OnUpdate() {
  if (!IsPlaying()) {
    return;
  }
  constexpr float Slow = 150;
  Stage::Slowly slowly(GetStage(), _gravity == 0 && _speed->y <= Slow);
  float seconds = GetStage().Seconds();
  for (Particle& particle : _live) {
    particle.age += seconds;
    particle.speed.y += _gravity * seconds;
    particle.position = particle.position + particle.speed * seconds;
    particle.turn += particle.spin * seconds;
  }
  std::erase_if(_live, [](const Particle& particle) { return particle.age >= particle.life; });
  if (_isPlaying) {
    _due += _rate * seconds;
    for (; _due >= 1; --_due) {
      Add();
    }
    _played += seconds;
    _isPlaying = _rate > 0 && (_time == 0 || _played < _time);
  }
  GetNode().MarkPicture();
}

void Particles::Add() {
  if (_live.size() >= static_cast<std::size_t>(*_most)) {
    return;
  }
  float direction = Choose(_direction) * std::numbers::pi_v<float> / 180;
  Point size = GetNode().Size();
  Particle particle{.position = {Choose({0, size.x}), Choose({0, size.y})},
                    .speed = Point{std::sin(direction), -std::cos(direction)} * Choose(_speed),
                    .spin = Choose(_spin),
                    .size = Choose(_size),
                    .life = Choose(_life)};
  particle.turn = particle.spin == 0 ? 0 : Choose({0, 360});
  _live.push_back(particle);
}

void Particles::Draw(draw::Canvas& canvas) {
  for (const Particle& particle : _live) {
    float share = particle.age / particle.life;
    float size = particle.size * (*_growth)(share);
    Colour colour = (*_colours)(share);
    Rect place{-size / 2, -size / 2, size, size};
    canvas.PushTransform(draw::Transform::Move(particle.position) * draw::Transform::Rotate(particle.turn));
    if (*_picture) {
      canvas.DrawPicture(**_picture, place, {.tint = colour});
    } else {
      canvas.DrawBox(place, {.fill = colour, .radius = draw::Round});
    }
    canvas.Pop();
  }
}

}  // namespace scene
