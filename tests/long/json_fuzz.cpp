// Reads damaged texts for as many seconds as it is told. What can be read has to come back the same once written.

#include <sanitizer/common_interface_defs.h>

#include <chrono>
#include <cstdio>
#include <cstdlib>
#include <random>

#include "tests/engine/json/samples.h"

using namespace json;

namespace {

struct Text {
  std::string Words;

  JSON(Words)
};

/// Has what the records of the game lack.
struct Everything {
  samples::Role Role = samples::Role::Passer;
  std::variant<Text, samples::Timer> Chosen;
  std::variant<Text, samples::Timer> Found;
  std::map<samples::Role, std::optional<Date>> Dates = {{samples::Role::Taker, Date()}};
  std::map<int, Raw> Rest = {{-5, {"[1,{}]"}}};
  std::vector<double> Numbers = {0.1, -1e300};
  std::vector<Everything> Inner;

  JSON(As<ByName>(Role), ChosenBy(Role, Chosen), Found, Dates, Rest, Numbers, Inner)
};

constexpr Rule Unusual{.writesNulls = false, .escapes = Escapes::Ascii, .indents = true};

std::mt19937_64 dice(std::random_device{}());
std::string text;

std::size_t Below(std::size_t limit) { return dice() % limit; }

void Damage(const std::vector<std::string>& texts) {
  static const std::string Pieces[] = {"null",     "\\ud800",    "e999", "9223372036854775808",
                                       "\xf0\x9f", "{\"role\":", "[[[["};
  static const std::string Signs = "{}[]\",:\\-.0";
  std::size_t begin = Below(text.size() + 1);
  std::size_t size = Below(8);
  switch (Below(4)) {
    case 0:
      text.erase(begin, size);
      break;
    case 1:
      text.replace(begin, size, Pieces[Below(std::size(Pieces))]);
      break;
    case 2:
      text.insert(begin, 1, Below(2) == 0 ? Signs[Below(Signs.size())] : static_cast<char>(dice()));
      break;
    case 3:
      const std::string& other = texts[Below(texts.size())];
      text.insert(begin, other, Below(other.size()), Below(64));
      break;
  }
}

/// Whether the text can be read. What is written of it can then be read, too, and is written the same.
template <class T>
bool Try(const Rule& rule) {
  auto first = FromText<T>(text, rule);
  if (!first) {
    return false;
  }
  std::string written = ToText(*first, rule);
  auto second = FromText<T>(written, rule);
  if (!second || ToText(*second, rule) != written) {
    std::abort();
  }
  return true;
}

}  // namespace

/// Has the sanitizer tell of a call of abort, too.
extern "C" const char* __asan_default_options() { return "handle_abort=1"; }

int main(int, char** arguments) {
  __sanitizer_set_death_callback([] { std::fprintf(stderr, "%s\n", text.c_str()); });
  auto end = std::chrono::steady_clock::now() + std::chrono::seconds(std::atoi(arguments[1]));

  Everything everything;
  everything.Inner.resize(2);
  const std::vector<std::string> texts = {ToText(everything, HubPayloads), ToText(samples::MakeProfile(), HubPayloads),
                                          ToText(samples::MakeRoomUpdate(), HubPayloads)};
  int count = 0;
  int readable = 0;
  for (; std::chrono::steady_clock::now() < end; ++count) {
    text = texts[count % texts.size()];
    for (std::size_t i = Below(4); i < 4; ++i) {
      Damage(texts);
    }
    for (const Rule& rule : {RestAnswers, RestBodies, HubPayloads, Plain, Unusual}) {
      readable += Try<Everything>(rule) + Try<samples::Profile>(rule) + Try<samples::RoomUpdate>(rule);
    }
    text = ToText(text, Plain);
    if (!Try<std::string>(Plain)) {
      std::abort();
    }
  }
  std::printf("%d damaged texts, each read in 15 ways: %d times with success\n", count, readable);
}
