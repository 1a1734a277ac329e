#pragma once

#include "client.h"
#include "engine/scene/graphics.h"

namespace client {

/// A row of a reel, with a place in the league or the tournament.
class LeagueReelPositionComponent : public Component {
 public:
  float Height() const { return GetNode().Size(scene::Height); }
  void SetPosition(std::string_view position) { _position->SetText(position); }

 private:
  Child<Text> _position{"position"};
};

}  // namespace client
