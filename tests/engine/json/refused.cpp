// Records that must not compile. A test lets the compiler verify the comments.

#include "engine/json/json.h"

// expected-error@engine/json/record.h:* {{The list lacks a member.}}
// expected-error@engine/json/record.h:* {{the header that defines this enumeration has to be included}}
// expected-error@engine/json/types.h:* {{A record needs a list of its own}}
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
