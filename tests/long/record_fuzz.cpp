// Checks that the members of all records have kept their JSON names, then reads damaged documents. Usage: record_fuzz
// SECONDS

#include <cstdio>
#include <numeric>
#include <regex>
#include <set>

#include "data/quarn_rules.h"
#include "engine/core/file.h"
#include "fuzz.h"
#include "records.h"
#include "tests/data/samples.h"

using namespace json;
using fuzz::RecordType;
using fuzz::text;

namespace {

constexpr Options AllOptions[] = {RestResponses, RestRequests, HubPayloads, Plain};

template <class... T>
std::vector<RecordType> RecordTypesOf(data::List<T...>) {
  return {fuzz::RecordTypeOf<T>...};
}

/// Returns the number of formats in which `text` can be read into the record.
int CountReadableFormats(const RecordType& record) {
  int count = 0;
  for (const Options& options : AllOptions) {
    count += fuzz::CheckRoundTrip(record, options);
  }
  return count;
}

/// Returns the record as JSON, with an element in each list, map and optional, including nested ones.
std::string FillContainers(const RecordType& record) {
  constexpr std::string_view EmptyValues[] = {"null", "[]", "{}"};
  constexpr std::string_view Fillings[] = {"{}",
                                           "1",
                                           R"("a")",
                                           "[{},{}]",
                                           "[1,2]",
                                           R"(["a"])",
                                           R"({"a":{}})",
                                           R"({"a":[]})",
                                           R"({"a":1})",
                                           R"({"1":1})",
                                           R"("2026-12-23T10:00:00Z")",
                                           "true"};
  std::string filled = *fuzz::RoundTrip(record, "{}", RestResponses, RestResponses);
  auto replaceEmpty = [&](std::size_t position, std::size_t size) {
    for (std::string_view filling : Fillings) {
      std::string trial = filled;
      trial.replace(position, size, filling);
      auto result = fuzz::RoundTrip(record, trial, RestResponses, RestResponses);
      if (result && *result != filled) {
        filled = *result;
        return;
      }
    }
  };
  for (int depth = 0; depth < 5; ++depth) {
    // Go backwards, because a replacement changes only what follows it.
    for (std::size_t position = filled.size(); position-- > 0;) {
      for (std::string_view empty : EmptyValues) {
        if (filled.compare(position, empty.size(), empty) == 0) {
          replaceEmpty(position, empty.size());
          break;
        }
      }
    }
  }
  return filled;
}

/// Returns one line for each kind of record in the documents, with the names of its members.
std::string ListMembers(const std::vector<std::string>& documents) {
  const std::regex name(R"re("(\w+)":)re");
  std::set<std::string> records;
  for (std::string text : documents) {
    for (std::size_t end; (end = text.find('}')) != std::string::npos;) {
      std::size_t begin = text.rfind('{', end);
      std::string record = text.substr(begin, end - begin);
      records.insert("{" + std::regex_replace(record, name, " $1", std::regex_constants::format_no_copy) + " }\n");
      text.replace(begin, end + 1 - begin, "0");  // so that the enclosing record is next
    }
  }
  return std::accumulate(records.begin(), records.end(), std::string());
}

/// Compares the members with those in record_members.txt. The client and this service would still understand each other
/// after a member is renamed, but other servers and stored files use the old name.
bool AreMembersUnchanged(const std::vector<std::string>& documents) {
  core::WriteFile("members.txt", ListMembers(documents));
  if (std::system("diff source/tests/long/record_members.txt members.txt") == 0) {
    return true;
  }
  std::printf(
      "The members of some records have changed (< old, > new). Other servers and stored files use the old names.\n"
      "To rename a member only in C++, use Named(\"oldName\", NewName).\n"
      "If you have added members, or the change is intended, run: cp build/%s/members.txt "
      "tests/long/record_members.txt\n",
      std::filesystem::current_path().filename().c_str());
  return false;
}

/// Calls all rules to check that they survive a damaged room.
void EvaluateRules(const data::QuarnRoomUpdate& room) {
  for (const data::QuarnPlayer* player : room.SeatOrderedPlayers()) {
    room.IsGameFinishedForPlayer(player->Id);
    GetPlayerAfter(room, player->Id);
    GetAvailableCardsForTransfer(room, player->Id);
  }
  room.PlayerGameResults();
  CanDefenderTransfer(room);
}

}  // namespace

int main(int, char** arguments) {
  const std::vector<RecordType> records = RecordTypesOf(data::Documents());
  std::vector<std::string> texts;
  for (const RecordType& record : records) {
    std::string filled = FillContainers(record);
    for (const Options& options : {HubPayloads, Plain}) {
      text = texts.emplace_back(*fuzz::RoundTrip(record, filled, RestResponses, options));
      if (CountReadableFormats(record) == 0) {
        std::abort();
      }
    }
  }
  if (!AreMembersUnchanged(texts)) {
    return 1;
  }
  const std::string room = ToText(samples::MakeCardRoom(), HubPayloads);
  int readable = 0;
  int count = fuzz::RunFor(arguments[1], [&](std::size_t round) {
    std::size_t i = round % texts.size();
    text = texts[i];
    fuzz::Mutate(texts);
    readable += CountReadableFormats(records[i / 2]);
    text = room;
    fuzz::Mutate(texts);
    EvaluateRules(*FromText<data::LobbyRoom<data::QuarnGame>::Update>(text, HubPayloads));
  });
  std::printf("%d damaged documents for %zu records, each read in %zu ways: %d reads succeeded\n", count,
              records.size(), std::size(AllOptions), readable);
}
