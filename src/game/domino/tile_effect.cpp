#include "tile_effect.h"

namespace client {

void TileEffect::Show(Type type, const Pose& pose) {
  static constexpr std::string_view triggers[] = {"FirstTile", "TileConnection", "FinalTile", "TileEndScore"};
  constexpr float longest = 1;
  SetPose(pose);
  _animator->Pull(triggers[static_cast<std::size_t>(type)]);
  Play().Wait(longest).Then([this] { Destroy(); });
}

}  // namespace client
