#pragma once

#include "data/table_invites.h"
#include "room.h"

namespace service {

/// Invitations to tables. For each game, only the latest invitation from each friend counts. An invitation expires when
/// the table is full, or when the last human has left.
class Invites {
 public:
  explicit Invites(Service& service);

  void Send(Room& room, std::int64_t from, std::int64_t to);

  /// Rejects an invitation and notifies its sender. The player can still join the table, unless `isPermanent` is true
  /// and nobody else has invited them.
  void Reject(const std::string& room, std::int64_t from, std::int64_t to, bool isPermanent);

  /// Ends all of the player's invitations to this table, even rejected ones, because the player has joined it.
  void Accept(const std::string& room, std::int64_t to);

  /// Ends all invitations to this table, and notifies the invited players.
  void End(const std::string& room);

  /// Deletes all invitations between two players, because they are no longer friends.
  void DeleteBetween(std::int64_t one, std::int64_t other);

  /// Returns the players invited to this table, and whether each invitation is pending or rejected.
  std::vector<data::PlayerInviteInfo> GetStatuses(const std::string& room) const;

  /// An invitation as it is sent to clients. The settings are JSON, because their type depends on the game.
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

  /// Returns the player's invitations, newest first.
  History GetHistory(const std::string& game, std::int64_t to) const;

 private:
  void ReleaseSeatIfUninvited(const std::string& room, std::int64_t to);

  Service& _service;
};

}  // namespace service
