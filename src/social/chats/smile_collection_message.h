#pragma once

#include "engine/ui/controls.h"
#include "players/collections/collection_pictures.h"

namespace client {

/// A smile that somebody has sent. It plays once when it is new, and at a tap.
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

  Child<Button> _toggle{"toggle"};
  Child<SmileDisplayer> _smile{"smile"};
  Child<SmileAnimationDisplayer> _animation{"displayer"};
  std::string _smileId;
  bool _isNew = false;  // and has not been seen yet
};

}  // namespace client
