#include "room_bots.h"

#include <algorithm>
#include <utility>

#include "service/leagues/league_rules.h"
#include "service/service.h"

namespace service {

namespace {

using PlayerState = Room::PlayerState;

constexpr double MaxHumanWaitSeconds = 6;  // how long humans wait before bots start to hurry
constexpr double HurryFactor = 0.3;        // fraction of the usual thinking time

bool TryAct(const auto& act) {
  try {
    act();
    return true;
  } catch (const ApiError&) {  // somebody else was faster
    return false;
  }
}

}  // namespace

RoomBots::RoomBots(Service& service, Room& room)
    : _service(service),
      _room(room),
      _random(service.settings.Seed ? core::Random(*service.settings.Seed) : core::Random()) {}

void RoomBots::Act() {
  if (std::ranges::any_of(_room.Players(),
                          [](const RoomPlayer& roomPlayer) { return !roomPlayer.isBot && roomPlayer.timer; })) {
    _lastHumanTurnTime = _room.Time();
  }
  constexpr int MaxActions = 1000;  // prevents an endless loop if bots need no time
  for (int count = 0; count < MaxActions && (TryAddBot() || ActOnce()); ++count) {
  }
}

bool RoomBots::TryAddBot() {
  auto invited = std::ranges::find_if(_room.InviteTimes(), [this](const auto& guest) {
    return Accounts::IsBot(guest.first) && _service.accounts.IsOnline(guest.first);
  });
  bool isInvited = invited != _room.InviteTimes().end();
  if (!_room.HasHumans() || !(isInvited || (_room.IsOpen() && _room.CountFreeSeats() > 0))) {
    _nextJoinTime.reset();
    return false;
  }
  if (!_nextJoinTime) {
    _nextJoinTime = PickActionTime(0.7, 3);
  }
  if (_room.Time() < *_nextJoinTime) {
    return false;
  }
  _nextJoinTime.reset();
  if (isInvited) {
    RespondToInvite(invited->first);
  } else {
    _service.rooms.AddBot(_room);
  }
  return true;
}

void RoomBots::RespondToInvite(std::int64_t player) {
  if (RollChance(0.25F) || _service.accounts.CountChips(player) < _room.Bet()) {
    _service.invites.Reject(_room.id, player, true);
  } else {
    _room.SitDown(player);
  }
}

bool RoomBots::ActOnce() {
  for (const RoomPlayer& roomPlayer : _room.Players()) {
    if (!roomPlayer.isBot || roomPlayer.hasLeft) {
      continue;
    }
    Plan& plan = _plans[roomPlayer.Id()];
    if (plan.state != roomPlayer.state || plan.promptNumber != roomPlayer.promptNumber) {
      plan = MakePlan(roomPlayer);
      plan.state = roomPlayer.state;
      plan.promptNumber = roomPlayer.promptNumber;
    }
    std::int64_t id = roomPlayer.Id();
    if (plan.act && _room.Time() >= plan.time && std::exchange(plan, {}).act()) {  // may invalidate roomPlayer
      if (_room.Find(id) && !_service.freeSmiles.empty() && RollChance(0.03F)) {
        _room.SendSmile(id, _service.freeSmiles[_random.Integer(0, static_cast<int>(_service.freeSmiles.size()))]);
      }
      return true;
    }
  }
  return false;
}

RoomBots::Plan RoomBots::MakePlan(const RoomPlayer& roomPlayer) {
  Room& room = _room;
  std::int64_t id = roomPlayer.Id();
  auto plan = [](double time, auto act) { return Plan{.time = time, .act = [act] { return TryAct(act); }}; };
  switch (roomPlayer.state) {
    case PlayerState::Confirmation:
      if (room.BetToRaise() && RollChance(0.03F)) {
        return plan(PickActionTime(2, 6), [&room, id] { room.InitiateRaise(id); });
      }
      return plan(PickActionTime(0.8, 4), [&room, id] { room.ConfirmReady(id); });
    case PlayerState::RaiseBetConfirmation:
    case PlayerState::RaiseBetConfirmationButReady:
      if (_random.Integer(0, 3)) {
        return plan(PickActionTime(1.5, 5), [&room, id] { room.AcceptRaise(id); });
      }
      return plan(PickActionTime(1.5, 5), [&room, id] { room.DeclineRaise(id); });
    case PlayerState::Gameplay:
      if (roomPlayer.timer) {
        double thinkingSeconds = room.ThinkingTime(id) * _service.settings.OpponentDelay;
        if (room.Time() - _lastHumanTurnTime > MaxHumanWaitSeconds) {
          thinkingSeconds *= HurryFactor;
        }
        return {.time = std::max(room.Time(), room.PauseEnd()) + thinkingSeconds,
                .act = [&room, id, isCasual = RollChance(CasualMoveChance())] { return room.PlayFor(id, isCasual); }};
      }
      if (roomPlayer.place && RollChance(0.2F)) {
        return plan(PickActionTime(3, 7), [&room, id] { room.Exit(id); });
      }
      return {};
    default:
      return {};
  }
}

/// Returns the chance that a bot makes a casual move. In the lowest league, humans win about every other game. In
/// higher leagues, they face stronger bots.
float RoomBots::CasualMoveChance() const {
  constexpr float InitialChance = 0.7F;
  constexpr float DropPerLeague = 0.35F;
  std::size_t leagueIndex = AllLeagues().size();
  for (const RoomPlayer& roomPlayer : _room.Players()) {
    leagueIndex = roomPlayer.isBot ? leagueIndex : std::min(leagueIndex, LeagueIndex(roomPlayer.publicInfo.LeagueId));
  }
  return std::max(InitialChance - DropPerLeague * static_cast<float>(leagueIndex), 0.0F);
}

double RoomBots::PickActionTime(float minDelay, float maxDelay) {
  return _room.Time() + _random.Number(minDelay, maxDelay) * _service.settings.OpponentDelay;
}

bool RoomBots::RollChance(float chance) {
  return _random.Number(0, 1) < chance * static_cast<float>(_service.settings.OpponentWhims);
}

}  // namespace service
