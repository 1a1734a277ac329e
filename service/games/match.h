#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "data/game_over.h"
#include "data/room_update.h"
#include "engine/core/random.h"

namespace service {

/// Where a player stands in a match that is over.
struct Outcome {
  data::PlayerGameResultType type = data::PlayerGameResultType::None;
  int place = 0;  // from 1; several can share one
};

/// A game from the first deal to the result, by its rules alone: it knows seats, not players, and no clock, no chips
/// and no network. Players are named by their seats, from 0. The moves of each game are methods of its own class. They
/// answer with an empty text, or with the key of the reason for which nothing has changed.
class AnyMatch {
 public:
  virtual ~AnyMatch() = default;

  /// Those who have to do something, and whose time runs.
  virtual std::vector<int> Acting() const = 0;

  /// How long the clients need to show what has happened last, in seconds, before somebody's time begins.
  virtual double Pause() const = 0;

  /// Goes on where nobody has to act, as from one round to the next. It is called once the pause is over, and tells
  /// whether anything has changed.
  virtual bool GoOn() { return false; }

  /// Whether somebody who has to act can do more than pass.
  virtual bool HasChoice(int /*seat*/) const { return true; }

  /// Makes the plainest move for a player who has to act, but does not. Tells whether he owed one to the others.
  virtual bool Skip(int seat, core::Random& random) {
    PlayFor(seat, random);
    return true;
  }

  /// The player gives up, or does not act in time again and again.
  virtual void Leave(int seat, bool isTimeout) = 0;

  /// By seats. None while the match goes on.
  virtual std::optional<std::vector<Outcome>> Result() const = 0;
  virtual data::GameOverOutcome HowItEnded() const = 0;

  /// Makes a move for a player who has to act, with what this seat may know, as somebody plays who is good but not
  /// perfect. Tells whether there was one worth making: who may wait, sometimes does.
  virtual bool PlayFor(int seat, core::Random& random) = 0;

  /// Makes a move for a player as somebody does who just plays along.
  virtual bool PlayCasually(int seat, core::Random& random) { return PlayFor(seat, random); }

  /// How long somebody would think before that move, in seconds.
  virtual double ThinkingTime(int seat, core::Random& random) const = 0;
};

/// A game with what each seat sees of it.
template <class Game>
class Match : public AnyMatch {
 public:
  // What a seat may know; -1 for somebody who only looks on.
  virtual typename Game::RoomData ShowTable(int receiver) const = 0;
  virtual typename Game::PlayerData ShowSeat(int seat, int receiver) const = 0;
};

}  // namespace service
