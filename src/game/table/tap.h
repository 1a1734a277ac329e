#pragma once

namespace client {

/// The maximum duration, in seconds, of a tap that plays a card or a tile.
inline constexpr double MaxTapSeconds = 0.3;

}  // namespace client
