#pragma once

#include "players/collections/collection_pictures.h"

namespace client {

/// A smile over the face of a player. It comes, plays once and is gone.
class SmileAnimationPlayer : public Component {
 public:
  Task<> PlayAnimation(std::string smileId);
  bool IsLoaded() const { return _displayer->AnimationPlayer().GetNode().IsActive(); }

 private:
  Child<SmileAnimationDisplayer> _displayer{"displayer"};
};

}  // namespace client
