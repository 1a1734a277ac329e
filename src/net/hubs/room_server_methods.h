#pragma once

#include "data/games.h"
#include "game_socket_service.h"
#include "net/rest/rest_caller.h"

namespace client {

class AuthorizedRestService;
class LobbyServerMethods;

/// Asks the servers for a table, and calls what every game has at one. The calls at a table tell whether the server has
/// agreed.
class RoomServerMethods : public Service {
 public:
  using RoomId = const std::string&;
  using Connection = Task<RequestResultOf<data::RoomConnectionData>>;

  // The ways into a room. It is left to whoever calls to tell the player why there is none.
  Connection EnterRoomAsync(std::string roomId);
  Task<RequestResultOf<std::vector<data::PlayerInviteInfo>>> GetPlayerInvites(std::string gameServerUrl,
                                                                              std::string roomId,
                                                                              CancellationToken token = {});
  Task<RequestResult> ExitRoomAsync(std::string gameServerUrl, std::string roomId);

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

  /// Tells the others whether the player looks at the table. Tries again some times, until there is something newer to
  /// tell.
  Task<> SetApplicationFocusAsync(std::string roomId, bool isInFocus, CancellationToken token = {});

 protected:
  Connection Enter(std::string url, std::optional<std::string> body = {});

  template <class... Args>
  Task<bool> Call(const char* method, const std::string& roomId, const Args&... arguments) {
    return IsSuccess(_socket->HubInvoke(method, roomId, arguments...));
  }

  Inject<AuthorizedRestService> _rest;

 private:
  static Task<bool> IsSuccess(Task<HubInvokeResult> call);

  Inject<LobbyServerMethods> _lobby;
  Inject<GameSocketService> _socket;
  int _focusReport = 0;  // the newest
};

/// The calls of a table that are different in each game: the ways into a room.
template <class Game>
class RoomServerMethodsOf : public RoomServerMethods {
 public:
  Connection PlayAsync(data::RoomSettingsOf<Game> settings);
  Connection CreateRoomAndInvitePlayerAsync(data::RoomSettingsOf<Game> settings, std::int64_t playerId);
  Task<RequestResultOf<data::Room<Game>>> GetRoomAsync(std::string gameServerUrl, std::string roomId,
                                                       CancellationToken token = {});
};

/// The moves of the card game. A card goes by its number.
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

/// The moves of Domino.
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
