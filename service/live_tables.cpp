#include "live_tables.h"

#include <algorithm>
#include <utility>

namespace service {

template <class Game>
void LiveTables<Game>::Update(const std::string& list, const Table& table) {
  List& entry = _lists[list];
  entry.tables[table.Id] = table;
  std::erase_if(entry.changes.AddedOrUpdatedRooms, [&](const Table& other) { return other.Id == table.Id; });
  entry.changes.AddedOrUpdatedRooms.push_back(table);
}

template <class Game>
void LiveTables<Game>::Remove(const std::string& list, const std::string& id) {
  List& entry = _lists[list];
  entry.tables.erase(id);
  std::erase_if(entry.changes.AddedOrUpdatedRooms, [&](const Table& other) { return other.Id == id; });
  entry.changes.RemovedRooms.push_back({id});
}

template <class Game>
void LiveTables<Game>::Subscribe(Client& client, const std::string& list) {
  SendPendingChanges();  // before subscribing, because the list that the client gets already contains these changes
  client.topic = list;
  data::LobbyRoomsPreview<Game> fullState;
  if (auto entry = _lists.find(list); entry != _lists.end()) {
    for (const auto& [id, table] : entry->second.tables) {
      fullState.Rooms.push_back(table);
    }
  }
  client.peer->Call("Lobby_RoomsFullState", fullState);
}

template <class Game>
void LiveTables<Game>::SendPendingChanges() {
  for (auto& [name, list] : _lists) {
    data::LobbyRoomUpdatesData<Game> changes = std::exchange(list.changes, {});
    Hub::Predicate subscribers = Hub::SubscribedTo(name);
    if (changes.AddedOrUpdatedRooms.size() + changes.RemovedRooms.size() > 1) {
      _hub.Call(subscribers, "Lobby_RoomUpdates", changes);
    } else if (!changes.AddedOrUpdatedRooms.empty()) {
      _hub.Call(subscribers, "Lobby_RoomUpdate", changes.AddedOrUpdatedRooms.front());
    } else if (!changes.RemovedRooms.empty()) {
      _hub.Call(subscribers, "Lobby_RoomRemoved", changes.RemovedRooms.front());
    }
  }
}

std::string ListName(const data::RoomSettingsOf<data::QuarnGame>& settings) { return std::to_string(settings.Bet); }

std::string ListName(const data::RoomSettingsOf<data::DominoGame>& settings) {
  auto mode = static_cast<int>(settings.SpecificGameSettings.Mode);
  return std::to_string(settings.Bet) + ' ' + std::string(json::EnumerationOf<data::DominoGameMode>().NameOf(mode));
}

template class LiveTables<data::QuarnGame>;
template class LiveTables<data::DominoGame>;

}  // namespace service
