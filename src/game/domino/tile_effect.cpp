#include "tile_effect.h"

namespace client {

void TileEffect::Show(Type type, const Pose& pose) {
  static constexpr std::string_view Triggers[] = {"FirstTile", "TileConnection", "FinalTile", "TileEndScore"};
  constexpr float Longest = 1;
  SetPose(pose);
  _animator->Pull(Triggers[static_cast<std::size_t>(type)]);
  Play().Wait(Longest).Then([this] { Destroy(); });
}

}  // namespace client
