#pragma once

#include <cstdint>
#include <string>
#include <utility>
#include <vector>

namespace core {

/// A random number generator. Generators with the same seed produce the same numbers.
class Random {
 public:
  Random();
  explicit Random(std::uint64_t seed) : _state(seed) {}

  int Integer(int min, int end);       // `end` is exclusive, but an empty range returns `min`
  float Number(float min, float max);  // `max` is inclusive

  template <class T>
  void Shuffle(std::vector<T>& values) {
    for (std::size_t remaining = values.size(); remaining > 1; --remaining) {
      std::swap(values[remaining - 1], values[Integer(0, static_cast<int>(remaining))]);
    }
  }

 private:
  std::uint64_t Next();

  std::uint64_t _state;
};

/// Returns a cryptographically random UUID, for example 0b5d8ab2-7c5e-4d55-9f0e-53e8c2a7f1d4.
std::string NewId();

}  // namespace core
