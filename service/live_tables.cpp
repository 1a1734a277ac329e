#include "live_tables.h"

#include <algorithm>
#include <utility>

namespace service {

template <class Game>
void LiveTables<Game>::Show(const std::string& list, const Table& table) {
  List& known = _lists[list];
  known.tables[table.Id] = table;
  std::erase_if(known.changes.AddedOrUpdatedRooms, [&](const Table& other) { return other.Id == table.Id; });
  known.changes.AddedOrUpdatedRooms.push_back(table);
}

template <class Game>
void LiveTables<Game>::Remove(const std::string& list, const std::string& id) {
  List& known = _lists[list];
  known.tables.erase(id);
  std::erase_if(known.changes.AddedOrUpdatedRooms, [&](const Table& other) { return other.Id == id; });
  known.changes.RemovedRooms.push_back({id});
}

template <class Game>
void LiveTables<Game>::Subscribe(Client& client, const std::string& list) {
  Tell();  // the others, so that this client hears of nothing twice
  client.topic = list;
  data::LobbyRoomsPreview<Game> all;
  if (auto known = _lists.find(list); known != _lists.end()) {
    for (const auto& [id, table] : known->second.tables) {
      all.Rooms.push_back(table);
    }
  }
  client.peer->Call("Lobby_RoomsFullState", all);
}

template <class Game>
void LiveTables<Game>::Tell() {
  for (auto& [name, list] : _lists) {
    auto [shown, removed] = std::exchange(list.changes, {});
    Hub::Choice watchers = Hub::OfTopic(name);
    if (shown.size() + removed.size() > 1) {
      _hub.Call(watchers, "Lobby_RoomUpdates", data::LobbyRoomUpdatesData<Game>{shown, removed});
    } else if (!shown.empty()) {
      _hub.Call(watchers, "Lobby_RoomUpdate", shown.front());
    } else if (!removed.empty()) {
      _hub.Call(watchers, "Lobby_RoomRemoved", removed.front());
    }
  }
}

std::string ListOf(const data::RoomSettingsOf<data::QuarnGame>& settings) { return std::to_string(settings.Bet); }

std::string ListOf(const data::RoomSettingsOf<data::DominoGame>& settings) {
  auto mode = static_cast<int>(settings.SpecificGameSettings.Mode);
  return std::to_string(settings.Bet) + ' ' + std::string(json::EnumerationOf<data::DominoGameMode>().NameOf(mode));
}

template class LiveTables<data::QuarnGame>;
template class LiveTables<data::DominoGame>;

}  // namespace service
