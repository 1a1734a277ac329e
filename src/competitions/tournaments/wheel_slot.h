#pragma once

#include "client.h"
#include "engine/scene/particles.h"

namespace client {

/// A slot on the wheel of fortune, which displays a prize.
class WheelSlot : public Component {
 public:
  void SetValue(int value);

  /// Makes the slot glow, to show that the player has won its prize.
  void ShowActiveSlotIndicator();

 private:
  Child<Text> _text{"text"};
  Child<Node> _indicator{"indicator"};
};

}  // namespace client
