#include "tables_pool.h"

#include <algorithm>

#include "engine/core/loop.h"

namespace client {

bool TablesPool::Slot::IsFree() const { return !table && Loop::Current().RealTime.Now() >= freeFrom; }

const LobbyTable* TablesPool::At(std::size_t slotIndex) const {
  return slotIndex < _slots.size() && _slots[slotIndex].table ? &*_slots[slotIndex].table : nullptr;
}

void TablesPool::Replace(std::vector<LobbyTable> tables) {
  _pendingUpdates.clear();
  _pendingUpdates.push_back({.replacesAll = true, .tables = std::move(tables), .removedIds = {}});
}

void TablesPool::Clear() {
  _pendingUpdates.clear();
  _pendingUpdates.push_back({.replacesAll = true, .isLoading = true, .tables = {}, .removedIds = {}});
}

void TablesPool::Update(std::vector<LobbyTable> tables, std::vector<std::string> removedIds) {
  _pendingUpdates.push_back({.tables = std::move(tables), .removedIds = std::move(removedIds)});
}

void TablesPool::OnTick() {
  if (!_pendingUpdates.empty()) {
    PendingUpdate action = std::move(_pendingUpdates.front());
    _pendingUpdates.pop_front();
    if (action.replacesAll) {
      SetLoading(action.isLoading);
    }
    Apply(std::move(action));
  }
}

/// When the whole list is replaced, tables that are still open keep their slots, unless this would leave gaps.
void TablesPool::Apply(PendingUpdate action) {
  std::size_t size = _slots.size();
  for (std::size_t slotIndex = 0; action.replacesAll && slotIndex < size; ++slotIndex) {
    const LobbyTable* table = At(slotIndex);
    if (!table || slotIndex >= action.tables.size() ||
        std::ranges::find(action.tables, table->Id, &LobbyTable::Id) == action.tables.end()) {
      Remove(slotIndex, 0);
    }
  }
  for (LobbyTable& table : action.tables) {
    if (std::ranges::find(action.removedIds, table.Id) == action.removedIds.end()) {
      Place(std::move(table));
    }
  }
  for (std::size_t slotIndex = 0; slotIndex < _slots.size(); ++slotIndex) {
    const LobbyTable* table = At(slotIndex);
    if (table && std::ranges::find(action.removedIds, table->Id) != action.removedIds.end()) {
      Remove(slotIndex, SecondsBeforeReuse);
    }
  }
  TrimFreeSlots();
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
  SlotChanged.Raise(slot - _slots.begin());
}

void TablesPool::Remove(std::size_t slotIndex, double delay) {
  Slot& slot = _slots[slotIndex];
  bool hadTable = slot.table.has_value();
  slot.table.reset();
  slot.freeFrom = Loop::Current().RealTime.Now() + delay;
  if (hadTable) {
    SlotChanged.Raise(slotIndex);
  }
}

void TablesPool::SetLoading(bool isLoading) {
  if (std::exchange(_isLoading, isLoading) != isLoading) {
    LoadingChanged.Raise();
  }
}

/// Removes free slots at the end only if there are several, so that the list doesn't resize with every table.
void TablesPool::TrimFreeSlots() {
  std::size_t freeCount = 0;
  while (freeCount < _slots.size() && _slots[_slots.size() - 1 - freeCount].IsFree()) {
    ++freeCount;
  }
  if (freeCount > MaxFreeSlotsAtEnd) {
    _slots.resize(_slots.size() - freeCount / 2 * 2);
  }
}

template <class Game>
void TablesPoolOf<Game>::OnStart() {
  _lobbySocketActions->LobbyRoomsActionsHandlers.Add(this);
  _lobbySocket->SocketConnected.Add(this, &TablesPoolOf::Subscribe);
  _lobbySocket->SocketReconnected.Add(this, &TablesPoolOf::Subscribe);
  _settings->Changed.Add(this, &TablesPoolOf::OnSettingsChanged);
}

template <class Game>
typename TablesPoolOf<Game>::Subscription TablesPoolOf<Game>::DesiredSubscription() const {
  auto settings = _settings->Settings();
  Subscription subscription{.bet = settings.Bet};
  if constexpr (std::same_as<Game, data::DominoGame>) {
    subscription.mode = static_cast<int>(settings.SpecificGameSettings.Mode);
  }
  return subscription;
}

template <class Game>
void TablesPoolOf<Game>::OnSettingsChanged() {
  if (_lobbySocketActions->IsActive() && DesiredSubscription() != _subscription) {
    Clear();
    Subscribe();
    SubscriptionChanged.Raise();
  }
}

template <class Game>
void TablesPoolOf<Game>::Subscribe() {
  _subscription = DesiredSubscription();
  LogInfo("Subscribe on bet {0} and mode {1}", _subscription.bet, _subscription.mode);
  if constexpr (std::same_as<Game, data::DominoGame>) {
    _lobbySocketActions->SubscribeOnBetAndMode(_subscription.bet,
                                               static_cast<data::DominoGameMode>(_subscription.mode));
  } else {
    _lobbySocketActions->SubscribeOnBet(_subscription.bet);
  }
}

template <class Game>
data::RoomSettingsOf<Game> TablesPoolOf<Game>::GetRoomSettings(const std::string& roomId) const {
  for (std::size_t slotIndex = 0; slotIndex < Size(); ++slotIndex) {
    if (const LobbyTable* table = At(slotIndex); table && table->Id == roomId) {
      return static_cast<const data::RoomSettingsOf<Game>&>(*table->Settings);
    }
  }
  return _settings->Settings();
}

template <class Game>
void TablesPoolOf<Game>::OnLobbyRoomUpdates(const data::LobbyRoomUpdatesData<Game>& updates) {
  std::vector<std::string> removedIds;
  for (const data::LobbyRoomRemovedPayload& room : updates.RemovedRooms) {
    removedIds.push_back(room.Id);
  }
  Update(ToTables(updates.AddedOrUpdatedRooms), std::move(removedIds));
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
