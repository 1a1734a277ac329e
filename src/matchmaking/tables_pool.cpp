/*
 * Keeps the list of open tables in slots whose indexes stay stable while tables come and go.
 * Messages from the server become pending updates, and OnTick applies them in order of arrival, so
 * the slots change only there. Applying an update places tables, removes closed ones, trims the
 * end and raises the events. The part for each game converts rooms to tables and renews the
 * subscription when the connection opens or the relevant settings change.
 */
#include "tables_pool.h"

#include <algorithm>

#include "engine/core/loop.h"

namespace client {

// An empty slot can still be waiting for its reuse time, so At() can return null for a slot that
// is not free yet.
bool TablesPool::Slot::IsFree() const { return !table && Loop::Current().RealTime.Now() >= freeFrom; }

const LobbyTable* TablesPool::At(std::size_t slotIndex) const {
  return slotIndex < _slots.size() && _slots[slotIndex].table ? &*_slots[slotIndex].table : nullptr;
}

void TablesPool::Replace(std::vector<LobbyTable> tables) {
  // A full list makes earlier updates obsolete, including a Clear() that has not been applied yet.
  _pendingUpdates.clear();
  _pendingUpdates.push_back({.replacesAll = true, .tables = std::move(tables), .removedIds = {}});
}

void TablesPool::Clear() {
  // Updates still waiting here belong to the old list and must not fill the emptied one.
  _pendingUpdates.clear();
  _pendingUpdates.push_back({.replacesAll = true, .isLoading = true, .tables = {}, .removedIds = {}});
}

void TablesPool::Update(std::vector<LobbyTable> tables, std::vector<std::string> removedIds) {
  _pendingUpdates.push_back({.tables = std::move(tables), .removedIds = std::move(removedIds)});
}

/// Applies only one update per frame, to spread the work when many arrive.
void TablesPool::OnTick() {
  if (!_pendingUpdates.empty()) {
    PendingUpdate update = std::move(_pendingUpdates.front());
    _pendingUpdates.pop_front();
    if (update.replacesAll) {
      SetLoading(update.isLoading);  // true if Clear() emptied the list until the server sends the new one
    }
    Apply(std::move(update));
  }
}

void TablesPool::Apply(PendingUpdate update) {
  // A table in both lists of an update counts as removed: it is not placed, and if it already has
  // a slot, the loop below empties that slot.
  auto isRemoved = [&update](const LobbyTable& table) {
    return std::ranges::find(update.removedIds, table.Id) != update.removedIds.end();
  };
  std::size_t previousSize = _slots.size();
  // Must run before the tables are placed, so that they can take the freed slots.
  if (update.replacesAll) {
    FreeSlotsForNewList(update.tables);
  }
  for (LobbyTable& table : update.tables) {
    if (!isRemoved(table)) {  // it may have opened and closed since the last update
      Place(std::move(table));
    }
  }
  for (std::size_t slotIndex = 0; slotIndex < _slots.size(); ++slotIndex) {
    const LobbyTable* table = At(slotIndex);
    if (table && isRemoved(*table)) {
      Remove(slotIndex, SecondsBeforeReuse);
    }
  }
  TrimFreeSlots();
  // Compares the size before and after the whole update, so listeners hear at most once, and not
  // at all if growing and trimming cancel out. SlotChanged for a slot in a new row is raised
  // earlier than this.
  if (_slots.size() != previousSize) {
    SizeChanged.Raise();
  }
}

/// Frees the slots of closed tables. Tables that are still open keep their slots, unless the slot is beyond the end of
/// the new list.
void TablesPool::FreeSlotsForNewList(const std::vector<LobbyTable>& openTables) {
  for (std::size_t slotIndex = 0; slotIndex < _slots.size(); ++slotIndex) {
    const LobbyTable* table = At(slotIndex);
    bool isStillOpen = table && std::ranges::find(openTables, table->Id, &LobbyTable::Id) != openTables.end();
    // Moves tables forward to close gaps. If the new list is A and B, with A in slot 0 and B in
    // slot 5, B loses slot 5 and Place puts it in slot 1. Slots 2 to 5 are then free and get
    // trimmed.
    bool isBeyondNewList = slotIndex >= openTables.size();
    if (!isStillOpen || isBeyondNewList) {
      Remove(slotIndex, /*secondsBeforeReuse=*/0);  // also if it is free, so that the new list can use it immediately
    }
  }
}

void TablesPool::Place(LobbyTable table) {
  auto slot =
      std::ranges::find_if(_slots, [&](const Slot& other) { return other.table && other.table->Id == table.Id; });
  // The order of preference is the table's present slot, then the first free slot, then a new row.
  // With 4 occupied slots, the list grows to 6, the table gets slot 4, and slot 5 stays empty.
  if (slot == _slots.end()) {
    slot = std::ranges::find_if(_slots, &Slot::IsFree);
  }
  if (slot == _slots.end()) {
    std::size_t size = _slots.size();
    _slots.resize(size + SlotsPerRow);
    slot = _slots.begin() + static_cast<std::ptrdiff_t>(size);
  }
  slot->table = std::move(table);
  SlotChanged.Raise(slot - _slots.begin());
}

void TablesPool::Remove(std::size_t slotIndex, double secondsBeforeReuse) {
  Slot& slot = _slots[slotIndex];
  bool hadTable = slot.table.has_value();
  // Ends the lifetime of the table, so pointers from At() must not be kept across updates.
  slot.table.reset();
  slot.freeFrom = Loop::Current().RealTime.Now() + secondsBeforeReuse;
  // A slot that was already empty gets a new reuse time, but its listeners have nothing to redraw.
  if (hadTable) {
    SlotChanged.Raise(slotIndex);
  }
}

void TablesPool::SetLoading(bool isLoading) {
  if (isLoading != _isLoading) {
    _isLoading = isLoading;
    LoadingChanged.Raise();
  }
}

/// Removes free rows at the end, but only if there are several free slots, so that the list doesn't resize whenever a
/// table opens or closes.
void TablesPool::TrimFreeSlots() {
  std::size_t freeCount = 0;
  // Stops at the first slot from the end that has a table or is still waiting for reuse. A table
  // removed in this update with a delay therefore keeps its row until a later update.
  while (freeCount < _slots.size() && _slots[_slots.size() - 1 - freeCount].IsFree()) {
    ++freeCount;
  }
  if (freeCount > MaxFreeSlotsAtEnd) {
    // Rounds down to whole rows, which keeps the size even. With 5 free slots at the end, 2 rows
    // or 4 slots go and 1 free slot remains.
    std::size_t freeRows = freeCount / SlotsPerRow;
    _slots.resize(_slots.size() - freeRows * SlotsPerRow);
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
  // For the other game the mode stays 0, so only the bet decides whether two subscriptions differ.
  if constexpr (std::same_as<Game, data::DominoGame>) {
    subscription.mode = static_cast<int>(settings.SpecificGameSettings.Mode);
  }
  return subscription;
}

template <class Game>
void TablesPoolOf<Game>::OnSettingsChanged() {
  // Without a connection nothing is sent, because the connection events call Subscribe, which
  // reads the settings at that time. Changes to other settings leave the list alone.
  if (_lobbySocketActions->IsActive() && DesiredSubscription() != _subscription) {
    Clear();
    Subscribe();
    SubscriptionChanged.Raise();
  }
}

template <class Game>
void TablesPoolOf<Game>::Subscribe() {
  // Stored so that later changes of the settings are compared with what was last requested.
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
      // The cast is valid because ToTable stores a RoomSettingsOf of the same Game in each table.
      return static_cast<const data::RoomSettingsOf<Game>&>(*table->Settings);
    }
  }
  return _settings->Settings();  // the table has just closed, so the server will reject the player
}

template <class Game>
void TablesPoolOf<Game>::OnLobbyRoomUpdates(const data::LobbyRoomUpdatesData<Game>& updates) {
  std::vector<std::string> removedIds;
  for (const data::LobbyRoomRemovedPayload& room : updates.RemovedRooms) {
    removedIds.push_back(room.Id);
  }
  // Additions and removals travel in one update, so they are applied in the same frame.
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

// The member templates are defined in this source file, so each game needs an explicit
// instantiation to be usable elsewhere.
template class TablesPoolOf<data::QuarnGame>;
template class TablesPoolOf<data::DominoGame>;

}  // namespace client
