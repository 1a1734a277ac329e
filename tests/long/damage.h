#pragma once

#include <chrono>
#include <cstdlib>
#include <memory>
#include <string>
#include <vector>

#include "engine/json/json.h"

/// For programs that read damaged texts for as many seconds as they are told. A fault ends them and leaves the text in
/// a file.
namespace damage {

/// That is being read.
extern std::string text;

std::size_t Below(std::size_t limit);  // at random

/// Damages the text in up to four places, also with pieces of others.
void Damage(const std::vector<std::string>& others);

/// A type by itself, so that a hundred of them are compiled quickly.
struct Subject {
  const json::Type* type;
  std::shared_ptr<void> (*make)();
};

template <class T>
constexpr Subject SubjectOf{&json::TypeOf<T>, [] { return std::shared_ptr<void>(new T()); }};

/// What is written of a text that was read, or none if that is impossible.
std::optional<std::string> Echo(const Subject& subject, const std::string& text, const json::Rule& reading,
                                const json::Rule& writing);

/// Whether the text can be read. What is written of it can then be read, too, and is written the same.
bool Try(const Subject& subject, const json::Rule& rule);

/// Calls `round` again and again. Returns how often.
template <class F>
int RunFor(const char* seconds, F round) {
  int count = 0;
  for (auto end = std::chrono::steady_clock::now() + std::chrono::seconds(std::atoi(seconds));
       std::chrono::steady_clock::now() < end; ++count) {
    round(static_cast<std::size_t>(count));
  }
  return count;
}

}  // namespace damage
