#pragma once

#include "resources.h"

namespace data {

enum class MailType {
  Unknown = -1,  // a type that this version of the client does not support
  LeagueSeasonReward = 0,
  LeagueBreakthroughReward = 1,
  GrandTournamentReward = 2,
  PlayerBan = 3,
  GameLeavePunishment = 4,
  CustomMessage = 5,
};

/// A message from the service to the player. `Payload` is JSON. `Type` determines which record it contains:
/// LeagueSeasonReward for the first two types, then GrandTournamentReward, PlayerBanResponse,
/// GameLeavePunishmentMailPayload and CustomMessagePayload.
struct Mail {
  int Id = 0;
  MailType Type = MailType::LeagueSeasonReward;
  std::string Payload;

  JSON(Id, Type, Payload)

  template <class T>
  json::Result<T> GetPayload() const {
    return json::FromText<T>(Payload, json::Plain);
  }
};

struct MailsResponse {
  std::vector<Mail> Mails;

  JSON(Mails)
};

/// The penalty for leaving a game before it is over.
struct GameLeavePunishmentMailPayload {
  std::vector<ResourceData> LostResources;

  JSON(LostResources)
};

struct CustomMessagePayload {
  std::string HeaderText;
  std::string SubHeaderText;
  std::string BodyText;
  std::string ButtonText;
  std::vector<ResourceData> Rewards;

  JSON(Named("header", HeaderText), Named("subHeader", SubHeaderText), Named("body", BodyText), ButtonText, Rewards)
};

}  // namespace data
