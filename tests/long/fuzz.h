#pragma once

#include <chrono>
#include <cstdlib>
#include <memory>
#include <string>
#include <vector>

#include "engine/json/json.h"

/// Helpers for fuzzers, which read damaged data. If a fuzzer crashes, it saves the data to a file.
namespace fuzz {

/// The data that is being read.
extern std::string text;

std::size_t RandomBelow(std::size_t limit);

/// Damages `text` in one to four places, sometimes with pieces of `others`.
void Mutate(const std::vector<std::string>& others);

/// Erases the type of a record, so that a hundred of them compile quickly.
struct RecordType {
  const json::Type* type;
  std::shared_ptr<void> (*make)();
};

template <class T>
constexpr RecordType RecordTypeOf{&json::TypeOf<T>, [] { return std::shared_ptr<void>(new T()); }};

/// Reads `text` into a record and writes it again. Returns nothing if it can't be read.
std::optional<std::string> RoundTrip(const RecordType& recordType, const std::string& text,
                                     const json::Options& readOptions, const json::Options& writeOptions);

/// Returns true if `text` can be read. Aborts if the result changes when it is written and read again.
bool CheckRoundTrip(const RecordType& recordType, const json::Options& options);

/// Calls `round` repeatedly for `seconds`. Returns the number of calls.
template <class F>
int RunFor(const char* seconds, F round) {
  int count = 0;
  for (auto end = std::chrono::steady_clock::now() + std::chrono::seconds(std::atoi(seconds));
       std::chrono::steady_clock::now() < end; ++count) {
    round(static_cast<std::size_t>(count));
  }
  return count;
}

}  // namespace fuzz
