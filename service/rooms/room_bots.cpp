/*
 * Lets bots join a table and act there with humanlike delays. Act is meant to be called again and
 * again: each call compares the room's time with planned times, and performs what is due, one
 * action at a time. Every seated bot has a plan, which is made once for its current state and
 * prompt number and replaced when either changes. Joining has a planned time of its own. Delays
 * and chances are scaled by the service's settings, and a table without recent human turns is
 * played faster.
 */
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

// Turns a refusal by the room into false. Other exceptions pass through to the caller of Act.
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
  // A running timer means that a human has to act. The time is renewed on each call while this
  // lasts, so bots hurry only after humans have had no turn for a while.
  auto isActiveHuman = [](const RoomPlayer& roomPlayer) { return !roomPlayer.isBot && roomPlayer.timer; };
  if (std::ranges::any_of(_room.Players(), isActiveHuman)) {
    _lastHumanTurnTime = _room.Time();
  }
  constexpr int MaxActions = 1000;  // prevents an endless loop if bots act without delay
  for (int count = 0; count < MaxActions; ++count) {
    bool hasActed = TryAddBot() || TryActOnce();
    if (!hasActed) {
      return;
    }
  }
}

bool RoomBots::TryAddBot() {
  std::optional<std::int64_t> invitedBot = FindInvitedBot();
  bool canAnybodyJoin = _room.IsOpen() && _room.CountUnreservedSeats() > 0;
  bool isBotNeeded = _room.HasHumans() && (invitedBot || canAnybodyJoin);
  if (!isBotNeeded) {
    // Forgets the planned time, so that the next free seat or invitation gets a full delay again.
    _nextJoinTime.reset();
    return false;
  }
  if (!_nextJoinTime) {
    _nextJoinTime = PickActionTime(0.7, 3);
  }
  if (_room.Time() < *_nextJoinTime) {
    return false;
  }
  // Cleared before acting, so that a further bot waits for its own delay instead of following at
  // once.
  _nextJoinTime.reset();
  if (invitedBot) {
    RespondToInvite(*invitedBot);
  } else {
    _service.rooms.AddBot(_room);
  }
  return true;
}

std::optional<std::int64_t> RoomBots::FindInvitedBot() const {
  for (const auto& [player, invite] : _room.Invites()) {
    if (Accounts::IsBot(player) && _service.accounts.IsOnline(player)) {
      return player;
    }
  }
  return {};
}

void RoomBots::RespondToInvite(std::int64_t bot) {
  if (WithChance(0.25F)) {
    _service.invites.Reject(_room.id, _room.Invites().at(bot).from, bot, /*isPermanent=*/true);
  } else {
    // Must come before sitting down, so that the bot can pay the entry fee.
    _service.accounts.EnsureChips(bot, _room.EntryFee());
    _room.SitDown(bot);
  }
}

/// Performs the first action that is due. Returns false if there is none.
bool RoomBots::TryActOnce() {
  for (const RoomPlayer& roomPlayer : _room.Players()) {
    if (!roomPlayer.isBot || roomPlayer.hasLeft) {
      continue;
    }
    Plan& plan = _plans[roomPlayer.Id()];
    bool isPlanOutdated = plan.state != roomPlayer.state || plan.promptNumber != roomPlayer.promptNumber;
    if (isPlanOutdated) {
      plan = MakePlan(roomPlayer);
      // Noted even if the plan is empty. Otherwise a bot with nothing to do would be asked again
      // on each pass, and would roll its chances anew.
      plan.state = roomPlayer.state;
      plan.promptNumber = roomPlayer.promptNumber;
    }
    bool isDue = plan.act && _room.Time() >= plan.time;
    if (!isDue) {
      continue;
    }
    std::int64_t bot = roomPlayer.Id();  // the action may invalidate roomPlayer
    // Taken out of the plan first, because resetting the plan destroys the function it holds.
    std::function<bool()> act = std::move(plan.act);
    plan = {};  // the bot then makes a new one, whether this one works or not
    if (act()) {
      MaybeSendSmile(bot);
      return true;
    }
  }
  return false;
}

void RoomBots::MaybeSendSmile(std::int64_t bot) {
  const std::vector<std::string>& smiles = _service.freeReactions;
  // The bot may just have left the table with this action.
  if (_room.Find(bot) && !smiles.empty() && WithChance(0.03F)) {
    _room.SendSmile(bot, smiles[_random.Integer(0, static_cast<int>(smiles.size()))]);
  }
}

RoomBots::Plan RoomBots::MakePlan(const RoomPlayer& roomPlayer) {
  Room& room = _room;
  std::int64_t id = roomPlayer.Id();
  // The actions capture the id by value, because roomPlayer may no longer exist when they run.
  auto plan = [](double time, auto action) { return Plan{.time = time, .act = [action] { return TryAct(action); }}; };
  switch (roomPlayer.state) {
    case PlayerState::Confirmation:
      if (room.NextHigherBet() && WithChance(0.03F)) {
        return plan(PickActionTime(2, 6), [&room, id] { room.InitiateRaise(id); });
      }
      return plan(PickActionTime(0.8, 4), [&room, id] { room.ConfirmReady(id); });
    case PlayerState::RaiseBetConfirmation:
    case PlayerState::RaiseBetConfirmationButReady:
      if (_random.Integer(0, 3) > 0) {  // two out of three bots accept
        return plan(PickActionTime(1.5, 5), [&room, id] { room.AcceptRaise(id); });
      }
      return plan(PickActionTime(1.5, 5), [&room, id] { room.DeclineRaise(id); });
    case PlayerState::Gameplay:
      if (roomPlayer.timer) {
        return PlanMove(id);
      }
      // The place is set when a game ends and reset when the table is cleared, so it tells a
      // finished game from waiting for a turn.
      if (roomPlayer.place && WithChance(0.2F)) {  // after a game, one bot in five leaves
        return plan(PickActionTime(3, 7), [&room, id] { room.Exit(id); });
      }
      return {};
    default:
      return {};
  }
}

RoomBots::Plan RoomBots::PlanMove(std::int64_t bot) {
  double thinkingSeconds = _room.ThinkingTime(bot) * _service.settings.BotDelayFactor;
  if (_room.Time() - _lastHumanTurnTime > MaxHumanWaitSeconds) {
    thinkingSeconds *= HurryFactor;
  }
  // Thinking starts after the pause. At time 50 with a pause until 52, 4 seconds of thinking
  // shrink to 1.2 if bots hurry, and the move is due at 53.2.
  double startTime = std::max(_room.Time(), _room.PauseEnd());
  bool isCareless = WithChance(CarelessMoveChance());
  return {.time = startTime + thinkingSeconds,
          .act = [&room = _room, bot, isCareless] { return room.PlayFor(bot, isCareless); }};
}

/// Returns the chance that a bot makes a careless move. In the lowest league, it is high enough that humans win about
/// every other game. In higher leagues, bots play better.
float RoomBots::CarelessMoveChance() const {
  constexpr float InitialChance = 0.7F;
  constexpr float DropPerLeague = 0.35F;
  std::size_t lowestLeague = AllLeagues().size();
  for (const RoomPlayer& roomPlayer : _room.Players()) {
    if (!roomPlayer.isBot) {
      lowestLeague = std::min(lowestLeague, LeagueIndex(roomPlayer.publicInfo.LeagueId));
    }
  }
  // The human in the lowest league decides for the whole table: index 0 gives 0.7, index 1 gives
  // 0.35, and from index 2 on the chance is 0.
  return std::max(InitialChance - DropPerLeague * static_cast<float>(lowestLeague), 0.0F);
}

double RoomBots::PickActionTime(float minDelay, float maxDelay) {
  return _room.Time() + _random.Number(minDelay, maxDelay) * _service.settings.BotDelayFactor;
}

// BotActivity scales the chance: at 0 nothing happens, and at 1 the chance applies as given.
bool RoomBots::WithChance(float chance) {
  return _random.Number(0, 1) < chance * static_cast<float>(_service.settings.BotActivity);
}

}  // namespace service
