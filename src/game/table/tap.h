#pragma once

namespace client {

/// How long a finger may be down, in seconds, to play the card or the tile that it touches without moving it.
inline constexpr double LongestTap = 0.3;

}  // namespace client
