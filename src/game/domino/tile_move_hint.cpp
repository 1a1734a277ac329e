/*
 * Places a hint and updates its score label, whose scale and rotation are derived from the hint's
 * own pose.
 */
#include "tile_move_hint.h"

namespace client {

void TileMoveHint::SetScore(int score) {
  _score->SetActive(score >= 1);
  _scoreText->SetText(std::to_string(score));
}

void TileMoveHint::SetPosition(const Pose& pose) {
  constexpr float MinScoreScale = 0.75f;
  SetPose(pose);
  float scoreScale = std::max(pose.scale, MinScoreScale);
  // Dividing cancels the scale inherited from the hint: at 0.5, the label gets 0.75 / 0.5 = 1.5.
  _score->SetScale(scoreScale / pose.scale);
  Vector right = pose.rotation({1, 0, 0});
  float uprightAngle = std::atan2(-right.y, right.x);
  _score->SetRotation(uprightAngle * 180 / std::numbers::pi_v<float>);
}

void TileMoveHint::SetHighlighted(bool isHighlighted) { _animator->Set("Highlighted", isHighlighted); }

}  // namespace client
