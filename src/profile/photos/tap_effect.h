#pragma once

#include "client.h"
#include "engine/scene/animator.h"

namespace client {

class SoundsAndVibrations;

/// A heart that flies up where the player double-taps a photo.
class TapEffect : public Component {
 public:
  void OnStart() override;

 private:
  Inject<SoundsAndVibrations> _sounds;
  Child<Animator> _animator{"animator"};
};

}  // namespace client
