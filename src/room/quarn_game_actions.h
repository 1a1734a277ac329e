#pragma once

#include "client.h"
#include "engine/core/scope.h"

namespace client {

class BaseGameActions;
class QuarnRoomServerMethods;
class RoomDataModel;

/// The local player's moves in the card game. The arguments are card codes. The methods return true if the server has
/// accepted the move.
class QuarnBaseGameActions : public Service {
 public:
  virtual Task<bool> TakeCards() = 0;
  virtual Task<bool> Pass() = 0;
  virtual Task<bool> Attack(int card) = 0;
  virtual Task<bool> Defend(int downCard, int card) = 0;
  virtual Task<bool> ThrowIn(int card) = 0;
  virtual Task<bool> Transfer(int card) = 0;

  /// Pays for permission to look at the discard pile.
  virtual Task<bool> PurchaseReleaseCardsVisibility() = 0;
};

class QuarnServerGameActions final : public QuarnBaseGameActions {
 public:
  Task<bool> TakeCards() override;
  Task<bool> Pass() override;
  Task<bool> Attack(int card) override;
  Task<bool> Defend(int downCard, int card) override;
  Task<bool> ThrowIn(int card) override;
  Task<bool> Transfer(int card) override;
  Task<bool> PurchaseReleaseCardsVisibility() override;

 private:
  Inject<BaseGameActions> _actions;
  Inject<RoomDataModel> _room;
  Inject<QuarnRoomServerMethods> _server;
};

}  // namespace client
