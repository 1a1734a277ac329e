#pragma once

#include "client.h"
#include "engine/scene/particles.h"

namespace client {

/// A prize on the wheel.
class WheelSlot : public Component {
 public:
  void SetValue(int value);

  /// Starts a pulsing glow.
  void ShowActiveSlotIndicator();

 private:
  Child<Text> _text{"text"};
  Child<Node> _indicator{"indicator"};
};

}  // namespace client
