/*
 * Damages a shared text at random and checks that whatever can still be read survives being
 * written and read again. Damage changes the global text in place, and Try passes it through Echo
 * twice, aborting if the two results differ. The sanitizer's death callback then saves that same
 * global, so the text must stay unchanged while it is being tried.
 */
#include "damage.h"

#include <sanitizer/common_interface_defs.h>

#include <cerrno>
#include <cstdio>
#include <fstream>
#include <random>

namespace damage {

namespace {

void DamageOnce(const std::vector<std::string>& others) {
  static const std::string Pieces[] = {"null",     "\\ud800",    "e999", "9223372036854775808",
                                       "\xf0\x9f", "{\"role\":", "[[[["};
  static const std::string Signs = "{}[]\",:\\-.0";
  // The end of the text is a valid position too, so an empty text can still grow. Sizes that reach
  // past the end are cut off by std::string.
  std::size_t begin = Below(text.size() + 1);
  std::size_t size = Below(8);
  switch (Below(5)) {
    case 0:
      text.erase(begin, size);
      break;
    case 1:
      text.replace(begin, size, Pieces[Below(std::size(Pieces))]);
      break;
    case 2:
      text.insert(begin, 1, Below(2) == 0 ? Signs[Below(Signs.size())] : static_cast<char>(Below(256)));
      break;
    case 3:
      if (std::size_t digit = text.find_first_of("0123456789", begin); digit != std::string::npos) {
        text[digit] = static_cast<char>('0' + Below(10));
      }
      break;
    case 4:
      const std::string& other = others[Below(others.size())];
      text.insert(begin, other, Below(other.size()), Below(64));
      break;
  }
}

// Initialising this constant registers the callback, so programs need no call of their own.
const bool leavesText = [] {
  __sanitizer_set_death_callback([] {
    std::string path = std::string(program_invocation_short_name) + ".damaged";
    std::ofstream(path, std::ios::binary) << text;
    std::fprintf(stderr, "What it has read is in %s.\n", path.c_str());
  });
  return true;
}();

}  // namespace

std::string text;

// The limit must be above zero because of the modulo, so Damage needs at least one other text and
// none of them empty.
std::size_t Below(std::size_t limit) {
  static std::mt19937_64 dice(std::random_device{}());
  return dice() % limit;
}

void Damage(const std::vector<std::string>& others) {
  // Starts at 0 to 3 and runs up to 4, which gives one to four rounds.
  for (std::size_t i = Below(4); i < 4; ++i) {
    DamageOnce(others);
  }
}

std::optional<std::string> Echo(const Subject& subject, const std::string& text, const json::Rule& reading,
                                const json::Rule& writing) {
  std::shared_ptr<void> value = subject.make();
  if (!json::ReadText(text, reading, *subject.type, value.get()).empty()) {
    return {};
  }
  json::Writer writer(writing);
  subject.type->write(writer, value.get());
  return writer.TakeText();
}

bool Try(const Subject& subject, const json::Rule& rule) {
  std::optional<std::string> written = Echo(subject, text, rule, rule);
  // Compares two written forms, as the damaged input may be formatted differently. A second
  // reading that fails gives none, which also differs and aborts.
  if (written && Echo(subject, *written, rule, rule) != written) {
    std::abort();
  }
  return written.has_value();
}

}  // namespace damage

/// Has the sanitizer tell of a call of abort, too. Memory that is free is kept for a short while only: every new page
/// costs more than what is tested.
extern "C" const char* __asan_default_options() { return "handle_abort=1:quarantine_size_mb=4"; }
