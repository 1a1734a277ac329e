#pragma once

#include "players/collections/collection_pictures.h"

namespace client {

/// Plays an animated emoji once over a player's avatar, then destroys itself.
class SmileAnimationPlayer : public Component {
 public:
  Task<> PlayAnimation(std::string smileId);

  /// The displayer activates the node of the animation as soon as its data has arrived.
  bool IsLoaded() const { return _displayer->AnimationPlayer().GetNode().IsActive(); }

 private:
  void DestroyOtherSmiles() const;

  Child<SmileAnimationDisplayer> _displayer{"displayer"};
};

}  // namespace client
