/*
 * Implements the action interfaces for replays without contacting a server. Methods with a result
 * return false, which callers see as a rejected move, and the others do nothing.
 */
#pragma once

#include "base_game_actions.h"
#include "quarn_game_actions.h"

namespace client {

/// Rejects all actions, because a recorded game cannot be changed.
class ReplayActions final : public BaseGameActions {
 public:
  // co_return makes each of these methods a coroutine, so callers get a real task that they can
  // await as they would in a live room.
  Task<bool> Ready() override { co_return false; }
  Task<> SetApplicationFocus(bool, CancellationToken) override { co_return; }
  Task<bool> RaiseBetInitiate() override { co_return false; }
  Task<bool> RaiseBetDecline() override { co_return false; }
  Task<bool> RaiseBetAccept() override { co_return false; }
  Task<bool> Surrender() override { co_return false; }
  Task<> SendSmile(std::string) override { co_return; }
  Task<> SendPhrase(std::string) override { co_return; }
  // Returns void rather than a task, so an empty body is enough.
  void CaptureFirstPlayerAction() override {}
};

/// Rejects all moves, because a recorded game cannot be changed.
class QuarnReplayActions final : public QuarnBaseGameActions {
 public:
  Task<bool> TakeCards() override { co_return false; }
  Task<bool> Pass() override { co_return false; }
  Task<bool> Attack(int) override { co_return false; }
  Task<bool> Defend(int, int) override { co_return false; }
  Task<bool> ThrowIn(int) override { co_return false; }
  Task<bool> Transfer(int) override { co_return false; }
  // False also means that nothing has been paid.
  Task<bool> PurchaseReleaseCardsVisibility() override { co_return false; }
};

}  // namespace client
