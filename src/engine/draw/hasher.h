#pragma once

#include <array>
#include <bit>
#include <cstdint>

namespace draw {

/// Computes fast hashes to tell whether things look the same. Collisions are rare enough to be ignored.
class Hasher {
 public:
  Hasher& operator<<(std::uint32_t value) {
    _value = (std::rotl(_value, 25) ^ value) * Factor;
    return *this;
  }
  Hasher& operator<<(std::uint64_t value) {
    std::uint64_t mixed = std::rotl(_value, 25) ^ value;
    _value = (mixed ^ mixed >> 32) * Factor;  // a product alone would not carry the upper bits into the lower ones
    return *this;
  }
  Hasher& operator<<(float value) { return *this << std::bit_cast<std::uint32_t>(value); }

  /// Adds an object, which must not have any padding between its members.
  template <class T>
    requires(sizeof(T) % sizeof(std::uint64_t) == 0)
  Hasher& operator<<(const T& object) {
    for (std::uint64_t word : std::bit_cast<std::array<std::uint64_t, sizeof(T) / sizeof(std::uint64_t)>>(object)) {
      *this << word;
    }
    return *this;
  }

  /// Returns a 32-bit hash of an id and a version.
  static std::uint32_t Hash32(std::uint64_t id, std::uint32_t version) {
    Hasher hasher;
    hasher << id << version;
    return static_cast<std::uint32_t>(hasher.Value() >> 32);  // the upper half depends on more bits than the lower
  }

  std::uint64_t Value() const { return _value; }

 private:
  static constexpr std::uint64_t Factor = 0x9E3779B97F4A7C15;

  std::uint64_t _value = 1;
};

}  // namespace draw
