#pragma once

#include "options.h"

namespace client {

/// Uses the client as a player would, without a window, and saves a numbered picture of each step: the lobby, and a
/// whole game of each kind. Throws when a step can't be reached.
void MakeTour(Options options);

}  // namespace client
