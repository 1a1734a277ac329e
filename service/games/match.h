#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "data/game_over.h"
#include "data/room_update.h"
#include "engine/core/random.h"

namespace service {

/// A player's result in a finished match.
struct Outcome {
  data::PlayerGameResultType type = data::PlayerGameResultType::None;
  int place = 0;  // starts at 1; several players can share a place
};

/// A game from the first deal to the result. It only knows the rules, not the time, the bets or the network. Players
/// are identified by their seats, starting at 0. Each game has a subclass with a method for each move, which returns an
/// empty string, or an error key if the move is not allowed.
class AnyMatch {
 public:
  virtual ~AnyMatch() = default;

  /// Returns the seats of the players who have to act now.
  virtual std::vector<int> ActiveSeats() const = 0;

  /// Returns how long clients need to show the last event. The next player's timer starts after that.
  virtual double PauseSeconds() const = 0;

  /// Called when the pause after an event is over. If nobody has to act, continues the game, for example with the next
  /// round. Returns true if anything has changed.
  virtual bool ContinueAfterPause() { return false; }

  /// Returns true if a player whose turn it is can do nothing other than pass.
  virtual bool CanOnlyPass(int /*seat*/) const { return false; }

  /// Returns true if a player whose turn it is doesn't have to do anything.
  virtual bool CanPass(int /*seat*/) const { return false; }

  /// Makes the simplest move for a player who hasn't acted in time.
  virtual void PlayDefaultMove(int seat, core::Random& random) { PlayFor(seat, random); }

  /// Called when a player gives up or, with `isTimeout`, has missed too many turns.
  virtual void Leave(int seat, bool isTimeout) = 0;

  /// Returns the results by seat, or nothing while the match is running.
  virtual std::optional<std::vector<Outcome>> Result() const = 0;
  virtual data::GameOverOutcome EndReason() const = 0;

  /// Makes a good but not perfect move for a player whose turn it is, without using hidden information. Returns false
  /// if there was no move to make.
  virtual bool PlayFor(int seat, core::Random& random) = 0;

  /// Like PlayFor, but plays carelessly, like a casual player.
  virtual bool PlayCarelessly(int seat, core::Random& random) { return PlayFor(seat, random); }

  /// Returns how long a bot should think before its next move, in seconds.
  virtual double ThinkingTime(int seat, core::Random& random) const = 0;
};

/// A match of a specific game. Provides the game's data, but hides what the viewer isn't allowed to see.
template <class Game>
class Match : public AnyMatch {
 public:
  static constexpr int Spectator = -1;

  // `viewer` is the seat of the player who receives the data, or Spectator.
  virtual typename Game::RoomData GetTableView(int viewer) const = 0;
  virtual typename Game::PlayerData GetSeatView(int seat, int viewer) const = 0;
};

}  // namespace service
