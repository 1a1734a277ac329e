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
  float range = _maxRatio - _minRatio;
  float fraction = range == 0 ? 0 : std::clamp((stageSize.x / stageSize.y - _minRatio) / range, 0.0f, 1.0f);
  SetBodyPosition(GetNode(), *_minRatioPosition + (*_maxRatioPosition - *_minRatioPosition) * fraction);
}

void FakeShadow::OnLateUpdate() {
  Vector position = (*_shadowedNode)->Find<Body>()->PoseInSpace().position;
  Vector fromLight = position - _light;
  float length = Length(fromLight);
  Vector shadowOffset = length > 1e-5f ? fromLight * (_distance / length) : Vector();
  SetBodyPosition(GetNode(), GetNode().Find<Body>()->ParentPose().Inverse()(position + shadowOffset));
}

}  // namespace client
