#pragma once

#include <unordered_map>

#include "opponents.h"

namespace service {

/// All tables at which somebody sits.
class Rooms {
 public:
  explicit Rooms(Service& service) : _service(service) {}

  /// The table lasts as long as somebody sits there.
  template <class R>
  R& Add(std::unique_ptr<R> room) {
    R& added = *room;
    _tables.emplace(added.id, Table{std::move(room), Opponents(_service, added)});
    return added;
  }

  Room* Find(const std::string& id) const;
  Room& Get(const std::string& id) const;  // refuses if there is none

  /// Where a player sits in a game, which is known by its hub.
  Room* FindOf(std::int64_t player, const Hub& hub) const;

  /// All of one kind that fit.
  template <class R>
  std::vector<R*> FindAll(const std::function<bool(const R&)>& fits) const {
    std::vector<R*> found;
    for (const auto& [id, table] : _tables) {
      if (auto* room = dynamic_cast<R*>(table.room.get()); room && fits(*room)) {
        found.push_back(room);
      }
    }
    return found;
  }

  /// Lets somebody who is made up sit down.
  void LetSomebodyCome(Room& room);

  void Pass(double seconds);
  void ShowInLobby();

 private:
  struct Table {
    std::unique_ptr<Room> room;
    Opponents opponents;
  };

  bool IsAnywhere(std::int64_t player) const;

  Service& _service;
  std::unordered_map<std::string, Table> _tables;
  core::Random _random;
};

}  // namespace service
