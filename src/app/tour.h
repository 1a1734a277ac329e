#pragma once

#include "options.h"

namespace client {

/// Uses the client as a player would, without a window, and saves a numbered picture of each step: the lobby, a
/// whole game of each kind, and what a new player gets on each day of a week. Throws when a step can't be reached, and
/// when a reward is not paid once.
void MakeTour(Options options);

}  // namespace client
