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
  throw ApiError(client::ResultKeys::RoomDoesNotExist, 404);
}

Room* Rooms::FindByPlayer(std::int64_t player, const Hub& hub) const {
  auto found = std::ranges::find_if(_tables, [&](const auto& entry) {
    const Room& room = *entry.second.room;
    return &room.GetHub() == &hub && room.Find(player);
  });
  return found == _tables.end() ? nullptr : found->second.room.get();
}

bool Rooms::IsInAnyRoom(std::int64_t player) const {
  return std::ranges::any_of(_tables, [&](const auto& entry) { return entry.second.room->Find(player); });
}

void Rooms::AddBot(Room& room) {
  constexpr int MaxAttempts = 20;
  Accounts& accounts = _service.accounts;
  std::int64_t player = 0;
  auto hasNamesake = [&](std::int64_t other) {
    std::string name = accounts.GetPublicInfo(other).Name;
    return std::ranges::any_of(room.Players(),
                               [&](const RoomPlayer& roomPlayer) { return roomPlayer.publicInfo.Name == name; });
  };
  for (int i = 0; i < MaxAttempts; ++i) {  // if all bots are busy, one of them plays at two tables
    std::int64_t other = _random.Integer(1, Accounts::BotCount + 1);
    if (!room.Find(other) && !hasNamesake(other)) {
      player = other;
      if (accounts.CountChips(player) >= room.EntryFee() && !IsInAnyRoom(player) && accounts.IsOnline(player)) {
        break;
      }
    }
  }
  if (player) {
    accounts.EnsureChips(player, room.EntryFee());
    room.SitDown(player);
  }
}

void Rooms::Tick(double seconds) {
  for (auto& [id, table] : _tables) {
    try {
      table.room->Tick(seconds);
      table.bots.Act();
    } catch (...) {
      core::LogException(std::current_exception());  // must not affect the other tables
    }
  }
  std::erase_if(_tables, [](const auto& entry) {
    const Room& room = *entry.second.room;
    bool isNeeded = room.HasHumans() || room.GetState() == Room::State::Gameplay;
    return !isNeeded && (room.HasPlayed() || room.IsPrivate() || room.IsFull() || room.Players().empty());
  });
  UpdateLobby();
}

void Rooms::UpdateLobby() {
  for (auto& [id, table] : _tables) {
    table.room->UpdateLobby();
  }
}

}  // namespace service
