// Reads damaged JSON, and checks that every value that can be read survives a round trip. Usage: json_fuzz SECONDS

#include <cstdio>

#include "fuzz.h"
#include "tests/engine/json/samples.h"

using namespace json;
using fuzz::RecordTypeOf;
using fuzz::text;

namespace {

struct Text {
  std::string Words;

  JSON(Words)
};

/// Has the kinds of members that are missing from the samples.
struct Everything {
  // The same member serves twice: it is written by name, and ChosenBy reads it to decide about
  // Chosen, so damage to this one value reaches both. Found has no such partner.
  samples::Role Role = samples::Role::Passer;
  std::variant<Text, samples::Timer> Chosen;
  std::variant<Text, samples::Timer> Found;
  std::map<samples::Role, std::optional<Date>> Dates = {{samples::Role::Taker, Date()}};
  std::map<int, Raw> Rest = {{-5, {"[1,{}]"}}};
  std::vector<double> Numbers = {0.1, -1e300};
  // Stays empty by default, because an element here would construct another Everything without
  // end. main adds two to the outermost one, which gives two levels.
  std::vector<Everything> Inner;

  JSON(As<ByName>(Role), ChosenBy(Role, Chosen), Found, Dates, Rest, Numbers, Inner)
};

constexpr Options Unusual{.writesNulls = false, .escapes = Escapes::Ascii, .isIndented = true};

}  // namespace

int main(int, char** arguments) {
  Everything everything;
  everything.Inner.resize(2);
  const std::vector<std::string> texts = {ToText(everything, HubPayloads), ToText(samples::MakeProfile(), HubPayloads),
                                          ToText(samples::MakeRoomUpdate(), HubPayloads)};
  int readable = 0;
  int count = fuzz::RunFor(arguments[1], [&](std::size_t round) {
    // Begins again from a whole text, so damage does not pile up. With three texts, round 4 takes
    // texts[1].
    text = texts[round % texts.size()];
    fuzz::Mutate(texts);
    // Five options times three types make the 15 ways printed at the end.
    for (const Options& options : {RestResponses, RestRequests, HubPayloads, Plain, Unusual}) {
      for (const fuzz::RecordType& recordType :
           {RecordTypeOf<Everything>, RecordTypeOf<samples::Profile>, RecordTypeOf<samples::RoomUpdate>}) {
        readable += fuzz::CheckRoundTrip(recordType, options);
      }
    }
    // Wraps the damaged bytes as the content of one JSON string. Whatever they are, this must be
    // readable, so a failure aborts here, while above it is merely not counted.
    text = ToText(text, Plain);
    if (!fuzz::CheckRoundTrip(RecordTypeOf<std::string>, Plain)) {
      std::abort();
    }
  });
  std::printf("%d damaged texts, each read in 15 ways: %d reads succeeded\n", count, readable);
}
