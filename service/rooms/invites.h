#pragma once

#include "data/table_invites.h"
#include "room.h"

namespace service {

/// Invitations to tables. Of each player somebody has the last one for each game. It is over when the table is full or
/// its people are gone.
class Invites {
 public:
  explicit Invites(Service& service);

  void Send(Room& room, std::int64_t from, std::int64_t to);

  /// Whoever has invited the player to this table hears of it. The player can still come, unless it is meant
  /// completely.
  void Reject(const std::string& room, std::int64_t to, bool isCompletely);

  /// The player has come to the table.
  void Accept(const std::string& room, std::int64_t to);

  /// Nobody can come any more.
  void End(const std::string& room);

  /// How those answer who were invited to a table.
  std::vector<data::PlayerInviteInfo> GetAnswers(const std::string& room) const;

  /// As a client reads it, whatever its game is.
  struct Invite : data::TableInviteData {
    json::Raw RoomSettings;

    JSON(Base<data::TableInviteData>(this), Named("roomSetting", RoomSettings))
  };

  struct HistoryItem {
    int UnreadCount = 0;
    Invite LastInvite;

    JSON(UnreadCount, LastInvite)
  };

  struct History {
    std::vector<HistoryItem> TableInvites;

    JSON(TableInvites)
  };

  /// The newest first.
  History GetHistory(const std::string& game, std::int64_t to) const;

 private:
  Service& _service;
};

}  // namespace service
