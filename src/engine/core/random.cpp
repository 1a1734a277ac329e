/*
 * Offers repeatable and unpredictable randomness. Random computes its sequence from a 64-bit
 * state, and each Integer or Number call advances it by one step, so equal seeds give equal
 * results only if the calls come in the same order. NewId bypasses this state and asks System.
 */
#include "random.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>

#include "system.h"

namespace core {

Random::Random() : Random(System::Get().RandomNumber()) {}

/// Implements SplitMix64.
std::uint64_t Random::Next() {
  _state += 0x9E3779B97F4A7C15;
  std::uint64_t mixed = (_state ^ _state >> 30) * 0xBF58476D1CE4E5B9;
  mixed = (mixed ^ mixed >> 27) * 0x94D049BB133111EB;
  return mixed ^ mixed >> 31;
}

int Random::Integer(int min, int end) {
  // Subtracts in 64 bits, because the range may exceed an int. The minimum of 1 avoids a modulo by
  // zero: Integer(5, 5) returns 5 + 0.
  auto count = static_cast<std::uint64_t>(std::max(std::int64_t{end} - min, std::int64_t{1}));
  return static_cast<int>(min + static_cast<std::int64_t>(Next() % count));
}

float Random::Number(float min, float max) {
  constexpr int Max24BitNumber = (1 << 24) - 1;  // a float has 24 significant bits
  // Keeps the upper 24 of 64 bits, which a float represents exactly.
  auto randomBits = static_cast<float>(Next() >> 40);
  return std::lerp(min, max, randomBits / Max24BitNumber);
}

std::string NewId() {
  constexpr std::uint64_t VersionMask = 0xF000, RandomVersion = 0x4000;
  constexpr std::uint64_t VariantMask = 3ULL << 62, StandardVariant = 1ULL << 63;
  std::uint64_t high = (System::Get().RandomNumber() & ~VersionMask) | RandomVersion;
  std::uint64_t low = (System::Get().RandomNumber() & ~VariantMask) | StandardVariant;
  return fmt::format("{:08x}-{:04x}-{:04x}-{:04x}-{:012x}", high >> 32, high >> 16 & 0xFFFF, high & 0xFFFF, low >> 48,
                     low & 0xFFFFFFFFFFFF);
}

}  // namespace core
