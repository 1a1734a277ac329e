#pragma once

#include "client.h"
#include "engine/scene/graphics.h"

namespace client {

/// One place on a reel.
class LeagueReelPositionComponent : public Component {
 public:
  float Height() const { return GetNode().Size(scene::Height); }
  void SetPosition(std::string_view position) { _position->SetText(position); }

 private:
  Child<Text> _position{"position"};
};

}  // namespace client
