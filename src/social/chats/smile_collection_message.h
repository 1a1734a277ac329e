#pragma once

#include "engine/ui/controls.h"
#include "players/collections/collection_pictures.h"

namespace client {

/// An emoji in a chat. Its animation plays once when the message is new, and each time the emoji is tapped.
class SmileCollectionMessage : public Component {
 public:
  SmileCollectionMessage();

  void SetReaction(const std::string& smileId, bool isNew);
  void Toggle();

  void OnEnable() override { PlayIfNew(); }
  void OnDisable() override { ShowPreview(); }

 private:
  void PlayIfNew();
  Task<> PlayAnimation();
  void ShowPreview();

  Child<Button> _toggleButton{"toggle"};
  Child<SmileDisplayer> _smile{"smile"};
  Child<SmileAnimationDisplayer> _animation{"displayer"};
  std::string _smileId;
  bool _isNew = false;  // the animation has not been played yet
};

}  // namespace client
