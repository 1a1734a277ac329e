#pragma once

#include "client.h"
#include "engine/scene/space.h"

namespace client {

/// Puts its body between two places, by how wide the screen is to its height:
///
///   <Body><AspectRatioPositioner leastRatio="0.45" leastAt="0 0 0" mostRatio="0.75" mostAt="0 -80 0"/></Body>
class AspectRatioPositioner : public Attachment {
 public:
  void OnEnable() override { UpdatePosition(); }

  void UpdatePosition();

 private:
  Setting<float> _leastRatio{"leastRatio"};
  Setting<float> _mostRatio{"mostRatio"};
  Setting<Vector> _leastAt{"leastAt"};
  Setting<Vector> _mostAt{"mostAt"};
};

/// Keeps its body on the far side of another one, as seen from a point in space, where a light may be.
///
///   <Body><FakeShadow body="card" light="0 -900 600" distance="20"/></Body>
class FakeShadow : public Attachment {
 public:
  void OnLateUpdate() override;

 private:
  Setting<Node*> _of{"body"};
  Setting<Vector> _light{"light"};
  Setting<float> _distance{"distance"};
};

}  // namespace client
