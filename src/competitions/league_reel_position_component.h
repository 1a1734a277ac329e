#pragma once

#include "client.h"
#include "engine/scene/graphics.h"

namespace client {

/// A number on the rolling reel that shows how the player's place in the league or tournament has changed.
class LeagueReelPositionComponent : public Component {
 public:
  float Height() const { return GetNode().Size(scene::Height); }
  void SetPosition(std::string_view position) { _position->SetText(position); }

 private:
  Child<Text> _position{"position"};
};

}  // namespace client
