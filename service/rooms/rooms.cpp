#include "rooms.h"

#include <algorithm>

#include "engine/core/log.h"
#include "service/service.h"
#include "util/result_keys.h"

namespace service {

Room* Rooms::Find(const std::string& id) const {
  auto found = _tables.find(id);
  return found == _tables.end() ? nullptr : found->second.room.get();
}

Room& Rooms::Get(const std::string& id) const {
  if (Room* room = Find(id)) {
    return *room;
  }
  throw Refusal(client::ResultKeys::RoomDoesNotExist, 404);
}

Room* Rooms::FindOf(std::int64_t player, const Hub& hub) const {
  auto found = std::ranges::find_if(_tables, [&](const auto& entry) {
    const Room& room = *entry.second.room;
    return &room.GetHub() == &hub && room.Find(player);
  });
  return found == _tables.end() ? nullptr : found->second.room.get();
}

bool Rooms::IsAnywhere(std::int64_t player) const {
  return std::ranges::any_of(_tables, [&](const auto& entry) { return entry.second.room->Find(player); });
}

void Rooms::LetSomebodyCome(Room& room) {
  constexpr int Tries = 20;
  Accounts& accounts = _service.accounts;
  std::int64_t player = 0;
  auto hasNamesake = [&](std::int64_t other) {
    std::string name = accounts.GetCard(other).Name;
    return std::ranges::any_of(room.Sitters(), [&](const Sitter& sitter) { return sitter.card.Name == name; });
  };
  for (int i = 0; i < Tries; ++i) {  // when all are busy, somebody sits at two tables
    std::int64_t other = _random.Integer(1, Accounts::MadeUpPlayers + 1);
    if (!room.Find(other) && !hasNamesake(other)) {
      player = other;
      if (accounts.CountChips(player) >= room.Stake() && !IsAnywhere(player) && accounts.IsOnline(player)) {
        break;
      }
    }
  }
  if (player) {
    accounts.LetHave(player, room.Stake());
    room.SitDown(player);
  }
}

void Rooms::Pass(double seconds) {
  for (auto& [id, table] : _tables) {
    try {
      table.room->Pass(seconds);
      table.opponents.Act();
    } catch (...) {
      core::LogFailure(std::current_exception());  // which is no concern of the other tables
    }
  }
  std::erase_if(_tables, [](const auto& entry) {
    const Room& room = *entry.second.room;
    bool isNeeded = room.HasPeople() || room.GetState() == Room::State::Gameplay;
    return !isNeeded && (room.HasPlayed() || room.IsPrivate() || room.IsFull() || room.Sitters().empty());
  });
  ShowInLobby();
}

void Rooms::ShowInLobby() {
  for (auto& [id, table] : _tables) {
    table.room->ShowInLobby();
  }
}

}  // namespace service
