#pragma once

#include "client.h"
#include "data/game_messages.h"
#include "engine/core/scope.h"

namespace client {

class AnalService;
class RoomDataModel;
class RoomServerMethods;

/// What a player can do at every table. The calls tell whether the server has agreed.
class BaseGameActions : public Service {
 public:
  /// Somebody, maybe this player, smiles or says something.
  Event<std::int64_t, data::CollectionItemType, std::string> PlayerReactionShown;

  /// Somebody at the table has given something to another.
  Event<data::GameGift> GiftShown;

  virtual Task<bool> Ready() = 0;
  virtual Task<> SetApplicationFocus(bool isInFocus, CancellationToken token) = 0;
  virtual Task<bool> RaiseBetInitiate() = 0;
  virtual Task<bool> RaiseBetDecline() = 0;
  virtual Task<bool> RaiseBetAccept() = 0;
  virtual Task<bool> Surrender() = 0;

  // The player sees these, whatever the server says.
  virtual Task<> SendSmile(std::string smileId) = 0;
  virtual Task<> SendPhrase(std::string phraseId) = 0;

  /// Counts the first time that the player does something in this room.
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
  Inject<AnalService> _analService;
  bool _isFirstPlayerActionInGame = true;
};

}  // namespace client
