/*
 * Fills the lobby with tables of made-up players and keeps them changing while a client is
 * subscribed to their list. Each tick adds to the number of changes due in the watched lists, and
 * each change picks a random place in a list and opens, fills, empties or closes a table there.
 * The result is passed on to the lobby's live tables, which the subscribers see. AddMadeUpTables
 * registers the lists and the subscription handlers for both games.
 */
#include <algorithm>

#include "engine/core/random.h"
#include "service.h"

namespace service {

namespace {

constexpr int MostTables = 20;  // in a list
constexpr int FirstChanges = 100;

// The upper bound of Integer is exclusive, so the result is a valid index as long as `values`
// isn't empty. The returned reference points into `values`.
template <class T>
const T& Pick(core::Random& random, const std::vector<T>& values) {
  return values[random.Integer(0, static_cast<int>(values.size()))];
}

// The unnamed parameter is the mode that Domino needs; it is here so that Open can call Pick in
// the same way for both games.
data::QuarnSettings Pick(core::Random& random, const data::QuarnLobbyConfig& config, int) {
  data::QuarnSettings settings;
  settings.Seats = Pick(random, config.Seats);
  // Draws again until there are at least 6 cards for each seat: with 5 seats, a deck of 24 is
  // rejected and one of 36 accepted. The configuration must offer a large enough deck for every
  // number of seats, or this never ends.
  do {
    settings.DeckSize = Pick(random, config.DeckSizes);
  } while (settings.DeckSize < 6 * settings.Seats);
  settings.Mode = random.Integer(0, 2) ? data::QuarnGameMode::ThrowIn : data::QuarnGameMode::Transferring;
  // Up to 3 seats, it is always Neighbours; above that, either value is equally likely.
  settings.ThrowInMode =
      settings.Seats > 3 && random.Integer(0, 2) ? data::ThrowInMode::All : data::ThrowInMode::Neighbours;
  return settings;
}

// `mode` is an index into GameModes, not the value of the enumeration. Seats and team size come
// from the same table entry, so that they fit together.
data::DominoSettings Pick(core::Random& random, const data::DominoLobbyConfig& config, int mode) {
  const data::DominoGameModeClientConfig& choices = config.GameModes[mode];
  const data::DominoTableClientConfig& table = Pick(random, choices.Tables);
  data::DominoSettings settings;
  settings.Seats = table.TableSeats;
  settings.Mode = choices.GameMode;
  settings.TargetScore = Pick(random, choices.TargetScores);
  settings.TeamSize = table.TeamSize;
  return settings;
}

/// Lets players who are made up open tables, sit down and leave, where somebody looks on.
template <class Game>
class MadeUpTables {
 public:
  using Table = data::LobbyRoomPreview<Game>;

  MadeUpTables(Accounts& accounts, Lobby<Game>& lobby, const typename Game::LobbyConfig& config)
      : _accounts(accounts), _lobby(lobby), _config(config) {}

  /// A list that is offered, with its mode by the place in the configuration.
  void AddList(const std::string& name, int bet, int mode) { _lists[name] = {bet, mode}; }

  void Subscribe(Client& client, const std::string& name) {
    auto list = _lists.find(name);
    // A list gets its first tables when somebody subscribes while it is empty. This comes before
    // the subscription, so that the full state sent to the client already has them.
    if (list != _lists.end() && list->second.tables.empty()) {
      for (int i = 0; i < FirstChanges; ++i) {
        Change(name, list->second);
      }
    }
    _lobby.tables.Subscribe(client, name);
  }

  /// So many changes in each list at which somebody looks.
  void Change(double count) {
    std::set<std::string> watched = _lobby.hub.Topics();
    for (auto& [name, list] : _lists) {
      // Fractions carry over to later calls: with 0.4 per call, the third one reaches 1.2, makes
      // one change and keeps 0.2. Lists without subscribers gain nothing and so stand still.
      for (list.due += watched.contains(name) ? count : 0; list.due >= 1; --list.due) {
        Change(name, list);
      }
    }
  }

 private:
  struct List {
    int bet = 0;
    int mode = 0;
    std::vector<Table> tables{};
    double due = 0;  // changes
  };

  void Change(const std::string& name, List& list) {
    // A place beyond the end opens a table, so the fuller the list, the rarer new ones are: with 5
    // tables, 15 of 20 draws open one, and with 20, none does. This keeps the list within
    // MostTables.
    int place = _random.Integer(0, MostTables);
    if (place >= static_cast<int>(list.tables.size())) {
      list.tables.push_back(Open(list));
      place = static_cast<int>(list.tables.size()) - 1;
    }
    Table& table = list.tables[place];
    int seats = table.RoomSettings.SpecificGameSettings.Seats;
    // Determined before anybody sits down, so a table that fills up in this change is still shown
    // full, and goes only when a later change picks it.
    bool isFull = static_cast<int>(table.Players.size()) == seats;
    // A new table always gets its first player here. After that, somebody joins in 3 of 4 cases,
    // and otherwise the last one to join leaves.
    if (!isFull && (table.Players.empty() || _random.Integer(0, 4))) {
      SitDown(list, table);
    } else if (!isFull) {
      table.Players.pop_back();
    }
    if (isFull || table.Players.empty()) {  // the game begins, or all have left
      // Must come before the erase, which ends the life of `table` and its id.
      _lobby.tables.Remove(name, table.Id);
      list.tables.erase(list.tables.begin() + place);
    } else {
      _lobby.tables.Show(name, table);
    }
  }

  Table Open(const List& list) {
    Table table{.Id = core::NewId()};
    table.RoomSettings.Bet = list.bet;
    table.RoomSettings.SpecificGameSettings = Pick(_random, _config, list.mode);
    return table;
  }

  void SitDown(const List& list, Table& table) {
    // Looks through all tables of this list, so that nobody sits at two of them. Other lists
    // aren't checked.
    auto isTaken = [&](std::int64_t id) {
      return std::ranges::any_of(list.tables, [id](const Table& other) {
        return std::ranges::find(other.Players, id, &data::LobbyPlayerPreview::Id) != other.Players.end();
      });
    };
    std::int64_t id = 0;
    // Ends only if at least one made-up player is not yet seated in the list.
    do {
      id = _random.Integer(1, Accounts::MadeUpPlayers + 1);
    } while (isTaken(id));
    // Finds the lowest free seat: with seats 0 and 2 taken, it is 1. The caller makes sure that
    // the table isn't full.
    int seat = 0;
    while (std::ranges::find(table.Players, seat, &data::LobbyPlayerPreview::Seat) != table.Players.end()) {
      ++seat;
    }
    data::PlayerPublic card = _accounts.GetCard(id);
    table.Players.push_back({id, card.Name, card.AvatarUrl, card.HatId, seat, card.ProfileStatusId});
  }

  Accounts& _accounts;
  Lobby<Game>& _lobby;
  const typename Game::LobbyConfig& _config;
  core::Random _random;
  std::map<std::string, List> _lists;
};

// The tick and the caller's subscription handler share ownership of the result, which keeps
// references to the service's accounts, the lobby and the configuration.
template <class Game>
std::shared_ptr<MadeUpTables<Game>> AddTables(Service& service, Lobby<Game>& lobby,
                                              const typename Game::LobbyConfig& config) {
  auto tables = std::make_shared<MadeUpTables<Game>>(service.accounts, lobby, config);
  service.ticks.push_back([&, tables](double seconds) {
    tables->Change(service.situation.TableChanges * seconds);
    lobby.tables.Tell();
  });
  return tables;
}

// Must give the same name when a list is added and when a client subscribes, because lists are
// found by it.
std::string NameOf(std::int64_t bet, const std::string& mode) { return std::to_string(bet) + ' ' + mode; }

}  // namespace

void AddMadeUpTables(Service& service) {
  const data::QuarnLobbyConfig& quarnConfig = service.configs.quarn;
  auto quarn = AddTables(service, service.quarn, quarnConfig);
  for (const data::BetConfig& bet : quarnConfig.Bets) {
    quarn->AddList(std::to_string(bet.Bet), bet.Bet, 0);
  }
  service.quarn.hub.On("SubscribeOnBet",
                       [quarn](Client& client, std::int64_t bet) { quarn->Subscribe(client, std::to_string(bet)); });

  const data::DominoLobbyConfig& dominoConfig = service.configs.domino;
  auto domino = AddTables(service, service.domino, dominoConfig);
  for (const data::BetConfig& bet : dominoConfig.Bets) {
    for (std::size_t mode = 0; mode < dominoConfig.GameModes.size(); ++mode) {
      // The name comes from the enumeration's value, while AddList gets the index, which can
      // differ.
      auto number = static_cast<int>(dominoConfig.GameModes[mode].GameMode);
      std::string name(json::EnumerationOf<data::DominoGameMode>().NameOf(number));
      domino->AddList(NameOf(bet.Bet, name), bet.Bet, static_cast<int>(mode));
    }
  }
  service.domino.hub.On("SubscribeOnBetAndMode", [domino](Client& client, std::int64_t bet, const std::string& mode) {
    domino->Subscribe(client, NameOf(bet, mode));
  });
}

}  // namespace service
