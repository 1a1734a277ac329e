#pragma once

#include "client.h"
#include "engine/scene/animator.h"
#include "engine/scene/space.h"

namespace client {

/// A short flash where a tile lands.
class TileEffect : public Body {
 public:
  enum class Type { FirstTile, TileConnection, FinalTile, TileEndScore };

  void Show(Type type, const Pose& pose);

 private:
  Child<Animator> _animator{"animator"};
};

}  // namespace client
