/*
 * Fills the table lists of both games with simulated players, and lets one of them invite a real
 * player. AddCrowd creates a LobbyCrowd for each game, registers its lists and connects it to the
 * ticks, to the hub's subscriptions and to inviteToTable, whose closures share ownership of it. A
 * list without tables is filled at once when a client subscribes, and afterwards ticks add due
 * changes to it while somebody watches. The subscription handlers build the names of lists
 * themselves, and these must equal what ListOf gives, or the list isn't found and stays unfilled.
 */
#include <algorithm>

#include "room_of.h"
#include "service/service.h"

namespace service {

namespace {

constexpr std::size_t UsualTables = 20;  // in a list; where one has gone, the next soon stands in its place
constexpr int FirstChanges = 100;

// The upper bound of Integer is exclusive, so the size itself is never drawn. The vector must not
// be empty.
template <class T>
const T& Pick(core::Random& random, const std::vector<T>& values) {
  return values[random.Integer(0, static_cast<int>(values.size()))];
}

// The unused last parameter gives both games the same signature, so that LobbyCrowd can call
// either.
data::QuarnSettings Pick(core::Random& random, const data::QuarnLobbyConfig& config, int) {
  data::QuarnSettings settings;
  // Draws both values again until the deck has enough cards for all seats. If each seat needed 6
  // cards, 6 seats would need 36, and a deck of 24 would be rejected. The configuration must offer
  // at least one pair that fits, or this never ends.
  do {
    settings.Seats = Pick(random, config.Seats);
    settings.DeckSize = Pick(random, config.DeckSizes);
  } while (settings.DeckSize < Configs::CardsPerSeat * settings.Seats);
  settings.Mode = random.Integer(0, 2) ? data::QuarnGameMode::ThrowIn : data::QuarnGameMode::Transferring;
  // With up to three seats, everybody sits next to the defender anyway, so the choice only matters
  // from four seats on.
  settings.ThrowInMode =
      settings.Seats > 3 && random.Integer(0, 2) ? data::ThrowInMode::All : data::ThrowInMode::Neighbours;
  return settings;
}

data::DominoSettings Pick(core::Random& random, const data::DominoLobbyConfig& config, int mode) {
  const data::DominoGameModeClientConfig& choices = config.GameModes[mode];
  // Seats and team size come from the same table entry, so they always form a configured
  // combination.
  const data::DominoTableClientConfig& table = Pick(random, choices.Tables);
  data::DominoSettings settings;
  settings.Seats = table.TableSeats;
  settings.Mode = choices.GameMode;
  settings.TargetScore = Pick(random, choices.TargetScores);
  settings.TeamSize = table.TeamSize;
  return settings;
}

/// Lets people who do not exist look for company: where somebody looks on, they open tables, sit down and leave again.
template <class Game>
class LobbyCrowd {
 public:
  using TableOf = RoomOf<data::LobbyRoom<Game>>;

  LobbyCrowd(Service& service, Lobby<Game>& lobby, const typename Game::LobbyConfig& config)
      : _service(service), _lobby(lobby), _config(config) {}

  /// A list that is offered, with its mode by the place in the configuration.
  void AddList(int bet, int mode) {
    // These random settings only serve to form the list's name. Each table gets its own in Open.
    data::RoomSettingsOf<Game> settings;
    settings.Bet = bet;
    settings.SpecificGameSettings = Pick(_random, _config, mode);
    _lists[ListOf(settings)] = {bet, mode};
  }

  void Subscribe(Client& client, const std::string& name) {
    auto list = _lists.find(name);
    // An unknown name isn't filled, but the client is still subscribed to it below.
    if (list != _lists.end() && list->second.tables.empty()) {
      // Each of the first 20 changes opens a table, since the list is still short of UsualTables.
      // Most later ones find it full and change an existing table.
      for (int i = 0; i < FirstChanges; ++i) {
        Change(list->second);
      }
      // Publishes the new tables before the client starts to follow the list.
      _service.rooms.ShowInLobby();
    }
    _lobby.tables.Subscribe(client, name);
  }

  /// So many changes in each list at which somebody looks.
  void Change(double count) {
    std::set<std::string> watched = _lobby.hub.Topics();
    for (auto& [name, list] : _lists) {
      // Fractions carry over: with a count of 0.4, a list is at 0.4, then 0.8, then 1.2, which
      // makes one change and leaves 0.2. Unwatched lists gain nothing but keep their remainder.
      for (list.due += watched.contains(name) ? count : 0; list.due >= 1; --list.due) {
        Change(list);
      }
    }
  }

  /// Lets somebody open a table and invite a player there, if that one is in this lobby and can pay. Gives the table.
  Room* Invite(std::int64_t from, std::int64_t to) {
    std::int64_t chips = _service.accounts.CountChips(to);
    // The first bet is taken as the lowest, so whoever can't pay it can't pay any. A player who
    // already sits at a table of this game isn't invited either.
    if (_lobby.hub.Find(to).empty() || chips < _config.Bets.front().Bet || _service.rooms.FindOf(to, _lobby.tableHub)) {
      return nullptr;
    }
    int bet = _config.Bets.front().Bet;
    for (const data::BetConfig& other : _config.Bets) {
      // With bets of 100, 500 and 1000, a player with 6000 chips gets 500, because 1000 would need
      // 10000. One with 300 chips gets the first bet, although it is more than a tenth.
      bet = other.Bet * 10 <= chips ? std::max(bet, other.Bet) : bet;  // nobody is asked for all that he has
    }
    data::RoomSettingsOf<Game> settings;
    settings.Bet = bet;
    settings.SpecificGameSettings = Pick(_random, _config, 0);
    // This table isn't added to a List, so Change doesn't send anybody there or make the host
    // leave.
    Room& room = _service.rooms.Add(std::make_unique<TableOf>(_service, _lobby, settings, 0));
    // The host needs the chips before sitting down at a table with this bet.
    _service.accounts.LetHave(from, bet);
    room.SitDown(from);
    _service.invites.Send(room, from, to);
    return &room;
  }

 private:
  struct List {
    int bet = 0;
    int mode = 0;
    std::vector<std::string> tables{};
    double due = 0;  // changes
  };

  void Change(List& list) {
    // Only forgets these tables and doesn't close them. Tables with real people are left alone
    // from here on. This must come before the random choice below, which needs rooms that still
    // exist.
    std::erase_if(list.tables, [this](const std::string& id) {
      const Room* room = _service.rooms.Find(id);
      return !room || !room->IsOpen() || room->HasPeople();
    });
    Room& room = list.tables.size() < UsualTables ? Open(list) : _service.rooms.Get(Pick(_random, list.tables));
    // Integer gives 0 in one of four cases, so three come for each one who leaves. Below two
    // sitters somebody always comes, so a new table gets its first player and Change never empties
    // one.
    if (room.Sitters().size() < 2 || _random.Integer(0, 4)) {
      _service.rooms.LetSomebodyCome(room);
    } else {
      room.Exit(room.Sitters().back().Id());
    }
  }

  Room& Open(List& list) {
    data::RoomSettingsOf<Game> settings;
    settings.Bet = list.bet;
    settings.SpecificGameSettings = Pick(_random, _config, list.mode);
    Room& room = _service.rooms.Add(std::make_unique<TableOf>(_service, _lobby, settings, 0));
    list.tables.push_back(room.id);
    return room;
  }

  Service& _service;
  Lobby<Game>& _lobby;
  const typename Game::LobbyConfig& _config;
  core::Random _random;
  std::map<std::string, List> _lists;
};

template <class Game>
std::shared_ptr<LobbyCrowd<Game>> AddCrowdOf(Service& service, Lobby<Game>& lobby,
                                             const typename Game::LobbyConfig& config) {
  auto crowd = std::make_shared<LobbyCrowd<Game>>(service, lobby, config);
  // TableChanges is a rate per second for each watched list: 0.5 over a tick of 2 seconds adds one
  // change.
  service.ticks.push_back(
      [&service, crowd](double seconds) { crowd->Change(service.situation.TableChanges * seconds); });
  return crowd;
}

}  // namespace

void AddCrowd(Service& service) {
  const data::QuarnLobbyConfig& quarnConfig = service.configs.quarn;
  auto quarn = AddCrowdOf(service, service.quarn, quarnConfig);
  for (const data::BetConfig& bet : quarnConfig.Bets) {
    quarn->AddList(bet.Bet, 0);
  }
  service.quarn.hub.On("SubscribeOnBet",
                       [quarn](Client& client, std::int64_t bet) { quarn->Subscribe(client, std::to_string(bet)); });

  const data::DominoLobbyConfig& dominoConfig = service.configs.domino;
  auto domino = AddCrowdOf(service, service.domino, dominoConfig);
  for (const data::BetConfig& bet : dominoConfig.Bets) {
    // The index is stored with the list and later selects the same entry of GameModes for each new
    // table.
    for (int mode = 0; mode < std::ssize(dominoConfig.GameModes); ++mode) {
      domino->AddList(bet.Bet, mode);
    }
  }
  service.domino.hub.On("SubscribeOnBetAndMode", [domino](Client& client, std::int64_t bet, const std::string& mode) {
    // Bet and mode are joined by a single space, so a bet of 100 gives "100 " followed by the
    // mode.
    domino->Subscribe(client, std::to_string(bet) + ' ' + mode);
  });
  service.inviteToTable = [quarn, domino](std::int64_t from, std::int64_t to) {
    // Dominoes are tried only if the card game gives no table, so at most one table is opened. The
    // result is null if neither can invite the player.
    Room* room = quarn->Invite(from, to);
    return room ? room : domino->Invite(from, to);
  };
}

}  // namespace service
