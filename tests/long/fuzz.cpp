/*
 * Damages a shared input and checks that what can be read from it stays the same when it is
 * written and read again. Mutate() changes the global `text` in place and CheckRoundTrip() reads
 * it, so the two work together only through that variable. The random numbers differ in each run
 * and no seed is kept, so a failing input is preserved by the death callback, which writes `text`
 * to a file.
 */
#include "fuzz.h"

#include <sanitizer/common_interface_defs.h>

#include <cerrno>
#include <cstdio>
#include <fstream>
#include <random>

namespace fuzz {

namespace {

// `others` and its strings must not be empty, because RandomBelow(0) would divide by zero. `begin`
// may equal the length of the text, which erase, replace and insert accept as its end, and a
// `size` that reaches too far is cut off.
void MutateOnce(const std::vector<std::string>& others) {
  static const std::string Pieces[] = {"null",     "\\ud800",    "e999", "9223372036854775808",
                                       "\xf0\x9f", "{\"role\":", "[[[["};
  static const std::string Punctuation = "{}[]\",:\\-.0";
  std::size_t begin = RandomBelow(text.size() + 1);
  std::size_t size = RandomBelow(8);
  switch (RandomBelow(5)) {
    case 0:
      text.erase(begin, size);
      break;
    case 1:
      text.replace(begin, size, Pieces[RandomBelow(std::size(Pieces))]);
      break;
    case 2:
      text.insert(
          begin, 1,
          RandomBelow(2) == 0 ? Punctuation[RandomBelow(Punctuation.size())] : static_cast<char>(RandomBelow(256)));
      break;
    case 3:
      if (std::size_t digit = text.find_first_of("0123456789", begin); digit != std::string::npos) {
        text[digit] = static_cast<char>('0' + RandomBelow(10));
      }
      break;
    case 4:
      const std::string& other = others[RandomBelow(others.size())];
      text.insert(begin, other, RandomBelow(other.size()), RandomBelow(64));
      break;
  }
}

const bool savesTextOnCrash = [] {
  __sanitizer_set_death_callback([] {
    std::string path = std::string(program_invocation_short_name) + ".damaged";
    std::ofstream(path, std::ios::binary) << text;
    std::fprintf(stderr, "The input is in %s.\n", path.c_str());
  });
  return true;
}();

}  // namespace

std::string text;

std::size_t RandomBelow(std::size_t limit) {
  static std::mt19937_64 generator(std::random_device{}());
  return generator() % limit;
}

void Mutate(const std::vector<std::string>& others) {
  // A start at 0 gives four changes, a start at 3 gives one.
  for (std::size_t i = RandomBelow(4); i < 4; ++i) {
    MutateOnce(others);
  }
}

std::optional<std::string> RoundTrip(const RecordType& recordType, const std::string& text,
                                     const json::Options& readOptions, const json::Options& writeOptions) {
  std::shared_ptr<void> value = recordType.make();
  if (!json::ReadText(text, readOptions, *recordType.type, value.get()).empty()) {
    return {};
  }
  json::Writer writer(writeOptions);
  recordType.type->write(writer, value.get());
  return writer.TakeText();
}

bool CheckRoundTrip(const RecordType& recordType, const json::Options& options) {
  std::optional<std::string> written = RoundTrip(recordType, text, options, options);
  // Compares two written texts instead of the input, whose spacing may differ from the writer's.
  // If the written text can't be read again, the empty result differs as well.
  if (written && RoundTrip(recordType, *written, options, options) != written) {
    std::abort();
  }
  return written.has_value();
}

}  // namespace fuzz

/// Makes the sanitizer report calls to abort() as well. The small quarantine lets freed memory be reused soon, because
/// each new page costs more time than the code under test.
extern "C" const char* __asan_default_options() { return "handle_abort=1:quarantine_size_mb=4"; }
