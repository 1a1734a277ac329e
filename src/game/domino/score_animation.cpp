#include "score_animation.h"

#include "engine/scene/stage.h"
#include "services/sounds/sound_type.h"
#include "services/sounds/sounds_and_vibrations.h"

namespace client {

void ScoreAnimation::OnStart() { _scoreAnimation->GetNode().SetInFront(true); }

void ScoreAnimation::AddScore(int score, bool roundEnded, std::optional<int> serverTotal) {
  int previousScore = _currentScore.value_or(0);
  if (serverTotal && *serverTotal > previousScore + score) {
    LogError("Score de-sync! {0} + {1} ≠ {2}", previousScore, score, *serverTotal);
  }
  _currentScore = serverTotal.value_or(previousScore + score);
  _roundEndParticles->SetActive(roundEnded);
  _text->SetText("+" + std::to_string(score));
  Node& label = _scoreAnimation->GetNode();
  label.SetScale(1);
  label.SetPosition(FindOffsetToScreenCentre());
  _appearMotion = _scoreAnimation->Fire("Appear");
  _sounds->Play(SoundType::DominoOnAddScore);
  auto show = [this](std::int64_t number) { _targetScore->SetText(std::to_string(number)); };
  auto showRest = [this](std::int64_t number) { _text->SetText("+" + std::to_string(number)); };
  _motion.Kill();
  _motion = Play()
                .Wait(_delay)
                .Then(Move(label, {}, _duration, Ease::InQuad))
                .With(Scale(label, _finalScale, _duration, Ease::InQuad))
                .Then([this] { OnPointsArrived(); })
                .Then(AnimateInteger(*_currentScore - score, *_currentScore, _additionDuration, show))
                .With(AnimateInteger(score, 0, _additionDuration, showRest))
                .Then([this] { _target->Set("IsUp", false); });
}

/// Returns the offset from the score to the centre of the screen.
Point ScoreAnimation::FindOffsetToScreenCentre() const {
  Node& label = _scoreAnimation->GetNode();
  label.SetPosition({});
  const Node& root = GetStage().Root();
  draw::Transform toLocal = label.Parent()->ToStage().Inverse();
  return toLocal(root.ToStage()(root.Area().Centre())) - toLocal(label.ToStage()({}));
}

void ScoreAnimation::OnPointsArrived() {
  _target->Set("IsUp", true);
  _targetParticles->Play();
  _sounds->Play(SoundType::DominoOnAddScoreInProfile);
}

void ScoreAnimation::SkipScoreAnimation() {
  if (_motion.IsPlaying()) {
    _motion.Kill();
    _appearMotion.Kill();
    _target->Set("IsUp", false);
    _targetScore->SetText(std::to_string(*_currentScore));
    _targetParticles->Clear();
    _scoreAnimation->Fire("Hide");
    _sounds->Stop();
  }
}

void ScoreAnimation::SetScore(int score) {
  _currentScore = score;
  _targetScore->SetText(std::to_string(score));
}

void ScoreAnimation::UpdateScore(int score) {
  if (!_currentScore || score < *_currentScore) {
    SetScore(score);
  }
}

}  // namespace client
