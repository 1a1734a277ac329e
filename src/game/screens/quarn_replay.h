#pragma once

#include "client.h"
#include "data/games.h"
#include "data/replay.h"

namespace client {

/// Reads a game that was written down. Throws std::runtime_error if it is none, or has no moves.
data::QuarnGameReplayData ReadReplay(std::string_view text);

/// The table after a step, as a server would tell it. `number` is that of the update.
data::LobbyRoom<data::QuarnGame>::Update MakeReplayUpdate(const data::QuarnGameReplayData& replay, std::size_t step,
                                                          const std::string& gameId, int number);

}  // namespace client
