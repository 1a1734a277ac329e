// Sees that members of records keep their names, then reads damaged documents for as many seconds as it is told.

#include <cstdio>
#include <numeric>
#include <regex>
#include <set>

#include "damage.h"
#include "data/quarn_rules.h"
#include "engine/core/file.h"
#include "records.h"
#include "tests/data/samples.h"

using namespace json;
using damage::Subject;
using damage::text;

namespace {

constexpr Rule Rules[] = {RestAnswers, RestBodies, HubPayloads, Plain};

template <class... T>
std::vector<Subject> SubjectsOf(data::List<T...>) {
  return {damage::SubjectOf<T>...};
}

/// How often the text can be read into the record.
int TryAll(const Subject& record) {
  int count = 0;
  for (const Rule& rule : Rules) {
    count += damage::Try(record, rule);
  }
  return count;
}

/// Puts something into each list, map and option of a record, as far as it takes it, and into what that brings.
std::string Fill(const Subject& record) {
  constexpr std::string_view Empty[] = {"null", "[]", "{}"};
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
  std::string filled = *damage::Echo(record, "{}", RestAnswers, RestAnswers);
  auto fill = [&](std::size_t place, std::size_t size) {
    for (std::string_view filling : Fillings) {
      std::string trial = filled;
      trial.replace(place, size, filling);
      auto echo = damage::Echo(record, trial, RestAnswers, RestAnswers);
      if (echo && *echo != filled) {
        filled = *echo;
        return;
      }
    }
  };
  for (int depth = 0; depth < 5; ++depth) {
    // From the end to the beginning, for what is written before a place stays as it is.
    for (std::size_t place = filled.size(); place-- > 0;) {
      for (std::string_view empty : Empty) {
        if (filled.compare(place, empty.size(), empty) == 0) {
          fill(place, empty.size());
          break;
        }
      }
    }
  }
  return filled;
}

/// A line for each record in the documents, with the names of its members.
std::string ListMembers(const std::vector<std::string>& documents) {
  const std::regex name(R"re("(\w+)":)re");
  std::set<std::string> records;
  for (std::string text : documents) {
    for (std::size_t end; (end = text.find('}')) != std::string::npos;) {
      std::size_t begin = text.rfind('{', end);
      std::string record = text.substr(begin, end - begin);
      records.insert("{" + std::regex_replace(record, name, " $1", std::regex_constants::format_no_copy) + " }\n");
      text.replace(begin, end + 1 - begin, "0");  // so that those around it are next
    }
  }
  return std::accumulate(records.begin(), records.end(), std::string());
}

/// Whoever renames a member renames it for both the client and the service of this project, which then still understand
/// each other. Other servers do not, and neither does what players have stored.
bool AreMembersKnown(const std::vector<std::string>& documents) {
  core::WriteFile("members.txt", ListMembers(documents));
  if (std::system("diff source/tests/long/members.txt members.txt") == 0) {
    return true;
  }
  std::printf(
      "The members of some records have changed: < was, > is. Other servers and stored files know the old names.\n"
      "A member that is renamed in C++ keeps its old name there with Named(\"oldName\", NewName).\n"
      "If members are new, or the change is meant: cp build/%s/members.txt tests/long/\n",
      std::filesystem::current_path().filename().c_str());
  return false;
}

/// Asks a room all that the rules can tell of it.
void Ask(const data::QuarnRoomUpdate& room) {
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
  const std::vector<Subject> records = SubjectsOf(data::Documents());
  std::vector<std::string> texts;
  for (const Subject& record : records) {
    std::string filled = Fill(record);
    for (const Rule& rule : {HubPayloads, Plain}) {
      text = texts.emplace_back(*damage::Echo(record, filled, RestAnswers, rule));
      if (TryAll(record) == 0) {
        std::abort();
      }
    }
  }
  if (!AreMembersKnown(texts)) {
    return 1;
  }
  const std::string room = ToText(samples::MakeCardRoom(), HubPayloads);
  int readable = 0;
  int count = damage::RunFor(arguments[1], [&](std::size_t round) {
    std::size_t i = round % texts.size();
    text = texts[i];
    damage::Damage(texts);
    readable += TryAll(records[i / 2]);
    text = room;
    damage::Damage(texts);
    Ask(*FromText<data::LobbyRoom<data::QuarnGame>::Update>(text, HubPayloads));
  });
  std::printf("%d damaged documents for %zu records, each read in %zu ways: %d times with success\n", count,
              records.size(), std::size(Rules), readable);
}
