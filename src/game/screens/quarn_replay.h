#pragma once

#include "client.h"
#include "data/games.h"
#include "data/replay.h"

namespace client {

/// Parses a recorded game. Throws std::runtime_error if `text` is invalid.
data::QuarnGameReplayData ReadReplay(std::string_view text);

/// Returns the update that the server would send after the given step of the replay. `number` is the update's sequence
/// number.
data::LobbyRoom<data::QuarnGame>::Update MakeReplayUpdate(const data::QuarnGameReplayData& replay, std::size_t step,
                                                          const std::string& gameId, int number);

}  // namespace client
