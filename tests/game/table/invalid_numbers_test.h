#pragma once

#include <climits>
#include <regex>
#include <set>

#include "engine/json/json.h"
#include "game/table/room_fixture.h"
#include "room/room_limits.h"
#include "ui/view_test.h"

namespace client {

/// A table whose server sends invalid numbers. `Room` is QuarnRoom or DominoRoom.
template <class Room>
class InvalidNumbersTest : public ViewTest, public Room {
 protected:
  using Updates = std::vector<typename Room::Update>;

  template <class... Arguments>
  explicit InvalidNumbersTest(Game game, Arguments... arguments) : ViewTest(game), Room(*scope, arguments...) {
    exceptionCheck.reset();
    Run(0.1);
  }

  /// Replaces one number in the updates after another with invalid values. The table must survive that and show a valid
  /// room correctly afterwards.
  void PlayWithInvalidNumbers(const Updates& updates) {
    std::string text = json::ToText(Room::dealer.settings, json::Plain);
    for (const auto& update : updates) {
      text += json::ToText(update, json::Plain);
    }
    std::set<std::string> names;
    const std::regex namedNumber("\"(\\w+)\":\\[?-?\\d+");
    for (std::sregex_iterator found(text.begin(), text.end(), namedNumber); found != std::sregex_iterator(); ++found) {
      names.insert((*found)[1]);
    }
    for (const std::string& name : names) {
      for (int number : {INT_MIN, -1, 0, 7, INT_MAX}) {
        SCOPED_TRACE(name + " " + std::to_string(number));
        Play(updates, name, number);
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
    Room::RoomFixture::SetSettings(WithNumber(Room::dealer.settings, name, number));
    ++_roomNumber;
    for (const auto& each : updates) {
      auto update = std::make_shared<typename Room::Update>(WithNumber(each, name, number));
      update->Id = std::to_string(_roomNumber);
      SanitizeUpdate(*update);
      Room::RoomFixture::Send(update);
      Run(0.5);
    }
    Run(10);
    EXPECT_FALSE(Room::room->template Get<ProcessingGameActionsQueue>().Any());
  }

  /// Replaces all numbers called `name`. If `name` is a list, replaces its first number.
  template <class Record>
  static Record WithNumber(const Record& record, const std::string& name, int number) {
    const std::regex place("(\"" + name + "\":\\[?)-?\\d+");
    std::string text = std::regex_replace(json::ToText(record, json::Plain), place, "$1 " + std::to_string(number));
    return json::FromText<Record>(text, json::Plain).value;
  }

  int _roomNumber = 0;  // so that each game is played in a new room
};

}  // namespace client
