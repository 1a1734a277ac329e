/*
 * Plays a landing flash at a given pose, then destroys itself after a second.
 */
#include "tile_effect.h"

namespace client {

void TileEffect::Show(Type type, const Pose& pose) {
  // Indexed by Type, so the order must match the enum.
  static constexpr std::string_view Triggers[] = {"FirstTile", "TileConnection", "FinalTile", "TileEndScore"};
  constexpr float MaxSeconds = 1;
  SetPose(pose);
  _animator->Fire(Triggers[static_cast<std::size_t>(type)]);
  Play().Wait(MaxSeconds).Then([this] { Destroy(); });
}

}  // namespace client
