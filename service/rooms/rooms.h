#pragma once

#include <unordered_map>

#include "room_bots.h"

namespace service {

/// Manages all tables of the service and their bots.
class Rooms {
 public:
  explicit Rooms(Service& service) : _service(service) {}

  /// Adds a room. Tick destroys it when it is no longer needed.
  template <class R>
  R& Add(std::unique_ptr<R> room) {
    R& addedRoom = *room;
    _tables.emplace(addedRoom.id, Table{std::move(room), RoomBots(_service, addedRoom)});
    return addedRoom;
  }

  Room* Find(const std::string& id) const;
  Room& Get(const std::string& id) const;  // throws ApiError if there is none

  /// Returns the room where the player sits, or null. `hub` selects the game.
  Room* FindByPlayer(std::int64_t player, const Hub& hub) const;

  /// Returns all rooms of type R that match the predicate.
  template <class R>
  std::vector<R*> FindAll(const std::function<bool(const R&)>& predicate) const {
    std::vector<R*> found;
    for (const auto& [id, table] : _tables) {
      if (auto* room = dynamic_cast<R*>(table.room.get()); room && predicate(*room)) {
        found.push_back(room);
      }
    }
    return found;
  }

  bool HasPlayingHumans() const;

  void AddBot(Room& room);

  void Tick(double seconds);

  // These call the function of the same name for each room.
  void PostponeClientTimers(std::int64_t seconds);
  void FinishGames();
  void UpdateLobby();

 private:
  struct Table {
    std::unique_ptr<Room> room;
    RoomBots bots;
  };

  bool IsInAnyRoom(std::int64_t player) const;
  std::optional<std::int64_t> PickBot(const Room& room);
  static bool IsObsolete(const Room& room);

  Service& _service;
  std::unordered_map<std::string, Table> _tables;
  core::Random _random;
};

}  // namespace service
