#pragma once

#include "resources.h"

namespace data {

enum class MailType {
  Unknown = -1,                  // a type that this version of the client does not support
  LeagueSeasonReward = 0,        // payload: LeagueSeasonReward
  LeagueBreakthroughReward = 1,  // payload: LeagueSeasonReward
  GrandTournamentReward = 2,     // payload: GrandTournamentReward
  PlayerBan = 3,                 // payload: PlayerBanResponse
  GameLeavePunishment = 4,       // payload: GameLeavePunishmentMailPayload
  CustomMessage = 5,             // payload: CustomMessagePayload
};

/// A message from the service to the player. Its type determines which record `Payload` contains as JSON.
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
