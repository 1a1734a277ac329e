#pragma once

#include "data/games.h"
#include "game_socket_service.h"
#include "net/rest/rest_caller.h"

namespace client {

class AuthorizedRestService;
class LobbyServerMethods;

/// Lets the player enter and leave a room, and calls the hub methods that all games share. Methods that return a bool
/// return true if the server accepts the call.
class RoomServerMethods : public Service {
 public:
  using RoomId = const std::string&;
  using ConnectionTask = Task<RequestResultOf<data::RoomConnectionData>>;

  // Enter and leave a room. The caller must show errors to the player.
  ConnectionTask EnterRoomAsync(std::string roomId);
  Task<RequestResult> ExitRoomAsync(std::string gameServerUrl, std::string roomId);

  Task<RequestResultOf<std::vector<data::PlayerInviteInfo>>> GetPlayerInvites(std::string gameServerUrl,
                                                                              std::string roomId,
                                                                              CancellationToken token = {});

  Task<bool> ReadyAsync(RoomId room) { return Call("Ready", room); }
  Task<bool> ChangeSeatAsync(RoomId room, int seatIndex) { return Call("ChangeSeat", room, seatIndex); }
  Task<bool> RaiseBetInitiate(RoomId room) { return Call("RaiseBetInitiate", room); }
  Task<bool> RaiseBetAccept(RoomId room) { return Call("RaiseBetAccept", room); }
  Task<bool> RaiseBetDecline(RoomId room) { return Call("RaiseBetDecline", room); }
  Task<bool> SendSmile(RoomId room, const std::string& smileId) { return Call("SendSmile", room, smileId); }
  Task<bool> SendPhrase(RoomId room, const std::string& phraseId) { return Call("SendPhrase", room, phraseId); }
  Task<bool> SetRoomPrivate(RoomId room, bool isPrivate) { return Call("SetRoomPrivacy", room, isPrivate); }
  Task<HubInvokeResult> SendInvite(RoomId room, std::int64_t toPlayerId) {
    return _socket->HubInvoke("SendInvite", room, toPlayerId);
  }
  Task<bool> SurrenderAsync(RoomId room) { return Call("Surrender", room); }

  /// Reports whether the player is looking at the table. If this fails, retries a few times, unless it has been called
  /// again in the meantime.
  Task<> SetApplicationFocusAsync(std::string roomId, bool isInFocus, CancellationToken token = {});

 protected:
  ConnectionTask SendEnterRequest(std::string url, std::optional<std::string> body = {});

  template <class... Args>
  Task<bool> Call(const char* method, const std::string& roomId, const Args&... arguments) {
    return AwaitSuccess(_socket->HubInvoke(method, roomId, arguments...));
  }

  Inject<AuthorizedRestService> _rest;

 private:
  static Task<bool> AwaitSuccess(Task<HubInvokeResult> call);

  Inject<LobbyServerMethods> _lobby;
  Inject<GameSocketService> _socket;
  int _lastFocusReportId = 0;  // id of the latest report
};

/// Room requests whose parameters or responses depend on the game.
template <class Game>
class RoomServerMethodsOf : public RoomServerMethods {
 public:
  ConnectionTask PlayAsync(data::RoomSettingsOf<Game> settings);
  ConnectionTask CreateRoomAndInvitePlayerAsync(data::RoomSettingsOf<Game> settings, std::int64_t playerId);
  Task<RequestResultOf<data::Room<Game>>> GetRoomAsync(std::string gameServerUrl, std::string roomId,
                                                       CancellationToken token = {});
};

/// Sends the player's moves in the card game. `cardId` is the card's code, see data::AsInt.
class QuarnRoomServerMethods : public RoomServerMethodsOf<data::QuarnGame> {
 public:
  Task<bool> AttackCardAsync(RoomId room, int cardId) { return Call("Attack", room, cardId); }
  Task<bool> ThrowInCardAsync(RoomId room, int cardId) { return Call("ThrowIn", room, cardId); }
  Task<bool> DefendCardAsync(RoomId room, int attackingCardId, int cardId) {
    return Call("Defend", room, attackingCardId, cardId);
  }
  Task<bool> TransferCardAsync(RoomId room, int cardId) { return Call("Transfer", room, cardId); }
  Task<bool> TakeCardsAsync(RoomId room) { return Call("Take", room); }
  Task<bool> PassAsync(RoomId room) { return Call("Pass", room); }
  Task<bool> PurchaseReleaseCardsVisibility(RoomId room) { return Call("PurchaseReleaseVisibility", room); }
};

/// Sends the player's moves in Domino.
class DominoRoomServerMethods : public RoomServerMethodsOf<data::DominoGame> {
 public:
  Task<bool> LeadAsync(RoomId room, const data::DominoTileSchema& tile) { return Call("Lead", room, tile); }
  Task<bool> AttackAsync(RoomId room, const data::DominoTileSchema& tile, int connectToTileIndex) {
    return Call("Attack", room, tile, connectToTileIndex);
  }
  Task<bool> DrawBoneyardAsync(RoomId room, int boneyardSlotIndex) {
    return Call("DrawBoneyard", room, boneyardSlotIndex);
  }
};

}  // namespace client
