#pragma once

#include <climits>
#include <regex>
#include <set>

#include "engine/json/json.h"
#include "game/table/table_room.h"
#include "room/room_limits.h"
#include "ui/ui_test.h"

namespace client {

/// A table whose server says numbers that make no sense. Room is that of a game.
template <class Room>
class OddNumbersTest : public UiTest, public Room {
 protected:
  using Updates = std::vector<typename Room::Update>;

  template <class... Arguments>
  explicit OddNumbersTest(Game game, Arguments... arguments) : UiTest(game), Room(*scope, arguments...) {
    Run(0.1);
  }

  /// Each number that the room has gets odd values, one after the other. The table goes on, and a sane room is shown as
  /// it should be after that.
  void PlayWithEach(const Updates& updates) {
    std::string text = json::ToText(Room::dealer.settings, json::Plain);
    for (const auto& update : updates) {
      text += json::ToText(update, json::Plain);
    }
    std::set<std::string> names;
    const std::regex number("\"(\\w+)\":\\[?-?\\d+");
    for (std::sregex_iterator found(text.begin(), text.end(), number); found != std::sregex_iterator(); ++found) {
      names.insert((*found)[1]);
    }
    for (const std::string& name : names) {
      for (int odd : {INT_MIN, -1, 0, 7, INT_MAX}) {
        SCOPED_TRACE(name + " " + std::to_string(odd));
        Play(updates, name, odd);
        std::string errors;
        LogListener log([&errors](LogLevel level, std::string_view line) {
          errors += level >= LogLevel::Warning ? std::string(line) + "\n" : "";
        });
        Play(updates);
        EXPECT_EQ(errors, "");
      }
    }
  }

 private:
  void Play(const Updates& updates, const std::string& name = "none", int number = 0) {
    Room::TableRoom::SetSettings(WithNumber(Room::dealer.settings, name, number));
    ++_rooms;
    for (const auto& each : updates) {
      auto update = std::make_shared<typename Room::Update>(WithNumber(each, name, number));
      update->Id = std::to_string(_rooms);
      LimitUpdate(*update);
      Room::TableRoom::Send(update);
      Run(0.5);
    }
    Run(10);
    EXPECT_FALSE(Room::room->template Get<ProcessingGameActionsQueue>().Any());
  }

  /// Wherever there is a number of this name, or a list that begins with one.
  template <class Record>
  static Record WithNumber(const Record& record, const std::string& name, int number) {
    const std::regex place("(\"" + name + "\":\\[?)-?\\d+");
    std::string text = std::regex_replace(json::ToText(record, json::Plain), place, "$1 " + std::to_string(number));
    return json::FromText<Record>(text, json::Plain).value;
  }

  int _rooms = 0;
};

}  // namespace client
