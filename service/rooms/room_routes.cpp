#include <algorithm>
#include <utility>

#include "game_room.h"
#include "invite_rules.h"
#include "service/games/domino_match.h"
#include "service/games/quarn_match.h"
#include "service/service.h"
#include "util/result_keys.h"

namespace service {

namespace {

namespace Keys = client::ResultKeys;

/// Like data::Room, but for any game, because the settings are JSON.
struct RoomDescription {
  std::string Id;
  json::Raw Settings;

  JSON(Id, Settings)
};

Room& GetRoom(const Service& service, const Hub& hub, const std::string& id) {
  Room& room = service.rooms.Get(id);
  if (&room.GetHub() != &hub) {
    throw ApiError(Keys::RoomDoesNotExist);
  }
  return room;
}

/// Returns the room whose id is in the path of a call. Throws ApiError if the caller isn't in that room.
Room& GetCallerRoom(const Service& service, const Call& call) {
  Room& room = service.rooms.Get(std::string(call.pathParameters[0]));
  if (!room.Find(call.player)) {
    throw ApiError(Keys::PlayerNotInTheRoom);
  }
  return room;
}

void RequireNoRoom(const Service& service, std::int64_t player, const Hub& hub) {
  if (service.rooms.FindByPlayer(player, hub)) {
    throw ApiError(Keys::PlayerAlreadyInRoom);
  }
}

/// Finds or opens tables for the players of a game.
template <class Game>
class Matchmaker {
 public:
  using Table = GameRoom<data::LobbyRoom<Game>>;
  using Settings = data::RoomSettingsOf<Game>;

  Matchmaker(Service& service, Lobby<Game>& lobby) : _service(service), _lobby(lobby) {}

  /// Joins a table with the same settings, preferably one with humans, or opens a new one. If the table is full, a bot
  /// gives up its seat.
  data::RoomConnectionData JoinTable(std::int64_t player, const Settings& settings) const {
    CheckCanPlay(player, settings);
    Table* existingTable = settings.IsPrivate ? nullptr : FindBestTable(player, settings);
    Table& table = existingTable ? *existingTable : OpenTable(player, settings);
    if (table.IsFull()) {
      table.Exit(FindReplaceableBot(table).value());
    }
    table.SitDown(player);
    return table.Connection();
  }

  data::RoomConnectionData OpenTableAndInvite(std::int64_t player, const Settings& settings,
                                              const std::vector<std::int64_t>& invitedPlayers) const {
    CheckCanPlay(player, settings);
    for (std::int64_t other : invitedPlayers) {
      CheckCanInvite(_service, _lobby.tableHub, player, other);
    }
    Table& table = OpenTable(player, settings);
    table.SitDown(player);
    for (std::int64_t other : invitedPlayers) {
      _service.invites.Send(table, player, other);
    }
    return table.Connection();
  }

 private:
  Table& OpenTable(std::int64_t player, const Settings& settings) const {
    std::int64_t owner = settings.IsPrivate ? player : 0;
    return _service.rooms.Add(std::make_unique<Table>(_service, _lobby, settings, owner));
  }

  /// Returns null if no table is suitable.
  Table* FindBestTable(std::int64_t player, const Settings& settings) const {
    std::vector<Table*> tables =
        _service.rooms.FindAll<Table>([&](const Table& table) { return IsSuitable(table, player, settings); });
    auto rank = [](const Table* table) { return std::pair(table->HasHumans(), table->Players().size()); };
    auto bestTable = std::ranges::max_element(tables, {}, rank);
    return bestTable == tables.end() ? nullptr : *bestTable;
  }

  void CheckCanPlay(std::int64_t player, const Settings& settings) const {
    if (!_lobby.makeMatch) {
      throw ApiError(Keys::NoGameServerAvailable);
    }
    RequireNoRoom(_service, player, _lobby.tableHub);
    if (!_service.configs.Allows(settings)) {
      throw ApiError(Keys::RoomUnsupportedRoomSettings);
    }
    if (_service.accounts.CountChips(player) < settings.Bet) {
      throw ApiError(Keys::PlayerNotEnoughChips);
    }
  }

  bool IsSuitable(const Table& table, std::int64_t player, const Settings& settings) const {
    bool hasSameSettings =
        table.Bet() == settings.Bet && table.GetSettings().SpecificGameSettings == settings.SpecificGameSettings;
    bool canBeJoined = !table.IsPrivate() && table.GetState() != Room::State::Gameplay;
    bool hasSeat = table.HasSeatFor(player) || (table.IsFull() && FindReplaceableBot(table));
    return hasSameSettings && canBeJoined && hasSeat;
  }

  /// Returns a bot that can give up its seat, because a human is waiting at the table. Friends of the humans stay.
  std::optional<std::int64_t> FindReplaceableBot(const Table& table) const {
    const std::vector<RoomPlayer>& players = table.Players();
    auto isConnectedHuman = [](const RoomPlayer& roomPlayer) { return !roomPlayer.isBot && roomPlayer.isConnected; };
    auto isReplaceable = [&](const RoomPlayer& bot) {
      auto isFriend = [&](const RoomPlayer& other) {
        return !other.isBot && _service.friendships.AreFriends(other.Id(), bot.Id());
      };
      return bot.isBot && std::ranges::none_of(players, isFriend);
    };
    auto bot = std::ranges::find_if(players, isReplaceable);
    bool canReplace = bot != players.end() && std::ranges::any_of(players, isConnectedHuman);
    return canReplace ? std::optional(bot->Id()) : std::nullopt;
  }

  Service& _service;
  Lobby<Game>& _lobby;
};

/// Adds a hub method for players in a room. Clients pass the id of the room as the first argument.
template <class... Args, class Action>
void AddRoomMethod(Service& service, Hub& hub, const std::string& name, Action action) {
  hub.On(name, [&, action](Client& client, const std::string& id, const Args&... arguments) {
    try {
      action(GetRoom(service, hub, id), client.owner.Player, arguments...);
      bool shouldBotsActNow = service.settings.BotDelayFactor == 0;  // so that tests can play a game in a moment
      if (shouldBotsActNow) {
        service.rooms.Tick(0);
      }
      return data::HubInvokeResult{.Success = true};
    } catch (const ApiError& error) {
      return data::HubInvokeResult{.ErrorKey = error.what(), .Message = error.what()};
    }
  });
}

template <class... Args>
void AddRoomMethod(Service& service, Hub& hub, const std::string& name, void (Room::*method)(std::int64_t, Args...)) {
  AddRoomMethod<std::remove_cvref_t<Args>...>(
      service, hub, name,
      [method](Room& room, std::int64_t player, const auto&... arguments) { (room.*method)(player, arguments...); });
}

/// Adds a hub method that makes a move in the game, for example "Attack".
template <class M, class... Args>
void AddMoveMethod(Service& service, Hub& hub, const std::string& name, std::string (M::*move)(int, Args...)) {
  AddRoomMethod<std::remove_cvref_t<Args>...>(
      service, hub, name, [move](Room& room, std::int64_t player, const auto&... arguments) {
        room.Play(player,
                  [&](AnyMatch& match, int seat) { return (static_cast<M&>(match).*move)(seat, arguments...); });
      });
}

void AddTableHub(Service& service, Hub& hub) {
  hub.OnJoined = [&](Client& client) {
    if (Room* room = service.rooms.FindByPlayer(client.owner.Player, hub)) {
      room->SetConnected(client.owner.Player, /*isConnected=*/true);
    } else {
      client.peer->Call("Game_RemovedFromRoom", data::KickReason::PlayerIsNotInRoom);
    }
  };
  hub.OnLeft = [&](std::int64_t player) {
    if (Room* room = service.rooms.FindByPlayer(player, hub)) {
      room->SetConnected(player, /*isConnected=*/false);
    }
  };
  AddRoomMethod(service, hub, "Ready", &Room::ConfirmReady);
  AddRoomMethod(service, hub, "ChangeSeat", &Room::ChangeSeat);
  AddRoomMethod(service, hub, "SetRoomPrivacy", &Room::SetPrivacy);
  AddRoomMethod(service, hub, "RaiseBetInitiate", &Room::InitiateRaise);
  AddRoomMethod(service, hub, "RaiseBetAccept", &Room::AcceptRaise);
  AddRoomMethod(service, hub, "RaiseBetDecline", &Room::DeclineRaise);
  AddRoomMethod(service, hub, "Surrender", &Room::Surrender);
  AddRoomMethod(service, hub, "SendSmile", &Room::SendSmile);
  AddRoomMethod(service, hub, "SendPhrase", &Room::SendPhrase);
  AddRoomMethod<std::int64_t>(service, hub, "SendInvite", [&](Room& room, std::int64_t player, std::int64_t to) {
    service.invites.Send(room, player, to);
  });
  // Changes nothing: players whose client is in the background keep their seat, and their turn timer keeps running.
  AddRoomMethod<bool>(service, hub, "SetApplicationFocus", [](Room& room, std::int64_t player, bool) {
    if (!room.Find(player)) {
      throw ApiError(Keys::PlayerNotInThisRoom);
    }
  });
}

/// Lets a player see the discard pile for the rest of the game. Only the first call is charged.
void BuyDiscardPileVisibility(Service& service, Room& room, std::int64_t player) {
  room.PlayOutOfTurn(player, [&](AnyMatch& match, int seat) {
    auto& quarnMatch = static_cast<QuarnMatch&>(match);
    if (!quarnMatch.CanSeeDiscardPile(seat)) {
      service.accounts.AdjustBalance(player, data::Currency::Tickets, -QuarnMatch::DiscardPilePrice,
                                     data::ResourcesUpdateReason::ShopPurchase);
      quarnMatch.RevealDiscardPile(seat);
    }
    return Room::NoError;
  });
}

void AddQuarnMethods(Service& service) {
  Hub& hub = service.quarn.tableHub;
  service.quarn.makeMatch = [](const data::QuarnSettings& settings, core::Random& random) {
    return std::make_unique<QuarnMatch>(settings, random);
  };
  AddMoveMethod(service, hub, "Attack", &QuarnMatch::Attack);
  AddMoveMethod(service, hub, "Defend", &QuarnMatch::Defend);
  AddMoveMethod(service, hub, "ThrowIn", &QuarnMatch::ThrowIn);
  AddMoveMethod(service, hub, "Transfer", &QuarnMatch::Transfer);
  AddMoveMethod(service, hub, "Take", &QuarnMatch::Take);
  AddMoveMethod(service, hub, "Pass", &QuarnMatch::Pass);
  AddRoomMethod(service, hub, "PurchaseReleaseVisibility",
                [&](Room& room, std::int64_t player) { BuyDiscardPileVisibility(service, room, player); });
}

void AddDominoMethods(Service& service) {
  Hub& hub = service.domino.tableHub;
  service.domino.makeMatch = [](const data::DominoSettings& settings, core::Random& random) {
    return std::make_unique<DominoMatch>(settings, random);
  };
  AddMoveMethod(service, hub, "Lead", &DominoMatch::Lead);
  AddMoveMethod(service, hub, "Attack", &DominoMatch::LayTile);
  AddMoveMethod(service, hub, "DrawBoneyard", &DominoMatch::DrawBoneyard);
}

template <class Game>
void AddGame(Service& service, Lobby<Game>& lobby) {
  AddTableHub(service, lobby.tableHub);
  Matchmaker<Game> matchmaker(service, lobby);
  const std::string path = std::string("POST /") + Game::Route + "/lobby/";
  service.api.Add(path + "play", [matchmaker](const Call& call, const data::RoomSettingsOf<Game>& settings) {
    return matchmaker.JoinTable(call.player, settings);
  });
  service.api.Add(path + "createRoomAndInvitePlayer",
                  [matchmaker](const Call& call, const data::RoomSettingWithInvitePlayer<Game>& request) {
                    return matchmaker.OpenTableAndInvite(call.player, request, request.InvitePlayers);
                  });
}

}  // namespace

void AddRoomRoutes(Service& service) {
  Api& api = service.api;
  AddGame(service, service.quarn);
  AddQuarnMethods(service);
  AddGame(service, service.domino);
  AddDominoMethods(service);
  service.tickHandlers.push_back([&, lastTime = service.settings.NowSeconds()](double seconds) mutable {
    std::int64_t now = service.settings.NowSeconds();
    std::int64_t elapsedSeconds = now - lastTime;
    lastTime = now;
    // `seconds` doesn't include the time in which the computer was suspended.
    std::int64_t suspendedSeconds = elapsedSeconds - static_cast<std::int64_t>(seconds);
    if (suspendedSeconds > 1) {  // otherwise, it is only a rounding error
      service.rooms.PostponeClientTimers(suspendedSeconds);
    }
    service.rooms.Tick(seconds);
    service.quarn.tables.SendPendingChanges();
    service.domino.tables.SendPendingChanges();
  });

  api.Add("POST /lobby/{}/enter", [&](const Call& call) {
    Room& room = service.rooms.Get(std::string(call.pathParameters[0]));
    if (!room.Find(call.player)) {
      RequireNoRoom(service, call.player, room.GetHub());
      // Invitations end when a room is full. In that case, report that it is full.
      if (room.IsPrivate() && !room.IsFull() && !room.IsInvited(call.player)) {
        throw ApiError(Keys::RoomUnavailable);
      }
      if (!room.HasSeatFor(call.player)) {
        throw ApiError(Keys::RoomIsFilled);
      }
    }
    room.SitDown(call.player);
    return room.Connection();
  });
  api.Add("GET /lobby/connectionData", [&](const Call& call) {
    const Hub& tableHub = call.IsFromDomino() ? service.domino.tableHub : service.quarn.tableHub;
    const Room* room = service.rooms.FindByPlayer(call.player, tableHub);
    return room ? std::optional(room->Connection()) : std::nullopt;
  });
  api.AddAtRoot("GET /game/{}", {}, [&](const Call& call) {
    const Room& room = GetCallerRoom(service, call);
    return RoomDescription{room.id, room.GetSettingsJson()};
  });
  api.AddAtRoot("GET /game/{}/getPlayerInvites", {}, [&](const Call& call) {
    Room& room = GetCallerRoom(service, call);
    room.ReserveSeatsForFriends();  // clients repeat this request while the player chooses friends to invite
    return service.invites.GetStatuses(room.id);
  });
  api.AddAtRoot("POST /game/{}/exit", {}, [&](const Call& call) { GetCallerRoom(service, call).Exit(call.player); });
  // Players don't have to unlock bets here, so there is never a new one.
  api.Add("POST /lobby/claimNewAvailableBet", [](const Call&) { throw ApiError(Keys::PlayerHaveNoNewAvailableBet); });
}

}  // namespace service
