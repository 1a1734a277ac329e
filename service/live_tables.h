#pragma once

#include "data/games.h"
#include "data/lobby_rooms.h"
#include "games/match.h"
#include "hub.h"

namespace service {

/// The open tables of a game, as shown in the lobby. There is one list for each bet and, in Domino, for each mode.
/// Clients subscribe to a list and receive all changes to it.
template <class Game>
class LiveTables {
 public:
  using Table = data::LobbyRoomPreview<Game>;

  explicit LiveTables(Hub& hub) : _hub(hub) {}

  /// Adds or updates a table.
  void Update(const std::string& listName, const Table& table);
  void Remove(const std::string& listName, const std::string& id);

  /// Sends the whole list to the client, and later all changes to it.
  void Subscribe(Client& client, const std::string& listName);

  /// Notifies the subscribed clients of all changes since the last call.
  void SendPendingChanges();

 private:
  struct List {
    std::map<std::string, Table> tables;
    data::LobbyRoomUpdatesData<Game> changes;
  };

  Hub& _hub;
  std::map<std::string, List> _lists;
};

/// Returns the name of the list that contains tables with these settings. Only Domino has a mode.
std::string ListName(std::int64_t bet, std::string_view mode = "");
std::string ListName(const data::RoomSettingsOf<data::QuarnGame>& settings);
std::string ListName(const data::RoomSettingsOf<data::DominoGame>& settings);

/// The open tables of a game, with one hub for players in its lobby and another for players at a table.
template <class Game>
struct Lobby {
  Lobby(Api& api, Sessions& sessions)
      : hub('/' + std::string(Game::Route) + "/lobbySocket", api, sessions, /*hasOneClientPerPlayer=*/true),
        tableHub('/' + std::string(Game::Route) + "/gameSocket", api, sessions, /*hasOneClientPerPlayer=*/true) {}

  Hub hub;
  LiveTables<Game> tables{hub};
  Hub tableHub;
  std::function<std::unique_ptr<Match<Game>>(const typename Game::Settings& settings, core::Random& random)> makeMatch;
};

}  // namespace service
