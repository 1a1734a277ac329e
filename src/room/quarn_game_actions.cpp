/*
 * Sends the local player's moves to the room server and hands back the server's task. Each card
 * move first calls CaptureFirstPlayerAction, before the request is made. The room id is read from
 * the room model at the time of the call, so it is an empty string when there is no connection
 * data.
 */
#include "quarn_game_actions.h"

#include "base_game_actions.h"
#include "net/hubs/room_server_methods.h"
#include "room_data_model.h"

namespace client {

Task<bool> QuarnServerGameActions::TakeCards() {
  _actions->CaptureFirstPlayerAction();
  return _server->TakeCardsAsync(_room->RoomId());
}

Task<bool> QuarnServerGameActions::Pass() {
  _actions->CaptureFirstPlayerAction();
  return _server->PassAsync(_room->RoomId());
}

Task<bool> QuarnServerGameActions::Attack(int card) {
  _actions->CaptureFirstPlayerAction();
  return _server->AttackCardAsync(_room->RoomId(), card);
}

Task<bool> QuarnServerGameActions::Defend(int downCard, int card) {
  _actions->CaptureFirstPlayerAction();
  return _server->DefendCardAsync(_room->RoomId(), downCard, card);
}

Task<bool> QuarnServerGameActions::ThrowIn(int card) {
  _actions->CaptureFirstPlayerAction();
  return _server->ThrowInCardAsync(_room->RoomId(), card);
}

Task<bool> QuarnServerGameActions::Transfer(int card) {
  _actions->CaptureFirstPlayerAction();
  return _server->TransferCardAsync(_room->RoomId(), card);
}

// Buying a look at the discard pile is not a move, so CaptureFirstPlayerAction is left out here.
Task<bool> QuarnServerGameActions::PurchaseReleaseCardsVisibility() {
  return _server->PurchaseReleaseCardsVisibility(_room->RoomId());
}

}  // namespace client
