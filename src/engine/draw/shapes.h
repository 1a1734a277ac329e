#pragma once

#include <cstdint>

namespace draw {

/// Is added to the shape of an emoji that is a picture of a thing, not a letter among others.
constexpr std::uint32_t PictureShape = 1u << 31;

}  // namespace draw
