#pragma once

#include "client.h"
#include "engine/scene/animator.h"
#include "engine/scene/graphics.h"
#include "engine/scene/particles.h"

namespace client {

class ScreensController;
class SoundsAndVibrations;

/// A team's score. New points fly to it from the centre of the screen.
class ScoreAnimation : public Component {
 public:
  void OnStart() override;

  /// Adds points with an animation. `serverTotal` is the team's new total according to the server, if known.
  void AddScore(int score, bool roundEnded, std::optional<int> serverTotal);
  void SkipScoreAnimation();

  void SetScore(int score);

  /// Ignores a higher score, because AddScore shows it with an animation.
  void UpdateScore(int score);

  void SetTeam(bool isSelfTeam) { _totalAnimator->Set("SelfTeam", isSelfTeam); }

 private:
  void FlyPointsToTotal(int score);
  void OnPointsArrived();

  Inject<ScreensController> _screens;
  Inject<SoundsAndVibrations> _sounds;
  Child<Animator> _totalAnimator{"target"};
  Child<Text> _total{"targetScore"};
  Child<Particles> _totalParticles{"targetParticles"};
  Child<Animator> _scoreAnimation{"scoreAnimation"};  // of the flying points
  Child<Text> _text{"text"};
  Child<Node> _roundEndParticles{"roundEndParticles"};
  Setting<float> _delay{"delay", 1.2f};
  Setting<float> _duration{"duration", 0.5f};
  Setting<float> _additionDuration{"additionDuration", 0.5f};
  Setting<float> _finalScale{"finalScale", 0.2f};
  std::optional<int> _currentScore;
  Motion _appearMotion;
  Motion _motion;
};

}  // namespace client
