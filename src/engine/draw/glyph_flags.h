#pragma once

#include <cstdint>

namespace draw {

/// Set in the id of an emoji glyph if its text consists of emoji only, so that a picture may replace it.
constexpr std::uint32_t PictureGlyphFlag = 1u << 31;

}  // namespace draw
