/*
 * Checks reading and writing of JSON, mostly by round trips: a value is wrapped in a record with
 * one member, read with one set of options and written with another. The resulting text, or the
 * read error in its place, is compared with a table entry, so good and bad input share the same
 * kind of table. The later tests use small records of their own to cover naming, layout, depth,
 * inheritance, variants, converters and the position given in errors. The records in samples.h
 * serve as a larger nested case.
 */
#include <gtest/gtest.h>

#include <cstdlib>
#include <map>
#include <unordered_map>

#include "engine/json/json.h"
#include "samples.h"

using namespace json;

namespace {

// The tables rely on the numbers: A is 0, which is also the fallback for unknown input under
// RestResponses, and B is 1.
enum class Letter { A, B };
// Unlike Letter, this one has an Unknown value, and the RestResponses case for "Sticker" expects
// that value, 2, and not 0.
enum class Chat { Text, Reaction, Unknown };
// Has a negative value and a wide gap, so a name lookup that used the number as an index from zero
// would fail on it.
enum class Border { Low = -1, High = 126 };
enum class Currency { Chips, Tickets };

// Gives Chips a name in JSON that differs from its declaration. The HubPayloads cases expect
// "chip" for it, while Tickets keeps its declared name.
constexpr std::string_view WireName(Currency currency) { return currency == Currency::Chips ? "chip" : ""; }

/// Holds one value, to test its type in isolation.
template <class T>
struct Box {
  T Value{};

  JSON(Value)
};

/// Reads a value and writes it again. Returns the result or the read error.
template <class T>
std::string RoundTrip(const std::string& value, const Options& readOptions, const Options& writeOptions) {
  // The prefix {"value": is 9 bytes long, so the value starts at byte 9. That is why most expected
  // errors below name this position.
  auto box = FromText<Box<T>>("{\"value\":" + value + "}", readOptions);
  if (!box) {
    return box.error;
  }
  std::string text = ToText(*box, writeOptions);
  // Cuts off the 9 characters before the value and the closing brace: of the 14 characters in
  // {"value":true}, 14 - 10 = 4 remain. This needs write options that neither indent nor leave out
  // the member, as substr throws when the text is shorter than 9 characters.
  return text.substr(9, text.size() - 10);
}

struct EchoCase {
  // Points to one instance of RoundTrip, which lets a single table mix cases of different types.
  std::string (*echo)(const std::string& value, const Options& readOptions, const Options& writeOptions);
  std::string value;
  std::string result;
};

void Check(std::initializer_list<EchoCase> cases, const Options& readOptions, const Options& writeOptions) {
  for (const EchoCase& c : cases) {
    // Prints the input on failure, because all cases of a table fail on this same line.
    EXPECT_EQ(c.echo(c.value, readOptions, writeOptions), c.result) << c.value;
  }
}

TEST(Types, KeepTheirValues) {
  // 9007199254740993 is 2^53 + 1, which a double can't hold, so it shows that integers don't pass
  // through one. A null leaves a string empty. The keys of std::map come out sorted, and a Letter
  // used as a key is written by name although Plain writes Letter values as numbers.
  Check(
      {
          {RoundTrip<bool>, "true", "true"},
          {RoundTrip<std::int64_t>, "-9223372036854775808", "-9223372036854775808"},
          {RoundTrip<std::int64_t>, "9007199254740993", "9007199254740993"},
          {RoundTrip<double>, "0.1", "0.1"},
          {RoundTrip<double>, "92233720368547758080.0", "9.223372036854776e+19"},
          {RoundTrip<std::string>, R"("\u00e9\ud83c\udca1\n\"\u0001")", "\"é🂡\\n\\\"\\u0001\""},
          {RoundTrip<std::string>, "null", "\"\""},
          {RoundTrip<std::optional<int>>, "null", "null"},
          {RoundTrip<std::vector<std::optional<int>>>, "[1,null]", "[1,null]"},
          {RoundTrip<std::map<std::string, std::vector<int>>>, R"({"b":[1],"a":[]})", R"({"a":[],"b":[1]})"},
          {RoundTrip<std::map<std::int64_t, int>>, R"({"-9007199254740993":1})", R"({"-9007199254740993":1})"},
          {RoundTrip<std::unordered_map<Letter, int>>, R"({"b":1})", R"({"B":1})"},
          {RoundTrip<Raw>, R"({ "any" : [ 1, -2.5, "\u0041" ] })", R"({"any":[1,-2.5,"A"]})"},
      },
      Plain, Plain);
}

TEST(Types, RejectMismatchedValues) {
  // Errors name the path and the byte. In the nested case the value starts at byte 9, the second
  // element at 14 and its inner array at 23, and the path counts elements from 0. For a bad map
  // key, the position is that of the value after it: byte 15, not 10.
  Check(
      {
          {RoundTrip<bool>, "null", "expected true or false in /value at byte 9"},
          {RoundTrip<int>, "\"1\"", "expected an integer in /value at byte 9"},
          {RoundTrip<int>, "1.5", "expected an integer in /value at byte 9"},
          {RoundTrip<std::uint8_t>, "256", "expected a number from 0 to 255 in /value at byte 9"},
          {RoundTrip<std::int64_t>, "9223372036854775808", "expected an integer in /value at byte 9"},
          {RoundTrip<double>, "null", "expected a number in /value at byte 9"},
          {RoundTrip<std::string>, "1", "expected a string in /value at byte 9"},
          {RoundTrip<std::vector<int>>, "{}", "expected an array in /value at byte 9"},
          {RoundTrip<std::vector<Box<int>>>, R"([{}, {"value":[]}])",
           "expected an integer in /value/1/value at byte 23"},
          {RoundTrip<std::map<int, int>>, R"({"1x":1})", "expected an integer as the name in /value/1x at byte 15"},
          {RoundTrip<Date>, "\"yesterday\"", "expected a date in /value at byte 9"},
      },
      Plain, Plain);
}

TEST(Types, DatesRespectTimeZones) {
  // POSIX counts zones westwards, so -3 means UTC+3. The setting stays in place for the rest of
  // the process.
  setenv("TZ", "HERE-3", 1);  // three hours ahead of UTC
  // A time without a zone counts as local: 18:30:05.5 becomes 15:30:05.5 UTC. Offsets are
  // subtracted, so 18:30:05-05:30 moves to midnight of the next day. Digits after the sixth
  // decimal are cut, not rounded. Half a second before 1970 becomes 23:59:59 in whole seconds,
  // since rounding towards zero would move it into 1970.
  Check(
      {
          {RoundTrip<Date>, "\"2026-12-24T18:30:05Z\"", "\"2026-12-24T18:30:05Z\""},
          {RoundTrip<Date>, "\"2026-12-24T18:30:05.1234567+02:00\"", "\"2026-12-24T16:30:05.123456Z\""},
          {RoundTrip<Date>, "\"2026-12-24T18:30:05-05:30\"", "\"2026-12-25T00:00:05Z\""},
          {RoundTrip<Date>, "\"2026-12-24T18:30:05.5\"", "\"2026-12-24T15:30:05.500000Z\""},
          {RoundTrip<Date>, "\"2026-12-24T18:30+02:00\"", "\"2026-12-24T16:30:00Z\""},
          {RoundTrip<Date>, "\"0001-01-01\"", "\"0000-12-31T21:00:00Z\""},
          {RoundTrip<std::chrono::sys_seconds>, "\"1969-12-31T23:59:59.5Z\"", "\"1969-12-31T23:59:59Z\""},
      },
      Plain, Plain);
  // With this option the same kind of text is taken as UTC, whatever TZ says.
  EXPECT_EQ(RoundTrip<Date>("\"2026-12-24T18:30:05\"", Options{.defaultZone = Zone::Utc}, Plain),
            "\"2026-12-24T18:30:05Z\"");
  // Among these are a day missing from 2026, which is no leap year, the hour 24, incomplete times,
  // a space instead of T, a lowercase z and malformed offsets.
  for (std::string text :
       {"", "2026-02-29", "2026-12-24T24:00:00Z", "2026-12-24T18", "2026-12-24T18:3", "2026-12-24 18:30:05",
        "2026-12-24T18:30:05z", "2026-12-24T18:30:05+2:00", "2026-12-24T18:30:05+0x:00"}) {
    EXPECT_FALSE(ParseDate(text, Zone::Utc)) << text;
  }
}

TEST(Options, Enumerations) {
  auto valueError = [](const char* reason) { return std::string(reason) + " in /value at byte 9"; };
  // With RestResponses, unknown numbers and names, null and true become the fallback value, while
  // fractions and arrays remain errors. An optional keeps null, but an unknown name in it still
  // becomes 0. The unknown keys x and y both turn into A, and the later entry wins.
  Check(
      {
          {RoundTrip<Letter>, "1", "1"},
          {RoundTrip<Letter>, "5", "0"},
          {RoundTrip<Letter>, "\"b\"", "1"},
          {RoundTrip<Letter>, "\"b \"", "0"},
          {RoundTrip<Letter>, "\"1\"", "0"},
          {RoundTrip<Letter>, "null", "0"},
          {RoundTrip<Letter>, "true", "0"},
          {RoundTrip<Letter>, "1.5", valueError("expected an integer")},
          {RoundTrip<Letter>, "[]", valueError("expected an integer")},
          {RoundTrip<Chat>, "\"Sticker\"", "2"},
          {RoundTrip<std::optional<Letter>>, "null", "null"},
          {RoundTrip<std::optional<Letter>>, "\"c\"", "0"},
          {RoundTrip<std::map<Letter, int>>, R"({"x":1,"y":2})", R"({"A":2})"},
      },
      RestResponses, Plain);
  // HubPayloads writes names and reads both names and numbers. An unknown name is an error, but an
  // unknown number such as 5 is kept and written as a number.
  Check(
      {
          {RoundTrip<Letter>, "\"b\"", "\"B\""},
          {RoundTrip<Letter>, "1", "\"B\""},
          {RoundTrip<Letter>, "5", "5"},
          {RoundTrip<Letter>, "\"c\"", valueError("unknown value")},
          {RoundTrip<Letter>, "null", valueError("expected an integer")},
          {RoundTrip<Border>, "-1", "\"Low\""},
          {RoundTrip<Border>, "\"high\"", "\"High\""},
          {RoundTrip<Currency>, "\"chip\"", "\"chip\""},
          {RoundTrip<Currency>, "1", "\"Tickets\""},
      },
      HubPayloads, HubPayloads);
  Check({{RoundTrip<Letter>, "1", "1"}, {RoundTrip<Letter>, "\"B\"", valueError("expected an integer")}}, Plain, Plain);
}

struct Order {
  int ItemCount = 0;
  std::optional<int> Price;

  // NamedByOptions makes the name depend on the options: ItemCount for RestRequests, itemCount for
  // HubPayloads. Members listed without it, such as those of Note, are expected in camel case even
  // under Plain.
  JSON(NamedByOptions(ItemCount), NamedByOptions(Price))
};

struct Strict {
  Letter Value = Letter::A;
  std::optional<Letter> Other;

  // ByName overrides the options in both directions: names are written even under Plain, and an
  // unknown name fails even under RestResponses, which would otherwise fall back to 0.
  JSON(As<ByName>(Value), As<ByName>(Other))
};

TEST(Options, Names) {
  // A count of 0 means that the name didn't match, so the member was ignored and kept its default.
  // RestResponses ignores case here, RestRequests doesn't.
  for (auto [text, options, count] : {std::tuple{R"({"itemCount":1})", RestResponses, 1},
                                      {R"({"ITEMCOUNT":1})", RestResponses, 1},
                                      {R"({"ItemCount":1})", RestRequests, 1},
                                      {R"({"itemCount":1})", RestRequests, 0}}) {
    EXPECT_EQ(FromText<Order>(text, options)->ItemCount, count) << text;
  }
  EXPECT_EQ(ToText(Order{2, {}}, RestRequests), R"({"ItemCount":2,"Price":null})");
  EXPECT_EQ(ToText(Order{2, {}}, HubPayloads), R"({"itemCount":2,"price":null})");
  EXPECT_EQ(FromText<Order>(R"({"x":{}})", Options{.rejectsUnknownMembers = true}).error,
            "unknown member in /x at byte 5");
  EXPECT_EQ(ToText(*FromText<Strict>(R"({"value":"b","other":1})", Plain), Plain), R"({"value":"B","other":"B"})");
  EXPECT_FALSE(FromText<Strict>(R"({"value":"c"})", RestResponses));
}

TEST(Options, Layout) {
  Box<std::vector<std::map<std::string, std::optional<std::string>>>> box{{{}, {{"a", "é+\n"}, {"b", {}}}}};
  EXPECT_EQ(ToText(box, Options{.escapes = Escapes::Ascii}), R"({"value":[{},{"a":"\u00E9\u002B\n","b":null}]})");
  EXPECT_EQ(ToText(Box<std::string>{"\"🂡\x7F"}, Options{.escapes = Escapes::Ascii}),
            R"({"value":"\u0022\uD83C\uDCA1\u007F"})");
  // Holds a stray byte, a lone continuation byte, a cut sequence, an overlong one, a surrogate and
  // a code point above U+10FFFF. Each becomes a single U+FFFD, however many bytes it has.
  EXPECT_EQ(ToText(std::string("é\xFF \x80 \xC3 \xC1\x80 \xED\xA0\x80 \xF4\x90\x80\x80"), Plain),
            R"("é\uFFFD \uFFFD \uFFFD \uFFFD \uFFFD \uFFFD")")
      << "Invalid UTF-8 must not make the whole document unreadable.";
  EXPECT_EQ(ToText(Order{2, {}}, Options{.writesNulls = false}), R"({"ItemCount":2})");
  EXPECT_EQ(ToText(box, Options{.isIndented = true}), R"({
  "value": [
    {},
    {
      "a": "é+\n",
      "b": null
    }
  ]
})");
}

TEST(Options, Depth) {
  auto nested = [](int depth) { return std::string(depth, '[') + std::string(depth, ']'); };
  // The limit itself is still allowed: two levels pass with a limit of 2, three don't. Plain
  // allows 64.
  EXPECT_TRUE(FromText<Raw>(nested(2), Options{.maxDepth = 2}));
  EXPECT_FALSE(FromText<Raw>(nested(3), Options{.maxDepth = 2}));
  EXPECT_TRUE(FromText<Raw>(nested(64), Plain));
  EXPECT_FALSE(FromText<Raw>(nested(65), Plain));
  // The depth has to be checked while reading. A recursive reader without such a check could run
  // out of stack here.
  EXPECT_FALSE(FromText<Raw>(std::string(1'000'000, '['), Plain));
}

struct Animal {
  virtual ~Animal() = default;
  virtual std::string Sound() const = 0;

  std::string Name = "Rex";

  JSON(Name)
};

struct Dog : Animal {
  std::string Sound() const override { return Name + "!"; }

  int Age = 3;
  std::vector<int> Toys = {1, 2};
  bool IsWet = true;

  // The members of the base come first in the output. A Local member is neither read nor written:
  // "isWet":false in the text leaves it true.
  JSON(Base<Animal>(this), Age, Toys, Local(IsWet))
};

TEST(Records, InheritAndKeepDefaults) {
  // Members missing from the text keep their initial values, whereas a null empties the vector, as
  // the last check shows.
  EXPECT_EQ(ToText(*FromText<Dog>("{}", Plain), Plain), R"({"name":"Rex","age":3,"toys":[1,2]})");
  EXPECT_EQ(FromText<Dog>(R"({"isWet":false,"toys":null,"name":"Ada"})", Plain)->Sound(), "Ada!");
  EXPECT_TRUE(FromText<Dog>(R"({"isWet":false})", Plain)->IsWet);
  EXPECT_TRUE(FromText<Dog>(R"({"toys":null})", Plain)->Toys.empty());
}

enum class Kind { Note, Gift };

struct Note {
  std::string Text;

  JSON(Text)
};

struct Gift {
  std::string ItemId;
  int Amount = 1;

  JSON(ItemId, Amount)
};

struct Letterbox {
  Kind Type = Kind::Note;
  std::variant<Note, Gift> Chosen;
  std::variant<Note, Gift> Found;

  // Chosen takes the alternative whose index equals the number of Type, so Kind must keep the
  // order of the variant's types. Found has no such selector and depends on the members in the
  // text.
  JSON(ChosenBy(Type, Chosen), Found, Type)
};

TEST(Records, VariantsPickTheMatchingType) {
  // The type may follow the value it selects. Type 7 matches no alternative and leaves an empty
  // Note. For Found, itemId selects Gift, but text selects Note even when it is null, and amount
  // alone doesn't suffice for Gift.
  for (auto [text, result] : {
           std::pair{R"({"chosen":{"itemId":"hat","text":"Hi"},"type":1})", R"({"itemId":"hat","amount":1})"},
           {R"({"type":1,"chosen":{"text":"Hi"}})", R"({"itemId":"","amount":1})"},
           {R"({"chosen":{"text":"Hi"}})", R"({"text":"Hi"})"},
           {R"({"type":7,"chosen":{"text":"Hi"}})", R"({"text":""})"},
           {R"({"found":{"itemId":"hat","text":null}})", R"({"text":""})"},
           {R"({"found":{"amount":5,"itemId":"hat"}})", R"({"itemId":"hat","amount":5})"},
           {R"({"found":{"amount":5}})", R"({"text":""})"},
       }) {
    auto box = FromText<Letterbox>(text, Plain);
    bool isChosen = std::string_view(text).find("chosen") != std::string_view::npos;
    EXPECT_EQ(ToText(isChosen ? box->Chosen : box->Found, Plain), result) << text;
  }
}

struct TestConverter {
  // The message of this exception becomes the read error as it is, without a path or position.
  static void Read(const Reader&, int&) { throw std::runtime_error("not today"); }
  static void Write(Writer& writer, const int& value) { writer.AddText("No. " + std::to_string(value)); }
};

struct Converted {
  int Number = 1;

  JSON(Named("no", As<TestConverter>(Number)))
};

TEST(Records, MembersHaveConverters) {
  EXPECT_EQ(ToText(Converted(), Plain), R"({"no":"No. 1"})");
  EXPECT_EQ(FromText<Converted>(R"({"no":1})", Plain).error, "not today");
}

TEST(Records, NestedOnesRoundTrip) {
  for (const Options& options : {RestResponses, RestRequests, HubPayloads, Plain}) {
    std::string text = ToText(samples::MakeRoomUpdate(), options);
    // Comparing texts spares the records an equality operator.
    EXPECT_EQ(ToText(*FromText<samples::RoomUpdate>(text, options), options), text);
  }
}

TEST(Texts, ErrorsReportTheirPosition) {
  EXPECT_EQ(FromText<Note>("\uFEFF{\"text\":\"Hi\"}\n", Plain)->Text, "Hi") << "A byte order mark must be accepted.";
  // Note has neither a nor b, so these cases also show that ignored members must be valid JSON.
  // Positions count from 0: in the third text the brace after the last comma is at byte 16, and a
  // text that ends too early reports its length, 14.
  for (auto [text, expectedError] : {
           std::pair{std::string_view(), "no JSON found at byte 0"},
           {"", "no JSON found at byte 0"},
           {R"({"a":1,"b":[1,2,}})", " at byte 16"},
           {R"({"a":1 "b":2})", " at byte 7"},
           {R"({"a":tru})", " at byte 5"},
           {R"({"a":[1,{"b":2)", " at byte 14"},
           {R"({"a":01})", " at byte 5"},
           {R"({"a":1} x)", " at byte 8"},
           {"<html>", " at byte 0"},
           {R"({"a":"b)", "A string is opened, but never closed."},
           {"{\"a\":\"\xff\"}", "The input is not valid UTF-8"},
       }) {
    std::string error = FromText<Note>(text, Plain).error;
    // Compares just the end, which leaves the wording before the position open.
    EXPECT_TRUE(error.ends_with(expectedError)) << text << ": " << error;
  }
}

}  // namespace
