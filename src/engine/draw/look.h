#pragma once

#include <array>
#include <bit>
#include <cstdint>
#include <type_traits>

#include "canvas.h"

namespace draw {

/// A number that is the same for what looks the same, and as good as never for anything else.
class Look {
 public:
  Look& operator<<(std::uint32_t part) {
    _value = (std::rotl(_value, 25) ^ part) * Factor;
    return *this;
  }
  Look& operator<<(std::uint64_t part) {
    std::uint64_t mixed = std::rotl(_value, 25) ^ part;
    _value = (mixed ^ mixed >> 32) * Factor;
    return *this;
  }
  Look& operator<<(float part) { return *this << std::bit_cast<std::uint32_t>(part); }
  Look& operator<<(Point part) { return *this << part.x << part.y; }
  Look& operator<<(Colour part) { return *this << part.r << part.g << part.b << part.a; }

  /// A short number for something that is known by these two.
  static std::uint32_t Of(std::uint64_t id, std::uint32_t version) {
    Look look;
    look << id << version;
    return static_cast<std::uint32_t>(look.Value() >> 32);
  }

  /// Anything that has no gaps between its members.
  template <class T>
  void Add(const T& whole) {
    for (std::uint64_t part : std::bit_cast<std::array<std::uint64_t, sizeof(T) / sizeof(std::uint64_t)>>(whole)) {
      *this << part;
    }
  }

  std::uint64_t Value() const { return _value; }

 private:
  static constexpr std::uint64_t Factor = 0x9E3779B97F4A7C15;

  std::uint64_t _value = 1;
};

}  // namespace draw
