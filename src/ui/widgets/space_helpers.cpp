/*
 * Positions bodies by changing only the position in their pose. The aspect ratio is read when
 * UpdatePosition runs, while the shadow is placed again in each late update.
 */
#include "space_helpers.h"

#include "engine/scene/stage.h"

namespace client {

namespace {

void SetBodyPosition(const Node& node, Vector position) {
  Body& body = *node.Find<Body>();
  Pose pose = body.GetPose();
  pose.position = position;
  body.SetPose(pose);
}

}  // namespace

void AspectRatioPositioner::UpdatePosition() {
  Point stageSize = GetStage().Root().Size();
  float aspectRatio = stageSize.x / stageSize.y;
  float range = _maxRatio - _minRatio;
  // Equal ratios would divide by zero, so they give the minimum position. With ratios 0.45 and
  // 0.75, a 1080 x 1800 stage has the ratio 0.6 and gets the fraction 0.5.
  float fraction = range == 0 ? 0 : std::clamp((aspectRatio - _minRatio) / range, 0.0f, 1.0f);
  SetBodyPosition(GetNode(), *_minRatioPosition + (*_maxRatioPosition - *_minRatioPosition) * fraction);
}

void FakeShadow::OnLateUpdate() {
  constexpr float MinLength = 1e-5f;  // the direction of shorter vectors is unreliable
  Vector position = (*_shadowedNode)->Find<Body>()->WorldPose().position;
  Vector fromLight = position - _light;
  float length = Length(fromLight);
  Vector shadowOffset = length > MinLength ? fromLight * (_distance / length) : Vector();
  // The sum is in world space, so the inverse of the parent's pose converts it to the local space
  // of this body.
  SetBodyPosition(GetNode(), GetNode().Find<Body>()->ParentPose().Inverse()(position + shadowOffset));
}

}  // namespace client
