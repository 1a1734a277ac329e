#pragma once

#include "client.h"
#include "engine/scene/animator.h"
#include "engine/scene/graphics.h"
#include "engine/scene/particles.h"

namespace client {

class SoundsAndVibrations;

/// The score of a team. What it wins flies there from the middle of the table.
class ScoreAnimation : public Component {
 public:
  void OnStart() override;

  /// `syncScore` is what the server says that the team has now.
  void AddScore(int score, bool roundEnded, std::optional<int> syncScore);
  void SkipScoreAnimation();

  void SetScore(int score);
  void UpdateScore(int score);  // unless what flies there brings it anyway
  void SetTeam(bool isSelfTeam) { _target->Set("SelfTeam", isSelfTeam); }

 private:
  Point FindCentre() const;
  void Arrive();

  Inject<SoundsAndVibrations> _sounds;
  Child<Animator> _target{"target"};
  Child<Text> _targetScore{"targetScore"};
  Child<Particles> _targetParticles{"targetParticles"};
  Child<Animator> _scoreAnimation{"scoreAnimation"};
  Child<Text> _text{"text"};
  Child<Node> _roundEndParticles{"roundEndParticles"};
  Setting<float> _delay{"delay", 1.2f};
  Setting<float> _duration{"duration", 0.5f};
  Setting<float> _additionDuration{"additionDuration", 0.5f};
  Setting<float> _finalScale{"finalScale", 0.2f};
  std::optional<int> _currentScore;
  Motion _appearing;
  Motion _motion;
};

}  // namespace client
