// Records that must not compile. A test has the compiler check the errors expected below.

#include "engine/json/json.h"

// expected-error@engine/json/record.h:* {{JSON(...) must list all members of the record.}}
// expected-error@engine/json/record.h:* {{Include the header that defines this enumeration.}}
// expected-error@engine/json/types.h:* {{Records need their own JSON(...) list}}
// expected-error@engine/json/types.h:* 2 {{no matching function for call to 'DescriptionOf'}}

struct Player {
  std::string Name;
  std::optional<int> Place;

  JSON(Name)
};

auto player = json::FromText<Player>("{}", json::Plain);

struct Seat {
  int Number = 0;

  JSON(Number)
};

struct WinnersSeat : Seat {
  int Prize = 0;
};

auto seat = json::FromText<WinnersSeat>("{}", json::Plain);

enum class Colour : int;

auto colour = json::FromText<Colour>("0", json::Plain);
