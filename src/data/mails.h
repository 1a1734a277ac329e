#pragma once

#include "resources.h"

namespace data {

enum class MailType {
  Unknown = -1,  // only known to newer clients
  LeagueSeasonReward = 0,
  LeagueBreakthroughReward = 1,
  GrandTournamentReward = 2,
  PlayerBan = 3,
  GameLeavePunishment = 4,
  CustomMessage = 5,
};

/// A message from the service to the player. The payload is JSON, and its type depends on the mail type:
/// LeagueSeasonReward for the first two, GrandTournamentReward, PlayerBanResponse, GameLeavePunishmentMailPayload and
/// CustomMessagePayload.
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

/// The penalty for leaving a game.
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
