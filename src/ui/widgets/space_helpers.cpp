#include "space_helpers.h"

#include "engine/scene/stage.h"

namespace client {

namespace {

void MoveTo(const Node& node, Vector place) {
  Body& body = *node.Find<Body>();
  Pose pose = body.GetPose();
  pose.position = place;
  body.SetPose(pose);
}

}  // namespace

void AspectRatioPositioner::UpdatePosition() {
  Point screen = GetStage().Root().Size();
  float range = _mostRatio - _leastRatio;
  float share = range == 0 ? 0 : std::clamp((screen.x / screen.y - _leastRatio) / range, 0.0f, 1.0f);
  MoveTo(GetNode(), *_leastAt + (*_mostAt - *_leastAt) * share);
}

void FakeShadow::OnLateUpdate() {
  Vector place = (*_of)->Find<Body>()->ToSpace().position;
  Vector way = place - _light;
  float length = Length(way);
  Vector behind = length > 1e-5f ? way * (_distance / length) : Vector();
  MoveTo(GetNode(), GetNode().Find<Body>()->Around().Inverse()(place + behind));
}

}  // namespace client
