#pragma once

#include "data/games.h"
#include "data/lobby_rooms.h"
#include "games/match.h"
#include "hub.h"

namespace service {

/// The open tables of a game, which the lobby shows: a list for each stake and, in Domino, each mode. Whoever looks at
/// a list hears of its changes.
template <class Game>
class LiveTables {
 public:
  using Table = data::LobbyRoomPreview<Game>;

  explicit LiveTables(Hub& hub) : _hub(hub) {}

  /// Adds a table, or changes what is known of it.
  void Show(const std::string& list, const Table& table);
  void Remove(const std::string& list, const std::string& id);

  /// Gives the client the whole list, and from then on the changes.
  void Subscribe(Client& client, const std::string& list);

  /// Tells what has changed since the last time.
  void Tell();

 private:
  struct List {
    std::map<std::string, Table> tables;
    data::LobbyRoomUpdatesData<Game> changes;
  };

  Hub& _hub;
  std::map<std::string, List> _lists;
};

/// The list to which a table belongs.
std::string ListOf(const data::RoomSettingsOf<data::QuarnGame>& settings);
std::string ListOf(const data::RoomSettingsOf<data::DominoGame>& settings);

/// Where the players of a game find each other, and where they play.
template <class Game>
struct Lobby {
  Lobby(Api& api, Sessions& sessions)
      : hub('/' + std::string(Game::Route) + "/lobbySocket", api, sessions, true),
        tableHub('/' + std::string(Game::Route) + "/gameSocket", api, sessions, true) {}

  Hub hub;
  LiveTables<Game> tables{hub};
  Hub tableHub;
  std::function<std::unique_ptr<Match<Game>>(const typename Game::Settings& settings, core::Random& random)> deal;
};

}  // namespace service
