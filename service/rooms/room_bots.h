#pragma once

#include <map>

#include "room.h"

namespace service {

/// Controls the bots at a table, and adds new ones. Bots act as slowly as humans, and can only do what humans can.
class RoomBots {
 public:
  RoomBots(Service& service, Room& room);

  /// Performs all actions that are due.
  void Act();

 private:
  /// A bot's next action. Replaced as soon as the game expects something else from the bot.
  struct Plan {
    Room::PlayerState state{};
    int promptNumber = 0;
    double time = 0;
    std::function<bool()> act{};  // empty if the bot has nothing to do; returns false if the action was not possible
  };

  bool TryActOnce();
  bool TryAddBot();
  std::optional<std::int64_t> FindInvitedBot() const;
  void RespondToInvite(std::int64_t bot);
  Plan MakePlan(const RoomPlayer& roomPlayer);
  Plan PlanMove(std::int64_t bot);
  void MaybeSendSmile(std::int64_t bot);
  float CarelessMoveChance() const;
  double PickActionTime(float minDelay, float maxDelay);
  bool WithChance(float chance);

  Service& _service;
  Room& _room;
  core::Random _random;
  std::optional<double> _nextJoinTime;
  double _lastHumanTurnTime = 0;
  std::map<std::int64_t, Plan> _plans;
};

}  // namespace service
