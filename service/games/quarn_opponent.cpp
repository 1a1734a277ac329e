#include "quarn_opponent.h"

#include <algorithm>

namespace service {

namespace {

using data::Card;

}  // namespace

QuarnOpponent::QuarnOpponent(const QuarnPosition& position, const std::vector<int>& /*seen*/, int seat)
    : _now(position), _seat(seat), _hand(*position.players[seat].Cards) {}

QuarnMove QuarnOpponent::Choose() const {
  if (_now.players[_seat].State == QuarnPosition::State::Defender) {
    return ChooseDefence();
  }
  return _now.table.HasAnyAttackCard() ? ChooseThrowIn() : ChooseAttack();
}

QuarnMove QuarnOpponent::ChooseAttack() const {
  auto worth = [&](int code) {
    Card card = data::AsCard(code);
    return static_cast<int>(card.Value) + (card.Suit == _now.Trump() ? 13 : 0);
  };
  return {QuarnMove::Attack, *std::ranges::min_element(_hand, {}, worth)};
}

QuarnMove QuarnOpponent::ChooseThrowIn() const {
  for (int code : _hand) {
    if (data::AsCard(code).Suit != _now.Trump() && _now.CheckThrowIn(_seat, code).empty()) {
      return {QuarnMove::ThrowIn, code};
    }
  }
  return {QuarnMove::Pass};
}

QuarnMove QuarnOpponent::ChooseDefence() const {
  auto worth = [&](int code) {
    Card card = data::AsCard(code);
    return static_cast<int>(card.Value) + (card.Suit == _now.Trump() ? 13 : 0);
  };
  for (const data::TableSlot& slot : _now.table.Table) {
    if (!slot.Up) {
      std::optional<int> best;
      for (int code : _hand) {
        if (CanBeat(data::AsCard(code), slot.DownCard(), _now.Trump()) && (!best || worth(code) < worth(*best))) {
          best = code;
        }
      }
      return best ? QuarnMove{QuarnMove::Defend, *best, slot.Down} : QuarnMove{QuarnMove::Take};
    }
  }
  return {QuarnMove::Take};
}

}  // namespace service
