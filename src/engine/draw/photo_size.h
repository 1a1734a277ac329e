#pragma once

#include <cstddef>
#include <span>

namespace draw {

/// Whether Picture::DecodePhoto refuses a photo for its size alone.
bool IsPhotoTooLarge(std::span<const std::byte> bytes);

}  // namespace draw
