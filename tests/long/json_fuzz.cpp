// Reads damaged texts for as many seconds as it is told. What can be read has to come back the same once written.

#include <cstdio>

#include "damage.h"
#include "tests/engine/json/samples.h"

using namespace json;
using damage::SubjectOf;
using damage::text;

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

}  // namespace

int main(int, char** arguments) {
  Everything everything;
  everything.Inner.resize(2);
  const std::vector<std::string> texts = {ToText(everything, HubPayloads), ToText(samples::MakeProfile(), HubPayloads),
                                          ToText(samples::MakeRoomUpdate(), HubPayloads)};
  int readable = 0;
  int count = damage::RunFor(arguments[1], [&](std::size_t round) {
    text = texts[round % texts.size()];
    damage::Damage(texts);
    for (const Rule& rule : {RestAnswers, RestBodies, HubPayloads, Plain, Unusual}) {
      for (const damage::Subject& subject :
           {SubjectOf<Everything>, SubjectOf<samples::Profile>, SubjectOf<samples::RoomUpdate>}) {
        readable += damage::Try(subject, rule);
      }
    }
    text = ToText(text, Plain);
    if (!damage::Try(SubjectOf<std::string>, Plain)) {
      std::abort();
    }
  });
  std::printf("%d damaged texts, each read in 15 ways: %d times with success\n", count, readable);
}
