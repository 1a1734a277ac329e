#pragma once

#include "client.h"
#include "data/games.h"
#include "data/replay.h"

namespace client {

/// Reads a recorded game. Throws std::runtime_error if it is invalid.
data::QuarnGameReplayData ReadReplay(std::string_view text);

/// Returns the room update that a server would send after a step. `number` is its sequential number.
data::LobbyRoom<data::QuarnGame>::Update MakeReplayUpdate(const data::QuarnGameReplayData& replay, std::size_t step,
                                                          const std::string& gameId, int number);

}  // namespace client
