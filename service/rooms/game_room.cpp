/*
 * Builds the parts of a room that differ by game and by lobby or tournament: its messages to
 * clients, its replay recording and its entry in the lobby's list of tables. SendUpdate assembles
 * a separate message for each receiver, with the players' parts from MakePlayerUpdate, because the
 * match shows its state as seen from a given seat. UpdateLobby compares update numbers to skip a
 * room without news, and shares _isInLobby with the destructor, which withdraws an entry that is
 * still listed. Code for a single kind of room stands in `if constexpr`, so it isn't compiled into
 * the others.
 */
#include "game_room.h"

#include "service/service.h"

namespace service {

namespace {

// The unnamed settings parameter only selects the overload, so that the constructor template gets
// the configuration of its own game.
const data::LobbyConfig& GetLobbyConfig(const Service& service, const data::QuarnSettings&) {
  return service.configs.quarn;
}
const data::LobbyConfig& GetLobbyConfig(const Service& service, const data::DominoSettings&) {
  return service.configs.domino;
}

}  // namespace

template <class Kind>
GameRoom<Kind>::GameRoom(Service& service, Lobby<Game>& lobby, const Settings& settings, std::int64_t owner)
    : Room({service, lobby.tableHub, GetLobbyConfig(service, settings.SpecificGameSettings)}, settings,
           settings.SpecificGameSettings.Seats, owner),
      _lobby(lobby),
      _initialSettings(settings) {
  // For dominoes, _recorder stays empty. Record dereferences it under the same condition, so the
  // two checks must stay in step.
  if constexpr (std::is_same_v<Game, data::QuarnGame>) {
    _recorder.emplace(service.folder / "replays", settings.SpecificGameSettings);
  }
}

template <class Kind>
GameRoom<Kind>::~GameRoom() {
  // Without this, the list would go on offering a table that no longer exists.
  if (_isInLobby) {
    _lobby.tables.Remove(ListName(_initialSettings), id);
  }
}

template <class Kind>
typename GameRoom<Kind>::Settings GameRoom<Kind>::GetSettings() const {
  // The bet and the privacy can change while the room exists, so their current values replace the
  // initial ones.
  Settings settings = _initialSettings;
  settings.Bet = _bet;
  settings.IsPrivate = _isPrivate;
  return settings;
}

template <class Kind>
json::Raw GameRoom<Kind>::GetSettingsJson() const {
  return {json::ToText(GetSettings(), json::HubPayloads)};
}

template <class Kind>
std::unique_ptr<AnyMatch> GameRoom<Kind>::MakeMatch(core::Random& random) const {
  // The lobby decides which class of match this is, which is why Record has to test for the type
  // it needs.
  return _lobby.makeMatch(_initialSettings.SpecificGameSettings, random);
}

template <class Kind>
bool GameRoom<Kind>::IsTeamGame() const {
  if constexpr (std::is_same_v<Game, data::DominoGame>) {
    return _initialSettings.SpecificGameSettings.TeamSize == data::TeamSize::Duo;
  }
  return false;
}

template <class Kind>
bool GameRoom<Kind>::IsOut(int seat) const {
  // Needs an existing match, because GetMatch dereferences _match without a check. Whether a seat
  // has finished doesn't depend on who is looking, so the viewer is a spectator.
  return GetMatch().GetSeatView(seat, Match<Game>::Spectator).IsGameFinished();
}

template <class Kind>
void GameRoom<Kind>::SendUpdate(const RoomPlayer& receiver) const {
  typename Kind::Update update;
  update.Id = id;
  update.RoomType = Kind::Type;
  update.IsPrivate = _isPrivate;
  update.GameId = _gameId;
  update.Bet = _bet;
  update.BetToRaise = _nextHigherBet;
  update.ServerTimestamp = _service.settings.NowMilliseconds();
  update.SequentialNumber = _updateNumber;
  // An owner of 0 stands for nobody and is sent as a missing value.
  update.OwnerId = _owner ? std::optional(_owner) : std::nullopt;
  update.GameOver = _gameOver;
  update.RoomState = static_cast<decltype(update.RoomState)>(_state);  // all kinds of rooms use the same values
  // Before there is a match, GameData stays unset here and in MakePlayerUpdate.
  if (_match) {
    update.GameData = GetMatch().GetTableView(receiver.seat);
    if constexpr (std::is_same_v<Game, data::QuarnGame>) {
      if (receiver.timer) {
        // Players can open the discard pile during their whole turn.
        update.GameData->ReleaseVisibilityDeadlineTimestamp = receiver.timer->EndTime;
      }
    }
  }
  for (const RoomPlayer& roomPlayer : _players) {
    update.Players.push_back(MakePlayerUpdate(roomPlayer, receiver.seat));
  }
  FillTypeSpecificFields(update, receiver);
  _hub.Call(receiver.Id(), "Game_RoomUpdate", update);
}

template <class Kind>
void GameRoom<Kind>::Record() {
  if constexpr (std::is_same_v<Game, data::QuarnGame>) {
    // Null for the simpler matches in tests.
    auto* match = dynamic_cast<const QuarnMatch*>(_match.get());
    // Both conditions are needed: the update in which the game ends must still be recorded and
    // saved, and only those after it are skipped.
    bool isRecordingOver = _gameOver && !_recorder->IsRecording();  // updates continue while clients show the results
    if (!match || isRecordingOver) {
      return;
    }
    _recorder->Record(*match, _players, _service.settings.NowMilliseconds());
    if (_gameOver) {
      try {
        _recorder->Save();
      } catch (const std::exception&) {  // such as a full disk, which must not keep the game from ending
        core::LogException(std::current_exception());
      }
    }
  }
}

template <class Kind>
typename Kind::Player GameRoom<Kind>::MakePlayerUpdate(const RoomPlayer& roomPlayer, int receiverSeat) const {
  typename Kind::Player player;
  roomPlayer.FillPlayerInfo(player);
  player.HatId = roomPlayer.publicInfo.HatId;
  player.SeatIndex = roomPlayer.seat;
  player.Timer = roomPlayer.timer;
  player.IsConnected = roomPlayer.isConnected;
  if constexpr (Kind::Type == data::RoomType::Lobby) {
    player.Revenue = roomPlayer.revenue;
    player.Place = roomPlayer.place;
  }
  // Converts by number, as for the room's state, so the values of both enumerations must stay the
  // same.
  player.State = static_cast<decltype(player.State)>(roomPlayer.state);
  if (_match) {
    // The first seat is the one described, the second the one that looks at it.
    player.GameData = GetMatch().GetSeatView(roomPlayer.seat, receiverSeat);
  }
  return player;
}

template <class Kind>
void GameRoom<Kind>::UpdateLobby() {
  bool isUpToDate = _lobbyUpdateNumber == _updateNumber;
  if (isUpToDate) {
    return;
  }
  // Remembered even if the room turns out not to be listed, so that it costs just the comparison
  // above until its next update.
  _lobbyUpdateNumber = _updateNumber;
  bool wasInLobby = _isInLobby;
  _isInLobby = IsOpen() && !_players.empty();
  if (_isInLobby) {
    data::LobbyRoomPreview<Game> preview{.Id = id, .RoomSettings = GetSettings()};
    for (const RoomPlayer& roomPlayer : _players) {
      const data::PlayerPublic& publicInfo = roomPlayer.publicInfo;
      preview.Players.push_back({publicInfo.Id, publicInfo.Name, publicInfo.AvatarUrl, publicInfo.HatId,
                                 roomPlayer.seat, publicInfo.ProfileStatusId});
    }
    // Uses the initial settings although the preview shows the current ones. The list's name
    // depends on the bet, so after a raise the current settings could name another list, and the
    // old entry would be neither updated nor removed.
    _lobby.tables.Update(ListName(_initialSettings), preview);
  } else if (wasInLobby) {
    _lobby.tables.Remove(ListName(_initialSettings), id);
  }
}

// The member templates are defined in this source file, so a kind of room that is used elsewhere
// must be instantiated here, or the program won't link.
template class GameRoom<data::LobbyRoom<data::QuarnGame>>;
template class GameRoom<data::LobbyRoom<data::DominoGame>>;
template class GameRoom<data::TournamentRoom<data::QuarnGame>>;

}  // namespace service
