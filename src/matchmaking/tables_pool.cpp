#include "tables_pool.h"

#include <algorithm>

#include "engine/core/loop.h"

namespace client {

bool TablesPool::Slot::IsFree() const { return !table && Loop::Current().RealTime.Now() >= freeFrom; }

const LobbyTable* TablesPool::At(std::size_t place) const {
  return place < _slots.size() && _slots[place].table ? &*_slots[place].table : nullptr;
}

void TablesPool::Replace(std::vector<LobbyTable> tables) {
  _actions.clear();
  _actions.push_back({.replaces = true, .tables = std::move(tables), .removed = {}});
}

void TablesPool::Clear() {
  _actions.clear();
  _actions.push_back({.replaces = true, .isLoading = true, .tables = {}, .removed = {}});
}

void TablesPool::Update(std::vector<LobbyTable> tables, std::vector<std::string> removed) {
  _actions.push_back({.tables = std::move(tables), .removed = std::move(removed)});
}

void TablesPool::OnTick() {
  if (!_actions.empty()) {
    Action action = std::move(_actions.front());
    _actions.pop_front();
    if (action.replaces) {
      SetLoading(action.isLoading);
    }
    Do(std::move(action));
  }
}

/// Where all are replaced, those that stay keep their places, unless there would be gaps before them.
void TablesPool::Do(Action action) {
  std::size_t size = _slots.size();
  for (std::size_t place = 0; action.replaces && place < size; ++place) {
    const LobbyTable* table = At(place);
    if (!table || place >= action.tables.size() ||
        std::ranges::find(action.tables, table->Id, &LobbyTable::Id) == action.tables.end()) {
      Remove(place, 0);
    }
  }
  for (LobbyTable& table : action.tables) {
    if (std::ranges::find(action.removed, table.Id) == action.removed.end()) {
      Place(std::move(table));
    }
  }
  for (std::size_t place = 0; place < _slots.size(); ++place) {
    const LobbyTable* table = At(place);
    if (table && std::ranges::find(action.removed, table->Id) != action.removed.end()) {
      Remove(place, SecondsBeforeReuse);
    }
  }
  TrimEnd();
  if (_slots.size() != size) {
    SizeChanged.Raise();
  }
}

void TablesPool::Place(LobbyTable table) {
  auto slot =
      std::ranges::find_if(_slots, [&](const Slot& other) { return other.table && other.table->Id == table.Id; });
  if (slot == _slots.end()) {
    slot = std::ranges::find_if(_slots, &Slot::IsFree);
  }
  if (slot == _slots.end()) {
    std::size_t size = _slots.size();
    _slots.resize(size + 2);
    slot = _slots.begin() + static_cast<std::ptrdiff_t>(size);
  }
  slot->table = std::move(table);
  PlaceChanged.Raise(slot - _slots.begin());
}

void TablesPool::Remove(std::size_t place, double delay) {
  Slot& slot = _slots[place];
  bool hadTable = slot.table.has_value();
  slot.table.reset();
  slot.freeFrom = Loop::Current().RealTime.Now() + delay;
  if (hadTable) {
    PlaceChanged.Raise(place);
  }
}

void TablesPool::SetLoading(bool isLoading) {
  if (std::exchange(_isLoading, isLoading) != isLoading) {
    LoadingChanged.Raise();
  }
}

/// So that the list does not grow and shrink with every table.
void TablesPool::TrimEnd() {
  std::size_t free = 0;
  while (free < _slots.size() && _slots[_slots.size() - 1 - free].IsFree()) {
    ++free;
  }
  if (free > MostFreeAtEnd) {
    _slots.resize(_slots.size() - free / 2 * 2);
  }
}

template <class Game>
void TablesPoolOf<Game>::OnStart() {
  _lobbySocketActions->LobbyRoomsActionsHandlers.Add(this);
  _lobbySocket->SocketConnected.Add(this, &TablesPoolOf::Subscribe);
  _lobbySocket->SocketReconnected.Add(this, &TablesPoolOf::Subscribe);
  _settings->Changed.Add(this, &TablesPoolOf::OnSettings);
}

template <class Game>
typename TablesPoolOf<Game>::Wish TablesPoolOf<Game>::Wanted() const {
  auto settings = _settings->Settings();
  Wish wish{.bet = settings.Bet};
  if constexpr (std::same_as<Game, data::DominoGame>) {
    wish.mode = static_cast<int>(settings.SpecificGameSettings.Mode);
  }
  return wish;
}

template <class Game>
void TablesPoolOf<Game>::OnSettings() {
  if (_lobbySocketActions->IsActive() && Wanted() != _subscribed) {
    Clear();
    Subscribe();
    OthersWanted.Raise();
  }
}

template <class Game>
void TablesPoolOf<Game>::Subscribe() {
  _subscribed = Wanted();
  LogInfo("Subscribe on bet {0} and mode {1}", _subscribed.bet, _subscribed.mode);
  if constexpr (std::same_as<Game, data::DominoGame>) {
    _lobbySocketActions->SubscribeOnBetAndMode(_subscribed.bet, static_cast<data::DominoGameMode>(_subscribed.mode));
  } else {
    _lobbySocketActions->SubscribeOnBet(_subscribed.bet);
  }
}

template <class Game>
data::RoomSettingsOf<Game> TablesPoolOf<Game>::GetRoomSettings(const std::string& roomId) const {
  for (std::size_t place = 0; place < Size(); ++place) {
    if (const LobbyTable* table = At(place); table && table->Id == roomId) {
      return static_cast<const data::RoomSettingsOf<Game>&>(*table->Settings);
    }
  }
  return _settings->Settings();
}

template <class Game>
void TablesPoolOf<Game>::OnLobbyRoomUpdates(const data::LobbyRoomUpdatesData<Game>& updates) {
  std::vector<std::string> removed;
  for (const data::LobbyRoomRemovedPayload& room : updates.RemovedRooms) {
    removed.push_back(room.Id);
  }
  Update(ToTables(updates.AddedOrUpdatedRooms), std::move(removed));
}

template <class Game>
LobbyTable TablesPoolOf<Game>::ToTable(const data::LobbyRoomPreview<Game>& room) const {
  const auto& game = room.RoomSettings.SpecificGameSettings;
  return {.Id = room.Id,
          .Bet = room.RoomSettings.Bet,
          .IsPrivate = room.RoomSettings.IsPrivate,
          .IsDebug = room.IsDebug,
          .Seats = game.Seats,
          .Rules = Describe(game, _configsKeeper->SpecificLobbyConfig()),
          .Players = room.Players,
          .Settings = std::make_shared<data::RoomSettingsOf<Game>>(room.RoomSettings)};
}

template <class Game>
std::vector<LobbyTable> TablesPoolOf<Game>::ToTables(const std::vector<data::LobbyRoomPreview<Game>>& rooms) const {
  std::vector<LobbyTable> tables;
  std::ranges::transform(rooms, std::back_inserter(tables), [this](const auto& room) { return ToTable(room); });
  return tables;
}

template class TablesPoolOf<data::QuarnGame>;
template class TablesPoolOf<data::DominoGame>;

}  // namespace client
