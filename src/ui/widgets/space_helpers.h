#pragma once

#include "client.h"
#include "engine/scene/space.h"

namespace client {

/// Moves its body to a position that depends on the aspect ratio of the screen. Interpolates between two positions:
///
///   <Body><AspectRatioPositioner minRatio="0.45" minPosition="0 0 0" maxRatio="0.75" maxPosition="0 -80 0"/></Body>
class AspectRatioPositioner : public Attachment {
 public:
  void OnEnable() override { UpdatePosition(); }

  void UpdatePosition();

 private:
  Setting<float> _minRatio{"minRatio"};
  Setting<float> _maxRatio{"maxRatio"};
  Setting<Vector> _minRatioPosition{"minPosition"};
  Setting<Vector> _maxRatioPosition{"maxPosition"};
};

/// Keeps its body behind another body as seen from a light, so that it looks like that body's shadow:
///
///   <Body><FakeShadow body="card" light="0 -900 600" distance="20"/></Body>
class FakeShadow : public Attachment {
 public:
  void OnLateUpdate() override;

 private:
  Setting<Node*> _shadowedNode{"body"};
  Setting<Vector> _light{"light"};
  Setting<float> _distance{"distance"};
};

}  // namespace client
