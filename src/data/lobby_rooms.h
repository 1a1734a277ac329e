#pragma once

#include "rooms.h"

namespace data {

/// A player at a table in the lobby's list.
struct LobbyPlayerPreview {
  std::int64_t Id = 0;
  std::string Name;
  std::string Avatar;
  std::string HatId;
  int Seat = 0;
  std::string ProfileStatusId;

  JSON(Id, Name, Avatar, HatId, Seat, ProfileStatusId)
};

/// A table in the lobby's list.
template <class Game>
struct LobbyRoomPreview {
  std::string Id;
  RoomSettingsOf<Game> RoomSettings;
  bool IsDebug = false;
  std::vector<LobbyPlayerPreview> Players;

  JSON(Id, Named("settings", RoomSettings), IsDebug, Players)
};

template <class Game>
struct LobbyRoomsPreview {
  std::vector<LobbyRoomPreview<Game>> Rooms;

  JSON(Rooms)
};

struct LobbyRoomRemovedPayload {
  std::string Id;

  JSON(Id)
};

template <class Game>
struct LobbyRoomUpdatesData {
  std::vector<LobbyRoomPreview<Game>> AddedOrUpdatedRooms;
  std::vector<LobbyRoomRemovedPayload> RemovedRooms;

  JSON(AddedOrUpdatedRooms, RemovedRooms)
};

/// Sent when a higher bet becomes available to the player.
struct NewBetAvailableMessage {
  std::int64_t AvailableBet = 0;
  std::int64_t LeagueScore = 0;  // the score that unlocked the bet

  JSON(AvailableBet, LeagueScore)
};

}  // namespace data
