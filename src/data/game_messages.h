#pragma once

#include "collections.h"

namespace data {

/// Sent when one player at the table gives another a gift.
struct GameGift {
  std::int64_t FromPlayerId = 0;
  std::int64_t ToPlayerId = 0;
  std::string GiftId;
  std::string ImageUrl;
  std::string TileType;

  JSON(FromPlayerId, ToPlayerId, GiftId, ImageUrl, TileType)
};

/// Sent when a player at the table reacts with an emoji or a phrase.
struct GameReactionPayload {
  std::int64_t SenderPlayerId = 0;
  CollectionItemType ItemType = CollectionItemType::Smile;
  std::string ItemId;

  JSON(SenderPlayerId, ItemType, ItemId)
};

/// The reason why the server removed the local player from the room.
enum class KickReason {
  PlayerExitRoom = 0,
  PlayerIsAfk = 1,
  PlayerIsBankrupt = 2,
  TechnicalWorksStarted = 3,
  TimeToConnectExceeded = 4,
  PlayerIsNotInRoom = 5,
  TournamentStageCompleted = 6,
  TournamentSeriesCompleted = 7,
  TournamentStageDefeated = 8,
  TournamentStageDefeatedWithoutOptions = 9,
};

}  // namespace data
