#pragma once

#include "options.h"

namespace client {

/// Uses the client as a player would, without a window, and saves a numbered picture of each step. Throws when a step
/// can't be reached.
void MakeTour(const Options& options);

}  // namespace client
