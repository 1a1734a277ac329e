#pragma once

#include "client.h"
#include "data/game_messages.h"
#include "engine/core/scope.h"

namespace client {

class AnalService;
class RoomDataModel;
class RoomServerMethods;

/// The local player's actions that exist in both games. Methods that return a bool return true if the server accepts
/// the action.
class BaseGameActions : public Service {
 public:
  /// Raised when anybody in the room, including the local player, sends an emoji or a phrase.
  Event<std::int64_t, data::CollectionItemType, std::string> PlayerReactionShown;

  /// Raised when a player at the table gives another player a gift.
  Event<data::GameGift> GiftShown;

  virtual Task<bool> Ready() = 0;
  virtual Task<> SetApplicationFocus(bool isInFocus, CancellationToken token) = 0;
  virtual Task<bool> RaiseBetInitiate() = 0;
  virtual Task<bool> RaiseBetDecline() = 0;
  virtual Task<bool> RaiseBetAccept() = 0;
  virtual Task<bool> Surrender() = 0;

  // Players see their own emojis and phrases even if the server rejects them.
  virtual Task<> SendSmile(std::string smileId) = 0;
  virtual Task<> SendPhrase(std::string phraseId) = 0;

  /// Reports the player's first move in this room to analytics. Giving up also counts. Later calls do nothing.
  virtual void CaptureFirstPlayerAction() = 0;
};

class ServerGameActions final : public BaseGameActions {
 public:
  Task<bool> Ready() override;
  Task<> SetApplicationFocus(bool isInFocus, CancellationToken token) override;
  Task<bool> RaiseBetInitiate() override;
  Task<bool> RaiseBetDecline() override;
  Task<bool> RaiseBetAccept() override;
  Task<bool> Surrender() override;
  Task<> SendSmile(std::string smileId) override;
  Task<> SendPhrase(std::string phraseId) override;
  void CaptureFirstPlayerAction() override;

 private:
  void ShowOwnReaction(data::CollectionItemType type, const std::string& itemId);

  Inject<RoomDataModel> _room;
  Inject<RoomServerMethods> _server;
  Inject<AnalService> _analytics;
  bool _isFirstPlayerActionInGame = true;
};

}  // namespace client
