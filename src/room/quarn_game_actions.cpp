#include "quarn_game_actions.h"

#include "base_game_actions.h"
#include "net/hubs/room_server_methods.h"
#include "room_data_model.h"

namespace client {

std::string QuarnServerGameActions::RoomForMove() {
  _actions->CaptureFirstPlayerAction();
  return _room->RoomId();
}

Task<bool> QuarnServerGameActions::TakeCards() { return _server->TakeCardsAsync(RoomForMove()); }

Task<bool> QuarnServerGameActions::Pass() { return _server->PassAsync(RoomForMove()); }

Task<bool> QuarnServerGameActions::Attack(int card) { return _server->AttackCardAsync(RoomForMove(), card); }

Task<bool> QuarnServerGameActions::Defend(int downCard, int card) {
  return _server->DefendCardAsync(RoomForMove(), downCard, card);
}

Task<bool> QuarnServerGameActions::ThrowIn(int card) { return _server->ThrowInCardAsync(RoomForMove(), card); }

Task<bool> QuarnServerGameActions::Transfer(int card) { return _server->TransferCardAsync(RoomForMove(), card); }

Task<bool> QuarnServerGameActions::PurchaseReleaseCardsVisibility() {
  return _server->PurchaseReleaseCardsVisibility(_room->RoomId());
}

}  // namespace client
