#pragma once

#include <cstddef>
#include <span>

namespace draw {

/// Returns true if Picture::DecodePhoto rejects a photo only because of its size.
bool IsPhotoTooLarge(std::span<const std::byte> bytes);

}  // namespace draw
