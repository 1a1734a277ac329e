/*
 * Plays the made-up sitters of one room. Act first lets somebody join, and otherwise carries out
 * at most one due plan at a time, until nothing more is due. Plans are kept by player id across
 * calls: ActOnce draws one with MakePlan when a sitter's state or asked count changes, and runs it
 * once the room's clock has reached its time.
 */
#include "opponents.h"

#include <algorithm>
#include <utility>

#include "service/leagues/league_rules.h"
#include "service/service.h"

namespace service {

namespace {

using PlayerState = Room::PlayerState;

constexpr double Patience = 6;  // of people who have nothing to do, in seconds
constexpr double Haste = 0.3;   // after that, times the usual time

// Only a Refusal becomes false. Any other exception still reaches the caller.
bool IsDone(const auto& act) {
  try {
    act();
    return true;
  } catch (const Refusal&) {  // somebody else was faster
    return false;
  }
}

}  // namespace

Opponents::Opponents(Service& service, Room& room)
    : _service(service),
      _room(room),
      _random(service.situation.Seed ? core::Random(*service.situation.Seed) : core::Random()) {}

void Opponents::Act() {
  // Renewed as long as a person's timer is set, so MakePlan can tell how long people have had
  // nothing to do.
  if (std::ranges::any_of(_room.Sitters(), [](const Sitter& sitter) { return !sitter.isMadeUp && sitter.timer; })) {
    _lastAsked = _room.Time();
  }
  constexpr int MostAtOnce = 1000;  // in one go, where nobody takes any time
  // Every step may change who sits here and what is due, so each round looks at the room afresh.
  // ActOnce runs only if Come did nothing.
  for (int count = 0; count < MostAtOnce && (Come() || ActOnce()); ++count) {
  }
}

bool Opponents::Come() {
  auto invited = std::ranges::find_if(_room.Invited(), [this](const auto& guest) {
    return Accounts::IsMadeUp(guest.first) && _service.accounts.IsOnline(guest.first);
  });
  bool isInvited = invited != _room.Invited().end();
  if (!_room.HasPeople() || !(isInvited || (_room.IsOpen() && _room.CountFreeSeats() > 0))) {
    // Forgetting the time makes the next chance to come start with a full wait.
    _comesAt.reset();
    return false;
  }
  // Drawn once and then kept, since a new draw in each call would keep moving the arrival.
  if (!_comesAt) {
    _comesAt = After(0.7, 3);
  }
  if (_room.Time() < *_comesAt) {
    return false;
  }
  _comesAt.reset();
  if (isInvited) {
    AnswerInvite(invited->first);
  } else {
    _service.rooms.LetSomebodyCome(_room);
  }
  return true;
}

void Opponents::AnswerInvite(std::int64_t player) {
  // A quarter of the invitations are turned down at OpponentWhims 1. At 0, only a lack of chips
  // leads to a rejection.
  if (HappensTo(0.25F) || _service.accounts.CountChips(player) < _room.Bet()) {
    _service.invites.Reject(_room.id, player, true);
  } else {
    _room.SitDown(player);
  }
}

bool Opponents::ActOnce() {
  for (const Sitter& sitter : _room.Sitters()) {
    if (!sitter.isMadeUp || sitter.hasLeft) {
      continue;
    }
    Plan& plan = _plans[sitter.Id()];
    // A plan counts only for the state and request it was made for, so a change of either discards
    // it, even if it is not carried out yet.
    if (plan.state != sitter.state || plan.asked != sitter.asked) {
      plan = MakePlan(sitter);
      plan.state = sitter.state;
      plan.asked = sitter.asked;
    }
    std::int64_t id = sitter.Id();
    // The plan is emptied before it runs, so it can't run twice. After a success the loop must
    // end, because the sitter reference may no longer be valid.
    if (plan.act && _room.Time() >= plan.time && std::exchange(plan, {}).act()) {  // the sitters may be others now
      if (_room.Find(id) && !_service.smiles.empty() && HappensTo(0.03F)) {
        _room.SendSmile(id, _service.smiles[_random.Integer(0, static_cast<int>(_service.smiles.size()))]);
      }
      return true;
    }
  }
  return false;
}

Opponents::Plan Opponents::MakePlan(const Sitter& sitter) {
  Room& room = _room;
  std::int64_t id = sitter.Id();
  auto plan = [](double time, auto act) { return Plan{.time = time, .act = [act] { return IsDone(act); }}; };
  switch (sitter.state) {
    case PlayerState::Confirmation:
      if (room.BetToRaise() && HappensTo(0.03F)) {
        return plan(After(2, 6), [&room, id] { room.InitiateRaise(id); });
      }
      return plan(After(0.8, 4), [&room, id] { room.Ready(id); });
    case PlayerState::RaiseBetConfirmation:
    case PlayerState::RaiseBetConfirmationButReady:
      if (_random.Integer(0, 3)) {
        return plan(After(1.5, 5), [&room, id] { room.AcceptRaise(id); });
      }
      return plan(After(1.5, 5), [&room, id] { room.DeclineRaise(id); });
    case PlayerState::Gameplay:
      if (sitter.timer) {
        double thinking = room.ThinkingTime(id) * _service.situation.OpponentDelay;
        // For example, 2 seconds of thinking become 0.6 once people have waited for more than 6
        // seconds.
        if (room.Time() - _lastAsked > Patience) {
          thinking *= Haste;
        }
        // Thinking starts only after the pause: at time 10, with a pause until 12 and 1.5 seconds
        // of thinking, the move is due at 13.5.
        return {.time = std::max(room.Time(), room.PauseEnd()) + thinking,
                .act = [&room, id, isCasual = HappensTo(Ease())] { return room.PlayFor(id, isCasual); }};
      }
      if (sitter.place && HappensTo(0.2F)) {
        return plan(After(3, 7), [&room, id] { room.Exit(id); });
      }
      return {};
    default:
      return {};
  }
}

/// How often they play without much thought. In the lowest league one wins about every other game so, and the higher
/// somebody has risen, the harder it gets.
float Opponents::Ease() const {
  constexpr float AtFirst = 0.7F;
  constexpr float LessInEachLeague = 0.35F;
  // The lowest league index among the people here decides: 0 gives 0.7, 1 gives 0.35, and from 2
  // on it is 0. Without people, the index stays at the number of leagues.
  std::size_t league = AllLeagues().size();
  for (const Sitter& sitter : _room.Sitters()) {
    league = sitter.isMadeUp ? league : std::min(league, IndexOf(sitter.card.LeagueId));
  }
  return std::max(AtFirst - LessInEachLeague * static_cast<float>(league), 0.0F);
}

double Opponents::After(float least, float most) {
  return _room.Time() + _random.Number(least, most) * _service.situation.OpponentDelay;
}

bool Opponents::HappensTo(float chance) {
  return _random.Number(0, 1) < chance * static_cast<float>(_service.situation.OpponentWhims);
}

}  // namespace service
