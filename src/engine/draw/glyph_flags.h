#pragma once

#include <cstdint>

namespace draw {

/// This flag in a glyph id marks an emoji in text that consists entirely of emoji. Only such emoji are replaced by
/// pictures.
constexpr std::uint32_t EmojiOnlyTextFlag = 1u << 31;

}  // namespace draw
