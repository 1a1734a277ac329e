/*
 * Owns the tables in a map from room id to room and bots, and searches it for each lookup. A tick
 * runs the rooms and their bots, destroys the tables that have become obsolete and then lets the
 * remaining rooms update the lobby. Don't keep a pointer or reference to a room beyond a tick,
 * because the tick may destroy the room.
 */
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

// The hub is compared by address, so a player who sits at tables of two games gets the room of the
// requested game.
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

bool Rooms::HasPlayingHumans() const {
  return std::ranges::any_of(_tables, [](const auto& entry) { return entry.second.room->HasPlayingHumans(); });
}

void Rooms::AddBot(Room& room) {
  if (std::optional<std::int64_t> bot = PickBot(room)) {
    // The chips come before the seat, so that the bot can afford the entry fee.
    _service.accounts.EnsureChips(*bot, room.EntryFee());
    room.SitDown(*bot);
  }
}

/// Returns a random bot that is online and sits at no table. If none is found after some attempts, returns any other,
/// so that the table fills nevertheless. Never returns a bot that is already in the room, or has the same name as
/// somebody there.
std::optional<std::int64_t> Rooms::PickBot(const Room& room) {
  constexpr int MaxAttempts = 20;
  Accounts& accounts = _service.accounts;
  auto hasNamesake = [&](std::int64_t bot) {
    std::string name = accounts.GetPublicInfo(bot).Name;
    return std::ranges::any_of(room.Players(),
                               [&](const RoomPlayer& roomPlayer) { return roomPlayer.publicInfo.Name == name; });
  };
  std::optional<std::int64_t> fallbackBot;
  for (int i = 0; i < MaxAttempts; ++i) {
    std::int64_t bot = _random.Integer(1, Accounts::BotCount + 1);
    // This uses up an attempt, too. If all 20 picks end here, there is no fallback and the result
    // is empty.
    if (room.Find(bot) || hasNamesake(bot)) {
      continue;
    }
    if (!IsInAnyRoom(bot) && accounts.IsOnline(bot)) {
      return bot;
    }
    fallbackBot = bot;
  }
  return fallbackBot;
}

void Rooms::Tick(double seconds) {
  for (auto& [id, table] : _tables) {
    try {
      table.room->Tick(seconds);
      table.bots.Act();
    } catch (...) {
      core::LogException(std::current_exception());  // an error at one table must not affect the others
    }
  }
  // Erasing waits until the loop is over, because it would invalidate the iterator of the current
  // table.
  std::erase_if(_tables, [](const auto& entry) { return IsObsolete(*entry.second.room); });
  UpdateLobby();
}

void Rooms::PostponeClientTimers(std::int64_t seconds) {
  for (auto& [id, table] : _tables) {
    table.room->PostponeClientTimers(seconds);
  }
}

void Rooms::FinishGames() {
  for (auto& [id, table] : _tables) {
    table.room->FinishGame();
  }
}

// Without humans, a running game still goes on. Otherwise, a table stays only if it has never had
// humans, has a free seat and isn't empty. A new room therefore needs its first player before the
// next tick.
bool Rooms::IsObsolete(const Room& room) {
  if (room.HasHumans() || room.GetState() == Room::State::Gameplay) {
    return false;
  }
  bool isOpenInLobby = !room.HasHadHumans() && !room.IsFull() && !room.Players().empty();
  return !isOpenInLobby;
}

void Rooms::UpdateLobby() {
  for (auto& [id, table] : _tables) {
    table.room->UpdateLobby();
  }
}

}  // namespace service
