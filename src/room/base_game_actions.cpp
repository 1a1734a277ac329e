/*
 * Sends the local player's general room actions to the server, each with the id of the current
 * room, and passes back the answer. Emojis and phrases take a longer path: the coroutine waits for
 * the answer, reports accepted ones to analytics and then raises PlayerReactionShown locally. A
 * flag limits the report of the first move to one.
 */
#include "base_game_actions.h"

#include "net/hubs/room_server_methods.h"
#include "room_data_model.h"
#include "services/analytics/anal_service.h"

namespace client {

Task<bool> ServerGameActions::Ready() { return _server->ReadyAsync(_room->RoomId()); }

Task<> ServerGameActions::SetApplicationFocus(bool isInFocus, CancellationToken token) {
  return _server->SetApplicationFocusAsync(_room->RoomId(), isInFocus, token);
}

Task<bool> ServerGameActions::RaiseBetInitiate() { return _server->RaiseBetInitiate(_room->RoomId()); }

Task<bool> ServerGameActions::RaiseBetDecline() { return _server->RaiseBetDecline(_room->RoomId()); }

Task<bool> ServerGameActions::RaiseBetAccept() { return _server->RaiseBetAccept(_room->RoomId()); }

Task<bool> ServerGameActions::Surrender() {
  // Runs before the request, so giving up counts as a first action even if the server refuses it.
  CaptureFirstPlayerAction();
  return _server->SurrenderAsync(_room->RoomId());
}

// Takes the id by value, because the coroutine still uses it after the await, when the caller's
// string may be gone.
Task<> ServerGameActions::SendSmile(std::string smileId) {
  if (co_await _server->SendSmile(_room->RoomId(), smileId)) {
    _analytics->LogSmile(smileId);
  }
  LogInfo("Send smile {0}", smileId);
  ShowOwnReaction(data::CollectionItemType::Smile, smileId);
}

Task<> ServerGameActions::SendPhrase(std::string phraseId) {
  if (co_await _server->SendPhrase(_room->RoomId(), phraseId)) {
    _analytics->LogPhrase(phraseId);
  }
  LogInfo("Send phrase {0}", phraseId);
  ShowOwnReaction(data::CollectionItemType::Phrase, phraseId);
}

/// Called even if the server has rejected the reaction. The server sends reactions only to the other players.
void ServerGameActions::ShowOwnReaction(data::CollectionItemType type, const std::string& itemId) {
  if (std::optional<std::int64_t> id = _room->SelfPlayerId()) {
    PlayerReactionShown.Raise(*id, type, itemId);
  }
}

void ServerGameActions::CaptureFirstPlayerAction() {
  if (_isFirstPlayerActionInGame) {
    _isFirstPlayerActionInGame = false;
    _analytics->LogFirstGameAction();
  }
}

}  // namespace client
