#include "quarn_game_actions.h"

#include "base_game_actions.h"
#include "net/hubs/room_server_methods.h"
#include "room_data_model.h"

namespace client {

std::string QuarnServerGameActions::LogFirstActionAndGetRoomId() {
  _actions->CaptureFirstPlayerAction();
  return _room->RoomId();
}

Task<bool> QuarnServerGameActions::TakeCards() { return _server->TakeCardsAsync(LogFirstActionAndGetRoomId()); }

Task<bool> QuarnServerGameActions::Pass() { return _server->PassAsync(LogFirstActionAndGetRoomId()); }

Task<bool> QuarnServerGameActions::Attack(int card) {
  return _server->AttackCardAsync(LogFirstActionAndGetRoomId(), card);
}

Task<bool> QuarnServerGameActions::Defend(int downCard, int card) {
  return _server->DefendCardAsync(LogFirstActionAndGetRoomId(), downCard, card);
}

Task<bool> QuarnServerGameActions::ThrowIn(int card) {
  return _server->ThrowInCardAsync(LogFirstActionAndGetRoomId(), card);
}

Task<bool> QuarnServerGameActions::Transfer(int card) {
  return _server->TransferCardAsync(LogFirstActionAndGetRoomId(), card);
}

Task<bool> QuarnServerGameActions::PurchaseReleaseCardsVisibility() {
  return _server->PurchaseReleaseCardsVisibility(_room->RoomId());
}

}  // namespace client
