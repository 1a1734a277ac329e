// Records that must not compile, each for itself. Without a CASE the file compiles.

#include "engine/json/json.h"

struct Player {
  std::string Name;
  std::optional<int> Place;

#if CASE == 1
  JSON(Name)
#else
  JSON(Name, Place)
#endif
};

struct Winner : Player {
  int Prize = 0;

#if CASE != 2
  JSON(Base<Player>(this), Prize)
#endif
};

auto winner = json::FromText<Winner>("{}", json::Plain);
