#pragma once

#include "client.h"
#include "engine/scene/space.h"

namespace client {

/// Places its body between two positions, depending on the aspect ratio of the screen:
///
///   <Body><AspectRatioPositioner leastRatio="0.45" leastAt="0 0 0" mostRatio="0.75" mostAt="0 -80 0"/></Body>
class AspectRatioPositioner : public Attachment {
 public:
  void OnEnable() override { UpdatePosition(); }

  void UpdatePosition();

 private:
  Setting<float> _minRatio{"leastRatio"};
  Setting<float> _maxRatio{"mostRatio"};
  Setting<Vector> _minRatioPosition{"leastAt"};
  Setting<Vector> _maxRatioPosition{"mostAt"};
};

/// Keeps its body behind another one, as seen from a light:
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
