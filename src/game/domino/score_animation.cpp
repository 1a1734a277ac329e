/*
 * Keeps a team's score and animates its growth. AddScore stores the new score at once, but the
 * visible total catches up only when the flying points have arrived and are counted over.
 * SkipScoreAnimation jumps to the end of that sequence, and SetScore changes the stored and the
 * visible score together.
 */
#include "score_animation.h"

#include "services/sounds/sound_type.h"
#include "services/sounds/sounds_and_vibrations.h"
#include "ui/framework/screens_controller.h"

namespace client {

/// Puts the points in front of the table, but behind all dialogs.
void ScoreAnimation::OnStart() {
  _scoreAnimation->GetNode().SetParent(_screens->GetScreenLayer(ScreenLayer::GameScreen));
}

void ScoreAnimation::AddScore(int score, bool roundEnded, std::optional<int> serverTotal) {
  int previousScore = _currentScore.value_or(0);
  int expectedTotal = previousScore + score;
  // Only a server total above the expected one is logged. With 10 + 5, a total of 20 is logged and
  // 12 is not, but both are adopted below.
  bool hasMissedPoints = serverTotal && *serverTotal > expectedTotal;
  if (hasMissedPoints) {
    LogError("Score de-sync! {0} + {1} ≠ {2}", previousScore, score, *serverTotal);
  }
  // This has to be set before FlyPointsToTotal, which reads it as the end of the count. If the
  // server says 20 after 5 new points, the total counts from 15 to 20.
  _currentScore = serverTotal.value_or(expectedTotal);
  _roundEndParticles->SetActive(roundEnded);
  _text->SetText("+" + std::to_string(score));
  _appearMotion = _scoreAnimation->Fire("Appear");
  _sounds->Play(SoundType::DominoOnAddScore);
  FlyPointsToTotal(score);
}

/// Moves the new points from the centre of the screen to the total, where they are added one by one.
void ScoreAnimation::FlyPointsToTotal(int score) {
  Node& label = _scoreAnimation->GetNode();
  label.SetScale(1);
  label.SetPosition({});  // in the centre of its layer
  auto approachTotal = [this, &label](float progress) {
    const Node& layer = *label.Parent();
    // Computed anew at each step, so the label still arrives if the total moves meanwhile. The
    // offset is measured from the layer's centre: progress 0 is the centre, 1 the total.
    Point totalOnStage = GetNode().ToStage()(GetNode().Area().Centre());
    draw::Transform stageToLayer = layer.ToStage().Inverse();
    label.SetPosition((stageToLayer(totalOnStage) - layer.Area().Centre()) * progress);
  };
  auto showTotal = [this](std::int64_t number) { _total->SetText(std::to_string(number)); };
  auto showRest = [this](std::int64_t number) { _text->SetText("+" + std::to_string(number)); };
  // A flight still in progress would otherwise go on writing to the same labels.
  _motion.Kill();
  _motion = Play()
                .Wait(_delay)
                .Then(AnimateValue(0, 1, _duration, approachTotal, Ease::InQuad))
                .With(Scale(label, _finalScale, _duration, Ease::InQuad))
                .Then([this] { OnPointsArrived(); })
                .Then(AnimateInteger(*_currentScore - score, *_currentScore, _additionDuration, showTotal))
                .With(AnimateInteger(score, 0, _additionDuration, showRest))
                .Then([this] { _totalAnimator->Set("IsUp", false); });
}

void ScoreAnimation::OnPointsArrived() {
  _totalAnimator->Set("IsUp", true);
  _totalParticles->Play();
  _sounds->Play(SoundType::DominoOnAddScoreInProfile);
}

void ScoreAnimation::SkipScoreAnimation() {
  if (_motion.IsPlaying()) {
    _motion.Kill();
    _appearMotion.Kill();
    _totalAnimator->Set("IsUp", false);
    // The count may not have begun yet, so the final score is written here. It has a value,
    // because only AddScore starts the motion.
    _total->SetText(std::to_string(*_currentScore));
    _totalParticles->Clear();
    _scoreAnimation->Fire("Hide");
    _sounds->Stop();
  }
}

void ScoreAnimation::SetScore(int score) {
  _currentScore = score;
  _total->SetText(std::to_string(score));
}

void ScoreAnimation::UpdateScore(int score) {
  // An equal score is left alone too, since AddScore may have stored it while the label is still
  // counting.
  if (!_currentScore || score < *_currentScore) {
    SetScore(score);
  }
}

}  // namespace client
