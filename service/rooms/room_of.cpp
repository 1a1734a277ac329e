/*
 * Fills in what a room needs to know about its game: its settings, the deal, the messages to
 * players, the replay and the entry in the lobby. The base class holds the shared state, such as
 * sitters, match, bet and change number, and the methods here turn it into the types of the given
 * Kind. Each player gets an update of their own, built for their seat. Branches with if constexpr
 * keep code for one game out of the others.
 */
#include "room_of.h"

#include "service/service.h"

namespace service {

namespace {

// The second parameter only selects the overload by its type. These are free functions because the
// base class needs the config before the members of RoomOf exist.
const data::LobbyConfig& ConfigOf(const Service& service, const data::QuarnSettings&) { return service.configs.quarn; }
const data::LobbyConfig& ConfigOf(const Service& service, const data::DominoSettings&) {
  return service.configs.domino;
}

}  // namespace

template <class Kind>
RoomOf<Kind>::RoomOf(Service& service, Lobby<Game>& lobby, const Settings& settings, std::int64_t owner)
    : Room({service, lobby.tableHub, ConfigOf(service, settings.SpecificGameSettings)}, settings,
           settings.SpecificGameSettings.Seats, owner),
      _lobby(lobby),
      _settings(settings) {
  // Only this game has a recorder. Record relies on it being set here.
  if constexpr (std::is_same_v<Game, data::QuarnGame>) {
    _recorder.emplace(service.folder / "replays", settings.SpecificGameSettings);
  }
}

template <class Kind>
RoomOf<Kind>::~RoomOf() {
  // Without this, the lobby would go on listing a room that is gone.
  if (_isShown) {
    _lobby.tables.Remove(ListOf(_settings), id);
  }
}

// The stored settings are constant, so the current bet and privacy are written over a copy.
template <class Kind>
typename RoomOf<Kind>::Settings RoomOf<Kind>::GetSettings() const {
  Settings settings = _settings;
  settings.Bet = _bet;
  settings.IsPrivate = _isPrivate;
  return settings;
}

template <class Kind>
json::Raw RoomOf<Kind>::GetSettingsText() const {
  return {json::ToText(GetSettings(), json::HubPayloads)};
}

template <class Kind>
std::unique_ptr<AnyMatch> RoomOf<Kind>::Deal(core::Random& random) const {
  return _lobby.deal(_settings.SpecificGameSettings, random);
}

template <class Kind>
bool RoomOf<Kind>::IsInPairs() const {
  if constexpr (std::is_same_v<Game, data::DominoGame>) {
    return _settings.SpecificGameSettings.TeamSize == data::TeamSize::Duo;
  }
  return false;
}

// Needs a match. The receiver -1 is no seat, so the answer doesn't depend on who is looking.
template <class Kind>
bool RoomOf<Kind>::IsOut(int seat) const {
  return GetMatch().ShowSeat(seat, -1).IsGameFinished();
}

template <class Kind>
void RoomOf<Kind>::Tell(const Sitter& receiver) const {
  typename Kind::Update update;
  update.Id = id;
  update.RoomType = Kind::Type;
  update.IsPrivate = _isPrivate;
  update.GameId = _gameId;
  update.Bet = _bet;
  update.BetToRaise = _betToRaise;
  update.ServerTimestamp = _service.situation.Milliseconds();
  update.SequentialNumber = _number;
  // An owner of 0 means that there is none.
  update.OwnerId = _owner ? std::optional(_owner) : std::nullopt;
  update.GameOver = _gameOver;
  // Converts by number, so both enums must keep the same values.
  update.RoomState = static_cast<decltype(update.RoomState)>(_state);
  if (_match) {
    update.GameData = GetMatch().ShowTable(receiver.seat);
    if constexpr (std::is_same_v<Game, data::QuarnGame>) {
      if (receiver.timer) {
        update.GameData->ReleaseVisibilityDeadlineTimestamp = receiver.timer->EndTime;
      }
    }
  }
  for (const Sitter& sitter : _sitters) {
    update.Players.push_back(Show(sitter, receiver.seat));
  }
  // Comes last, so that a derived room sees the filled update and can still change it before it is
  // sent.
  Describe(update, receiver);
  _hub.Call(receiver.Id(), "Game_RoomUpdate", update);
}

template <class Kind>
void RoomOf<Kind>::Record() {
  if constexpr (std::is_same_v<Game, data::QuarnGame>) {
    auto* match = dynamic_cast<const QuarnMatch*>(_match.get());
    // The cast also gives null if there is no match. After the game, the recorder is used only
    // while it is still noting.
    if (!match || (_gameOver && !_recorder->IsNoting())) {
      return;  // the players look at the result
    }
    // Noted before saving, so that the final position is part of the replay.
    _recorder->Note(*match, _sitters, _service.situation.Milliseconds());
    if (_gameOver) {
      _recorder->Save();
    }
  }
}

template <class Kind>
typename Kind::Player RoomOf<Kind>::Show(const Sitter& sitter, int receiver) const {
  typename Kind::Player player;
  sitter.Introduce(player);
  player.HatId = sitter.card.HatId;
  player.SeatIndex = sitter.seat;
  player.Timer = sitter.timer;
  player.IsConnected = sitter.isConnected;
  // Only some kinds of players have these fields. Revenue stands for both, so a type with Revenue
  // needs Place too.
  if constexpr (requires { player.Revenue; }) {
    player.Revenue = sitter.revenue;
    player.Place = sitter.place;
  }
  player.State = static_cast<decltype(player.State)>(sitter.state);
  if (_match) {
    player.GameData = GetMatch().ShowSeat(sitter.seat, receiver);
  }
  return player;
}

template <class Kind>
void RoomOf<Kind>::ShowInLobby() {
  if (_shownNumber == _number) {
    return;
  }
  _shownNumber = _number;
  // The old value makes sure that the entry is removed once, when a listed room closes or empties,
  // and not again on later changes.
  bool wasShown = std::exchange(_isShown, IsOpen() && !_sitters.empty());
  if (_isShown) {
    data::LobbyRoomPreview<Game> preview{.Id = id, .RoomSettings = GetSettings()};
    for (const Sitter& sitter : _sitters) {
      const data::PlayerPublic& card = sitter.card;
      preview.Players.push_back({card.Id, card.Name, card.AvatarUrl, card.HatId, sitter.seat, card.ProfileStatusId});
    }
    _lobby.tables.Show(ListOf(_settings), preview);
  } else if (wasShown) {
    _lobby.tables.Remove(ListOf(_settings), id);
  }
}

// The method bodies are in this source file, so a new kind of room must be added here, or it won't
// link.
template class RoomOf<data::LobbyRoom<data::QuarnGame>>;
template class RoomOf<data::LobbyRoom<data::DominoGame>>;
template class RoomOf<data::TournamentRoom<data::QuarnGame>>;

}  // namespace service
