#include <algorithm>
#include <utility>

#include "game_room.h"
#include "service/service.h"

namespace service {

namespace {

constexpr std::size_t TablesPerList = 20;
constexpr int InitialChanges = 100;

template <class T>
const T& Pick(core::Random& random, const std::vector<T>& values) {
  return values[random.Integer(0, static_cast<int>(values.size()))];
}

bool FlipCoin(core::Random& random) { return random.Integer(0, 2) == 1; }

data::QuarnSettings PickSettings(core::Random& random, const data::QuarnLobbyConfig& config, int /*modeIndex*/) {
  data::QuarnSettings settings;
  do {
    settings.Seats = Pick(random, config.Seats);
    settings.DeckSize = Pick(random, config.DeckSizes);
  } while (settings.DeckSize < Configs::CardsPerSeat * settings.Seats);
  settings.Mode = FlipCoin(random) ? data::QuarnGameMode::ThrowIn : data::QuarnGameMode::Transferring;
  bool hasDistantPlayers = settings.Seats > 3;  // otherwise, everybody sits next to the defender
  bool canSelectThrowInMode = config.ThrowInModeEnabled && hasDistantPlayers;
  settings.ThrowInMode =
      canSelectThrowInMode && FlipCoin(random) ? data::ThrowInMode::All : data::ThrowInMode::Neighbours;
  return settings;
}

data::DominoSettings PickSettings(core::Random& random, const data::DominoLobbyConfig& config, int modeIndex) {
  const data::DominoGameModeClientConfig& modeConfig = config.GameModes[modeIndex];
  const data::DominoTableClientConfig& table = Pick(random, modeConfig.Tables);
  data::DominoSettings settings;
  settings.Seats = table.TableSeats;
  settings.Mode = modeConfig.GameMode;
  settings.TargetScore = Pick(random, modeConfig.TargetScores);
  settings.TeamSize = table.TeamSize;
  return settings;
}

/// Fills the lobby with bots. In each list of tables that a player is viewing, bots open tables, join them and leave
/// again.
template <class Game>
class LobbyBots {
 public:
  using TableOf = GameRoom<data::LobbyRoom<Game>>;

  LobbyBots(Service& service, Lobby<Game>& lobby, const typename Game::LobbyConfig& config)
      : _service(service), _lobby(lobby), _config(config) {}

  void AddTableList(int bet, int modeIndex) {
    data::RoomSettingsOf<Game> settings;  // for the name of the list, which depends only on the bet and the mode
    settings.Bet = bet;
    settings.SpecificGameSettings = PickSettings(_random, _config, modeIndex);
    _lists[ListName(settings)] = {bet, modeIndex};
  }

  void FillAndShowList(Client& client, const std::string& name) {
    client.topic.clear();  // it no longer shows its previous list
    CloseOtherTables(name);
    auto list = _lists.find(name);
    if (list != _lists.end() && list->second.tables.empty()) {
      for (int i = 0; i < InitialChanges; ++i) {
        SimulateChange(list->second);
      }
      _service.rooms.UpdateLobby();
    }
    _lobby.tables.Subscribe(client, name);
  }

  /// Simulates `count` changes in each list of tables that a player is viewing. `count` can be a fraction: fractions
  /// add up over several calls.
  void SimulateChanges(double count) {
    std::set<std::string> watchedLists = _lobby.hub.Topics();
    for (auto& [name, list] : _lists) {
      if (watchedLists.contains(name)) {
        list.dueChanges += count;
      }
      while (list.dueChanges >= 1) {
        SimulateChange(list);
        --list.dueChanges;
      }
    }
  }

  /// Makes a bot open a table and invite a player to it. Returns null if the player isn't in this lobby, is already at
  /// a table, or can't pay.
  Room* TryInvite(std::int64_t bot, std::int64_t player) {
    std::int64_t chips = _service.accounts.CountChips(player);
    if (_lobby.hub.Find(player).empty() || chips < _config.Bets.front().Bet ||
        _service.rooms.FindByPlayer(player, _lobby.tableHub)) {
      return nullptr;
    }
    int bet = ChooseBet(chips);
    Room& room = OpenTable(bet, /*modeIndex=*/0);
    _service.accounts.EnsureChips(bot, bet);
    room.SitDown(bot);
    _service.invites.Send(room, bot, player);
    return &room;
  }

 private:
  struct List {
    int bet = 0;
    int modeIndex = 0;
    std::vector<std::string> tables{};  // ids of the rooms
    double dueChanges = 0;
  };

  /// Frees the bots in all lists except this one and those that somebody is viewing. Otherwise, there would soon be too
  /// few for new tables.
  void CloseOtherTables(const std::string& name) {
    std::set<std::string> watchedLists = _lobby.hub.Topics();
    for (auto& [otherName, list] : _lists) {
      if (otherName == name || watchedLists.contains(otherName)) {
        continue;
      }
      RemoveClosedTables(list);
      for (const std::string& id : std::exchange(list.tables, {})) {
        Room& room = _service.rooms.Get(id);
        while (!room.Players().empty()) {
          room.Exit(room.Players().back().Id());
        }
      }
    }
  }

  void RemoveClosedTables(List& list) {
    std::erase_if(list.tables, [this](const std::string& id) {
      const Room* room = _service.rooms.Find(id);
      return !room || !room->IsOpen() || room->HasHumans();  // RoomBots fills the tables of humans
    });
  }

  void SimulateChange(List& list) {
    RemoveClosedTables(list);
    if (list.tables.size() < TablesPerList) {
      Room& newRoom = OpenTable(list.bet, list.modeIndex);
      list.tables.push_back(newRoom.id);
      _service.rooms.AddBot(newRoom);
      return;
    }
    Room& room = _service.rooms.Get(Pick(_random, list.tables));
    // Bots join three times as often as they leave.
    bool isJoining = room.Players().size() < 2 || _random.Integer(0, 4) > 0;
    if (isJoining) {
      _service.rooms.AddBot(room);
    } else {
      room.Exit(room.Players().back().Id());
    }
  }

  Room& OpenTable(int bet, int modeIndex) {
    data::RoomSettingsOf<Game> settings;
    settings.Bet = bet;
    settings.SpecificGameSettings = PickSettings(_random, _config, modeIndex);
    return _service.rooms.Add(std::make_unique<TableOf>(_service, _lobby, settings, /*owner=*/0));
  }

  /// Returns the highest bet that is at most a tenth of the player's chips, or the lowest bet if there is none.
  int ChooseBet(std::int64_t chips) const {
    int bestBet = _config.Bets.front().Bet;
    for (const data::BetConfig& bet : _config.Bets) {
      if (bet.Bet * 10 <= chips) {
        bestBet = std::max(bestBet, bet.Bet);
      }
    }
    return bestBet;
  }

  Service& _service;
  Lobby<Game>& _lobby;
  const typename Game::LobbyConfig& _config;
  core::Random _random;
  std::map<std::string, List> _lists;
};

template <class Game>
std::shared_ptr<LobbyBots<Game>> AddLobbyBotsFor(Service& service, Lobby<Game>& lobby,
                                                 const typename Game::LobbyConfig& config) {
  auto bots = std::make_shared<LobbyBots<Game>>(service, lobby, config);
  service.tickHandlers.push_back(
      [&service, bots](double seconds) { bots->SimulateChanges(service.settings.TableChanges * seconds); });
  return bots;
}

std::shared_ptr<LobbyBots<data::QuarnGame>> AddQuarnTableLists(Service& service) {
  const data::QuarnLobbyConfig& config = service.configs.quarn;
  auto bots = AddLobbyBotsFor(service, service.quarn, config);
  for (const data::BetConfig& bet : config.Bets) {
    bots->AddTableList(bet.Bet, /*modeIndex=*/0);
  }
  service.quarn.hub.On("SubscribeOnBet",
                       [bots](Client& client, std::int64_t bet) { bots->FillAndShowList(client, ListName(bet)); });
  return bots;
}

std::shared_ptr<LobbyBots<data::DominoGame>> AddDominoTableLists(Service& service) {
  const data::DominoLobbyConfig& config = service.configs.domino;
  auto bots = AddLobbyBotsFor(service, service.domino, config);
  for (const data::BetConfig& bet : config.Bets) {
    for (int modeIndex = 0; modeIndex < std::ssize(config.GameModes); ++modeIndex) {
      bots->AddTableList(bet.Bet, modeIndex);
    }
  }
  service.domino.hub.On("SubscribeOnBetAndMode", [bots](Client& client, std::int64_t bet, const std::string& mode) {
    bots->FillAndShowList(client, ListName(bet, mode));
  });
  return bots;
}

}  // namespace

void AddTableLists(Service& service) {
  auto quarn = AddQuarnTableLists(service);
  auto domino = AddDominoTableLists(service);
  service.inviteToTable = [quarn, domino](std::int64_t bot, std::int64_t player) {
    Room* room = quarn->TryInvite(bot, player);
    return room ? room : domino->TryInvite(bot, player);
  };
}

}  // namespace service
