#pragma once

#include "options.h"

namespace client {

/// Uses the client as a player would, without a window, and saves a numbered screenshot of each step: the lobby, a game
/// of Quarn and of Domino, and the offers that a new player gets in the first week. Throws if a step can't be reached
/// or a reward isn't paid exactly once.
void RunTour(const Options& options);

}  // namespace client
