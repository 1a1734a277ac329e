#pragma once

#include "client.h"
#include "engine/scene/graphics.h"
#include "engine/scene/space.h"

namespace client {

/// The pip sum of a tile that was left in a hand at the end of a round.
class TileSum : public Body {
 public:
  void SetSum(int sum, Colour colour) {
    _sum->SetText(std::to_string(sum));
    _box->SetFill(colour);
  }

 private:
  Child<Box> _box{"box"};
  Child<Text> _sum{"sum"};
};

}  // namespace client
