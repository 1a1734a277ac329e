/*
 * Keeps each list in two forms: a map of the tables that are open now, and the changes not yet
 * sent. Update and Remove write to both, SendPendingChanges hands the changes to the list's
 * subscribers, and Subscribe gives a new client the map.
 */
#include "live_tables.h"

#include <algorithm>
#include <utility>

namespace service {

template <class Game>
void LiveTables<Game>::Update(const std::string& listName, const Table& table) {
  List& list = _lists[listName];
  list.tables[table.Id] = table;
  // Drops an earlier pending state of the same table, so three updates between two sends leave one
  // entry, the latest.
  std::erase_if(list.changes.AddedOrUpdatedRooms, [&](const Table& other) { return other.Id == table.Id; });
  list.changes.AddedOrUpdatedRooms.push_back(table);
}

template <class Game>
void LiveTables<Game>::Remove(const std::string& listName, const std::string& id) {
  List& list = _lists[listName];
  list.tables.erase(id);
  // A pending update would otherwise go out together with the removal and show a table that is
  // gone.
  std::erase_if(list.changes.AddedOrUpdatedRooms, [&](const Table& other) { return other.Id == id; });
  list.changes.RemovedRooms.push_back({id});
}

template <class Game>
void LiveTables<Game>::Subscribe(Client& client, const std::string& listName) {
  SendPendingChanges();  // before subscribing, because the list that the client gets already contains these changes
  client.topic = listName;
  data::LobbyRoomsPreview<Game> fullState;
  // Uses find rather than [], so an unknown name creates no list; the client then gets an empty
  // state.
  if (auto list = _lists.find(listName); list != _lists.end()) {
    for (const auto& [id, table] : list->second.tables) {
      fullState.Rooms.push_back(table);
    }
  }
  client.peer->Call("Lobby_RoomsFullState", fullState);
}

template <class Game>
void LiveTables<Game>::SendPendingChanges() {
  for (auto& [name, list] : _lists) {
    // Takes the changes and leaves an empty set behind, so that none is sent twice.
    data::LobbyRoomUpdatesData<Game> changes = std::exchange(list.changes, {});
    Hub::Predicate subscribers = Hub::SubscribedTo(name);
    // One update plus one removal makes 2, which goes out as a combined message.
    if (changes.AddedOrUpdatedRooms.size() + changes.RemovedRooms.size() > 1) {
      _hub.Call(subscribers, "Lobby_RoomUpdates", changes);
    } else if (!changes.AddedOrUpdatedRooms.empty()) {  // a single change has its own message in the protocol
      _hub.Call(subscribers, "Lobby_RoomUpdate", changes.AddedOrUpdatedRooms.front());
    } else if (!changes.RemovedRooms.empty()) {
      _hub.Call(subscribers, "Lobby_RoomRemoved", changes.RemovedRooms.front());
    }
  }
}

// Joins bet and mode with a space: 100 and "X" give "100 X", while an empty mode gives just "100".
std::string ListName(std::int64_t bet, std::string_view mode) {
  return std::to_string(bet) + (mode.empty() ? "" : ' ' + std::string(mode));
}

std::string ListName(const data::RoomSettingsOf<data::QuarnGame>& settings) { return ListName(settings.Bet); }

std::string ListName(const data::RoomSettingsOf<data::DominoGame>& settings) {
  auto mode = static_cast<int>(settings.SpecificGameSettings.Mode);
  return ListName(settings.Bet, json::EnumerationOf<data::DominoGameMode>().NameOf(mode));
}

// The member functions are defined in this source file, so each game needs an instantiation here
// to link.
template class LiveTables<data::QuarnGame>;
template class LiveTables<data::DominoGame>;

}  // namespace service
