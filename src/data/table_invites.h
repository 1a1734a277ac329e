#pragma once

#include "player.h"
#include "rooms.h"

namespace data {

enum class TableInviteState { Active = 0, Outdated = 1 };

/// The parts of a table invitation that all games have in common.
struct TableInviteData {
  std::string InviteId;
  std::int64_t FromPlayerId = 0;
  std::int64_t ToPlayerId = 0;
  TableInviteState State = TableInviteState::Active;
  std::int64_t CreateDate = 0;  // in milliseconds
  std::string RoomId;
  data::PlayerPublic PlayerPublic;  // the player who sent the invitation

  JSON(InviteId, FromPlayerId, ToPlayerId, State, CreateDate, RoomId, PlayerPublic)
};

template <class Game>
struct TableInviteDataOf : TableInviteData {
  RoomSettingsOf<Game> RoomSettings;

  JSON(Base<TableInviteData>(this), Named("roomSetting", RoomSettings))
};

/// Summarizes the table invitations from one player.
template <class Game>
struct TableInviteHistoryItem {
  int UnreadCount = 0;
  std::optional<TableInviteDataOf<Game>> LastInvite;

  JSON(UnreadCount, LastInvite)
};

template <class Game>
struct GetTableInvitesResponse {
  std::vector<TableInviteHistoryItem<Game>> TableInvites;

  JSON(TableInvites)
};

struct UnreadInvitesCountData {
  int UnreadInvitesCount = 0;
  bool ActiveInvitesExists = false;

  JSON(Named("unreadOrActiveInvitesCount", UnreadInvitesCount), ActiveInvitesExists)
};

}  // namespace data
