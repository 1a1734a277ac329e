#pragma once

#include <cstdint>
#include <string>
#include <utility>
#include <vector>

namespace core {

/// Random numbers. Two generators with the same seed give the same ones.
class Random {
 public:
  Random();
  explicit Random(std::uint64_t seed) : _state(seed) {}

  int Integer(int least, int end);        // below `end`
  float Number(float least, float most);  // both may come

  template <class T>
  void Shuffle(std::vector<T>& values) {
    for (std::size_t left = values.size(); left > 1; --left) {
      std::swap(values[left - 1], values[Integer(0, static_cast<int>(left))]);
    }
  }

 private:
  std::uint64_t Next();

  std::uint64_t _state;
};

/// 128 bits that nobody can guess, as 0b5d8ab2-7c5e-4d55-9f0e-53e8c2a7f1d4.
std::string NewId();

}  // namespace core
