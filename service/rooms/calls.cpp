/*
 * Lets players find, enter, play in and leave the rooms of both games. For each game, AddGame sets
 * up the table hub and the lobby routes, and AddQuarn or AddDomino then supplies the function that
 * deals a match and adds the moves. Lobby calls go through Doors, which picks or opens a table.
 * Calls on a hub go through AddCall, which looks up the room by its id, runs the action and turns
 * a Refusal into a result. AddRooms ties this together and moves the rooms on with each tick.
 */
#include <algorithm>

#include "guests.h"
#include "net/rest/quarn_headers.h"
#include "room_of.h"
#include "service/games/domino_match.h"
#include "service/games/quarn_match.h"
#include "service/service.h"
#include "util/result_keys.h"

namespace service {

namespace {

namespace Keys = client::ResultKeys;

/// A data::Room, whatever the game is.
struct RoomDescription {
  std::string Id;
  // Ready-made JSON text from the room, so this type need not know the settings of either game.
  json::Raw Settings;

  JSON(Id, Settings)
};

// The rooms of both games share one collection, so an id alone could name a room of the other
// game. Comparing the hubs rules that out, and the casts to a concrete match in AddMove and
// AddQuarn depend on it.
Room& RoomAt(const Service& service, const Hub& hub, const std::string& id) {
  Room& room = service.rooms.Get(id);
  if (&room.GetHub() != &hub) {
    throw Refusal(Keys::RoomDoesNotExist);
  }
  return room;
}

/// The room that a call names, if the player sits there.
Room& RoomOfCall(const Service& service, const Call& call) {
  // The route's {} is the room's id. Unlike RoomAt, this accepts a room of either game but
  // requires a seat in it.
  Room& room = service.rooms.Get(std::string(call.places[0]));
  if (!room.Find(call.player)) {
    throw Refusal(Keys::PlayerNotInTheRoom);
  }
  return room;
}

// Looks at one hub only, so a player may sit in a room of each game at the same time.
void RequireNoRoom(const Service& service, std::int64_t player, const Hub& hub) {
  if (service.rooms.FindOf(player, hub)) {
    throw Refusal(Keys::PlayerAlreadyInRoom);
  }
}

/// The ways into the rooms of a game.
template <class Game>
class Doors {
 public:
  using Table = RoomOf<data::LobbyRoom<Game>>;
  using Settings = data::RoomSettingsOf<Game>;

  // Holds nothing but references, so AddGame can copy it into its handlers. The service and the
  // lobby must outlive those.
  Doors(Service& service, Lobby<Game>& lobby) : _service(service), _lobby(lobby) {}

  /// Joins others who want the same, people first: somebody made up leaves a full table for them.
  data::RoomConnectionData Play(std::int64_t player, const Settings& settings) {
    Check(player, settings);
    Table* best = nullptr;
    // A private game never joins an existing table and goes straight to Open.
    if (!settings.IsPrivate) {
      // Pairs compare their first member first: a table with one person, (true, 1), beats one with
      // three made-up players, (false, 3). Among tables with people, the fuller one wins, and of
      // equals the first stays.
      auto rank = [](const Table& table) { return std::pair(table.HasPeople(), table.Sitters().size()); };
      for (Table* table :
           _service.rooms.FindAll<Table>([&](const Table& other) { return IsWanted(other, settings); })) {
        if (!best || rank(*table) > rank(*best)) {
          best = table;
        }
      }
    }
    Table& table = best ? *best : Open(player, settings);
    // IsWanted lets a full table through only if somebody made up sits there, so the search finds
    // one. They have to leave before the player sits down, or there would be no free seat.
    if (table.IsFull()) {
      table.Exit(std::ranges::find(table.Sitters(), true, &Sitter::isMadeUp)->Id());
    }
    table.SitDown(player);
    return table.Connection();
  }

  data::RoomConnectionData PlayWith(std::int64_t player, const Settings& settings,
                                    const std::vector<std::int64_t>& invited) {
    Check(player, settings);
    // All guests are checked before a table is opened, so a refusal here leaves no empty room
    // behind.
    for (std::int64_t other : invited) {
      CheckGuest(_service, _lobby.tableHub, player, other);
    }
    Table& table = Open(player, settings);
    table.SitDown(player);
    for (std::int64_t other : invited) {
      _service.invites.Send(table, player, other);
    }
    return table.Connection();
  }

 private:
  Table& Open(std::int64_t player, const Settings& settings) {
    // A private table gets the player's id and any other gets 0. The collection owns the table,
    // and callers only borrow the reference.
    return _service.rooms.Add(
        std::make_unique<Table>(_service, _lobby, settings, settings.IsPrivate ? player : std::int64_t{0}));
  }

  void Check(std::int64_t player, const Settings& settings) const {
    // The lobby has no `deal` until AddQuarn or AddDomino sets it, and until then every request
    // ends here.
    if (!_lobby.deal) {
      throw Refusal(Keys::NoGameServerAvailable);
    }
    RequireNoRoom(_service, player, _lobby.tableHub);
    if (!_service.configs.Allows(settings)) {
      throw Refusal(Keys::RoomUnsupportedRoomSettings);
    }
    // Chips equal to the bet are enough: 500 chips allow a bet of 500, and 499 do not.
    if (_service.accounts.CountChips(player) < settings.Bet) {
      throw Refusal(Keys::PlayerNotEnoughChips);
    }
  }

  static bool IsWanted(const Table& table, const Settings& settings) {
    auto isThere = [](const Sitter& sitter) { return !sitter.isMadeUp && sitter.isConnected; };
    // A full table still has room if somebody made up can give way and a connected person is there
    // to play with. One connected person with three made-up players qualifies; four people do not,
    // nor do three made-up players with a person who has lost the connection.
    bool hasRoom = !table.IsFull() || (std::ranges::any_of(table.Sitters(), isThere) &&
                                       std::ranges::any_of(table.Sitters(), &Sitter::isMadeUp));
    // Leaving out tables in Gameplay also means that Play never takes a made-up player out of a
    // running game.
    return hasRoom && !table.IsPrivate() && table.GetState() != Room::State::Gameplay && table.Bet() == settings.Bet &&
           table.GetSettings().SpecificGameSettings == settings.SpecificGameSettings;
  }

  Service& _service;
  Lobby<Game>& _lobby;
};

/// Lets the players at a table call something there. Each call names the table first.
template <class... Args, class Action>
void AddCall(Service& service, Hub& hub, const std::string& name, Action action) {
  // The action is copied because it is local to this call, while the handler stays in the hub. The
  // service and the hub are kept by reference.
  hub.On(name, [&, action](Client& client, const std::string& id, const Args&... arguments) {
    try {
      // The lookup is inside the try block too, so a wrong room is answered in the same way as a
      // refused move.
      action(RoomAt(service, hub, id), client.owner.Player, arguments...);
      // With no delay, the rooms are run once more before the answer goes out, with no time added,
      // instead of waiting for the next tick.
      if (service.situation.OpponentDelay == 0) {
        service.rooms.Pass(0);  // for those who take no time
      }
      return data::HubInvokeResult{.Success = true};
    } catch (const Refusal& refusal) {
      // A Refusal made from a key has that key as its what(). Other exceptions are not caught
      // here.
      return data::HubInvokeResult{.ErrorKey = refusal.what(), .Message = refusal.what()};
    }
  });
}

template <class... Args>
void AddMethod(Service& service, Hub& hub, const std::string& name, void (Room::*method)(std::int64_t, Args...)) {
  // The argument types come from the method's own signature. Without their const and reference
  // they name plain values, so a `const std::string&` is received as a std::string.
  AddCall<std::remove_cvref_t<Args>...>(
      service, hub, name,
      [method](Room& room, std::int64_t player, const auto&... arguments) { (room.*method)(player, arguments...); });
}

/// The moves of a game are methods of its match.
template <class M, class... Args>
void AddMove(Service& service, Hub& hub, const std::string& name, std::string (M::*move)(int, Args...)) {
  AddCall<std::remove_cvref_t<Args>...>(
      service, hub, name, [move](Room& room, std::int64_t player, const auto&... arguments) {
        // The room supplies the match and the player's seat. The cast holds because RoomAt has
        // checked the hub, and the matches on a hub come from its own lobby's `deal`.
        room.Play(player,
                  [&](AnyMatch& match, int seat) { return (static_cast<M&>(match).*move)(seat, arguments...); });
      });
}

void AddTableHub(Service& service, Hub& hub) {
  // Taking a seat happens through the lobby routes; joining the hub only marks the sitter as
  // connected. A client that still believes it is in a room is told that it is not.
  hub.Joined = [&](Client& client) {
    if (Room* room = service.rooms.FindOf(client.owner.Player, hub)) {
      room->Connect(client.owner.Player, true);
    } else {
      client.peer->Call("Game_RemovedFromRoom", data::KickReason::PlayerIsNotInRoom);
    }
  };
  // A lost connection does not call Exit, so the player can join the hub again and be marked as
  // connected.
  hub.Left = [&](std::int64_t player) {
    if (Room* room = service.rooms.FindOf(player, hub)) {
      room->Connect(player, false);
    }
  };
  AddMethod(service, hub, "Ready", &Room::Ready);
  AddMethod(service, hub, "ChangeSeat", &Room::ChangeSeat);
  AddMethod(service, hub, "SetRoomPrivacy", &Room::SetPrivacy);
  AddMethod(service, hub, "RaiseBetInitiate", &Room::InitiateRaise);
  AddMethod(service, hub, "RaiseBetAccept", &Room::AcceptRaise);
  AddMethod(service, hub, "RaiseBetDecline", &Room::DeclineRaise);
  AddMethod(service, hub, "Surrender", &Room::Surrender);
  AddMethod(service, hub, "SendSmile", &Room::SendSmile);
  AddMethod(service, hub, "SendPhrase", &Room::SendPhrase);
  // Inviting is the work of service.invites and not a method of Room, so it cannot go through
  // AddMethod.
  AddCall<std::int64_t>(service, hub, "SendInvite", [&](Room& room, std::int64_t player, std::int64_t to) {
    service.invites.Send(room, player, to);
  });
  // Who looks away keeps the seat, and the time goes on.
  AddCall<bool>(service, hub, "SetApplicationFocus", [](Room& room, std::int64_t player, bool) {
    if (!room.Find(player)) {
      throw Refusal(Keys::PlayerNotInThisRoom);
    }
  });
}

void AddQuarn(Service& service) {
  Hub& hub = service.quarn.tableHub;
  // Setting this opens the lobby, as Doors::Check refuses everybody without it.
  service.quarn.deal = [](const data::QuarnSettings& settings, core::Random& random) {
    return std::make_unique<QuarnMatch>(settings, random);
  };
  AddMove(service, hub, "Attack", &QuarnMatch::Attack);
  AddMove(service, hub, "Defend", &QuarnMatch::Defend);
  AddMove(service, hub, "ThrowIn", &QuarnMatch::ThrowIn);
  AddMove(service, hub, "Transfer", &QuarnMatch::Transfer);
  AddMove(service, hub, "Take", &QuarnMatch::Take);
  AddMove(service, hub, "Pass", &QuarnMatch::Pass);
  AddCall<>(service, hub, "PurchaseReleaseVisibility", [&](Room& room, std::int64_t player) {
    room.PlayAside(player, [&](AnyMatch& match, int seat) -> std::string {
      auto& cards = static_cast<QuarnMatch&>(match);
      // Somebody who already sees the release pays nothing, so repeating the call does no harm.
      if (!cards.SeesRelease(seat)) {
        // The negative amount takes the tickets away. Paying comes first, so if it throws, the
        // release stays hidden.
        service.accounts.Pay(player, data::Currency::Tickets, -QuarnMatch::ReleasePrice,
                             data::ResourcesUpdateReason::ShopPurchase);
        cards.ShowRelease(seat);
      }
      return "";
    });
  });
}

void AddDomino(Service& service) {
  Hub& hub = service.domino.tableHub;
  service.domino.deal = [](const data::DominoSettings& settings, core::Random& random) {
    return std::make_unique<DominoMatch>(settings, random);
  };
  // A name such as "Attack" can serve both games because each has its own hub.
  AddMove(service, hub, "Lead", &DominoMatch::Lead);
  AddMove(service, hub, "Attack", &DominoMatch::Attack);
  AddMove(service, hub, "DrawBoneyard", &DominoMatch::DrawBoneyard);
}

template <class Game>
void AddGame(Service& service, Lobby<Game>& lobby) {
  AddTableHub(service, lobby.tableHub);
  Doors<Game> doors(service, lobby);
  const std::string path = std::string("POST /") + Game::Route + "/lobby/";
  // Each handler gets its own copy of `doors`, which ends with this function. It is mutable
  // because Play is not const.
  service.api.Add(path + "play", [doors](const Call& call, const data::RoomSettingsOf<Game>& settings) mutable {
    return doors.Play(call.player, settings);
  });
  // The wish serves as the room's settings and also carries the list of guests.
  service.api.Add(path + "createRoomAndInvitePlayer",
                  [doors](const Call& call, const data::RoomSettingWithInvitePlayer<Game>& wish) mutable {
                    return doors.PlayWith(call.player, wish, wish.InvitePlayers);
                  });
}

}  // namespace

void AddRooms(Service& service) {
  Api& api = service.api;
  AddGame(service, service.quarn);
  AddQuarn(service);
  AddGame(service, service.domino);
  AddDomino(service);
  // The rooms move on first, so both Tell calls work with the state after this tick.
  service.ticks.push_back([&](double seconds) {
    service.rooms.Pass(seconds);
    service.quarn.tables.Tell();
    service.domino.tables.Tell();
  });

  api.Add("POST /lobby/{}/enter", [&](const Call& call) {
    Room& room = service.rooms.Get(std::string(call.places[0]));
    // Somebody who already sits here skips the checks, so entering again works as a way back.
    // Others must not sit in another room of the same game, and a private room with free seats
    // takes only invited players.
    if (!room.Find(call.player)) {
      RequireNoRoom(service, call.player, room.GetHub());
      // Who was invited to one that is full by now is no longer, and has to hear that it is full.
      if (room.IsPrivate() && !room.IsFull() && !room.IsInvited(call.player)) {
        throw Refusal(Keys::RoomUnavailable);
      }
    }
    room.SitDown(call.player);
    return room.Connection();
  });
  api.Add("GET /lobby/connectionData", [&](const Call& call) {
    // Any other value of the header means quarn. A player without a room in that game gets an
    // empty answer, not an error.
    bool isDomino = call.Header(client::QuarnHeaders::GameType) == data::DominoGame::Name;
    const Room* room = service.rooms.FindOf(call.player, isDomino ? service.domino.tableHub : service.quarn.tableHub);
    return room ? std::optional(room->Connection()) : std::nullopt;
  });
  api.AddBeside("GET /game/{}", {}, [&](const Call& call) {
    const Room& room = RoomOfCall(service, call);
    return RoomDescription{room.id, room.GetSettingsText()};
  });
  api.AddBeside("GET /game/{}/getPlayerInvites", {}, [&](const Call& call) {
    // Asking for the answers also changes the room, so this is more than a plain read.
    Room& room = RoomOfCall(service, call);
    room.LetChooseGuests();  // as the clients ask when they show the friends
    return service.invites.GetAnswers(room.id);
  });
  api.AddBeside("POST /game/{}/exit", {}, [&](const Call& call) { RoomOfCall(service, call).Exit(call.player); });
  api.Add("POST /lobby/claimNewAvailableBet", [](const Call&) { throw Refusal(Keys::PlayerHaveNoNewAvailableBet); });
}

}  // namespace service
